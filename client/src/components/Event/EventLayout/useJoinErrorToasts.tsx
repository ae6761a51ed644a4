import { useObserved } from '#hooks/useObserved.ts';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { settings } from '../../../settings.ts';
import { JoinErrorToast, showHelpToast } from '#ui-kit/helpToasts.tsx';
import { showInfoToast } from '#ui-kit/toasts.tsx';

/** Says why a join failed. The next failure shows again once the toast has gone. */
export function useJoinErrorToasts() {
  const { t } = useTranslation();
  const { eventStore } = useStores();
  useObserved(
    () => eventStore.joinError,
    (error) => {
      const onClose = () => eventStore.resetJoinError();
      // No session runs now.
      if (error === 'conflict_request') showInfoToast(t('event.webinarNotReady'), { onClose });
      else if (error)
        showHelpToast(<JoinErrorToast text={t('errors.joinProblems')} href={settings.helpSite} />, { onClose });
    },
    { atOnce: true },
  );
}
