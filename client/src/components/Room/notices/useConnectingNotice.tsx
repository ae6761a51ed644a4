/*
 * Watches one derived value, whether the person is still connecting, and runs two timers while it
 * is true. The first shows a warning, the second swaps it for a toast with a help link. Each
 * change of the value starts from nothing: timers stopped, toasts gone.
 */
import { useEffect, useRef } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { blockedConnectionHelpUrl } from '#shared/help.ts';
import { JoinErrorToast, showHelpToast } from '#ui-kit/helpToasts.tsx';
import { dismissToast, showTopCenterWarning } from '#ui-kit/toasts.tsx';
import { useTimeout } from '#ui-kit/hooks/useTimer.ts';
import { useObserved } from '#hooks/useObserved.ts';

const slow = 'toast_connecting_slow';
const help = 'toast_connecting_help';

/** Tells whoever has joined but sees nobody yet that it takes long, and later where to find help. */
export function useConnectingNotice() {
  const { t } = useTranslation();
  const { roomStore } = useStores();
  // Stays true once set, so a later reload of the participants brings no notice back.
  const wasLoadedOnce = useRef(false);

  const [startSlow, stopSlow] = useTimeout(() => {
    const options = { toastId: slow, autoClose: false, closeOnClick: false } as const;
    showTopCenterWarning(t('admin.notifications.connectionSlow'), options);
  }, 7000);
  // Both timers start together, so help comes 13 seconds after the slow warning and takes its
  // place.
  const [startHelp, stopHelp] = useTimeout(() => {
    dismissToast(slow);
    const text = t('errors.networkConnectionBlocked');
    const content = <JoinErrorToast text={text} href={blockedConnectionHelpUrl} />;
    showHelpToast(content, { toastId: help, autoClose: false });
  }, 20_000);

  useObserved(
    () => {
      const { isConnectionLost, isPeersAndParticipantsLoaded, isRoomJoined } = roomStore;
      wasLoadedOnce.current ||= isPeersAndParticipantsLoaded;
      return !wasLoadedOnce.current && isRoomJoined && !isConnectionLost;
    },
    (isConnecting) => {
      // Waiting is counted anew after an interruption: if the connection is lost at 5 seconds and
      // returns at 8, the slow warning comes at 15.
      stopSlow();
      stopHelp();
      dismissToast(slow, help);
      if (!isConnecting) return;
      startSlow();
      startHelp();
    },
    { atOnce: true },
  );
  useEffect(() => () => dismissToast(slow, help), []);
}
