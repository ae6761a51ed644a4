/*
 * Waits for the store's intent to leave, asks for confirmation and either clears the intent or
 * leaves the event and replaces the page. Whoever wants to start an exit sets that flag; nothing
 * is returned to call.
 */
import { useNavigate } from 'react-router';
import { useObserved } from '#hooks/useObserved.ts';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { PRODUCT_SITE_ORIGIN } from '#shared/constants.ts';
import { useConfirmation } from '#ui-kit/components/ConfirmDialog.tsx';
import { isWhiteLabelIframe } from '../Common/Visibility/Visibility.tsx';
import { thanksPath } from '../Feedback/chooseExit.ts';

/** Asks before somebody leaves the event, and leads them on. */
export function useEventExit({ isPreview, spaceId }: { isPreview: boolean; spaceId: string | undefined }) {
  const { t } = useTranslation();
  const { eventStore, uiStore } = useStores();
  const { getConfirmation } = useConfirmation();
  const navigate = useNavigate();

  // A preview in space "s1" leads to /space/s1/playbacks, a white-label frame to the thanks page,
  // and other viewers to /space/s1. Without a space id, the first and the last end at /space/.
  const findNextPage = () => {
    if (isPreview) return spaceId ? `/space/${spaceId}/playbacks` : '/space/';
    if (isWhiteLabelIframe()) return thanksPath(eventStore.id, true);
    return spaceId ? `/space/${spaceId}` : '/space/';
  };

  // Clears the flag, so that a later request changes it again and can be observed.
  const stay = () => uiStore.setIntentToLeaveRoom(false);
  const leave = () => {
    stay();
    eventStore.leave();
    if (!isPreview && !isWhiteLabelIframe()) window.open(PRODUCT_SITE_ORIGIN, '_blank', 'noopener');
    // Replaces the history entry, so Back doesn't return to the event that was just left.
    void navigate(findNextPage(), { replace: true });
  };

  useObserved(
    () => uiStore.hasIntentToLeaveRoom,
    (isWanted) =>
      isWanted &&
      getConfirmation({
        type: 'warn',
        title: t('room.confirmExit.title'),
        body: t('room.confirmExit.text'),
        acceptText: t('room.confirmExit.confirmButton'),
        declineText: t('room.confirmExit.dismissButton'),
        onAccept: leave,
        onDecline: stay,
        onClose: stay,
      }),
  );
}
