/*
 * Observes the error of the rooms module and shows it as a translated toast; an empty error shows
 * nothing.
 */
import { useObserved } from '#hooks/useObserved.ts';
import { useTranslation } from '#locales/useTranslation.ts';
import type { RoomsModule } from '#modules/Space/RoomsModule.ts';
import { showErrorToast } from '#ui-kit/toasts.tsx';

/** Tells what went wrong with the rooms. */
export function useRoomsErrorToast(rooms: RoomsModule) {
  const { t } = useTranslation();
  useObserved(
    () => rooms.error,
    (error) => error && showErrorToast(t(error)),
  );
}
