import { useEffect, useRef } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { blockedConnectionHelpUrl } from '#shared/help.ts';
import { JoinErrorToast, showHelpToast } from '#ui-kit/helpToasts.tsx';
import { showTopCenterWarning } from '#ui-kit/toasts.tsx';
import { useTimeout } from '#ui-kit/hooks/useTimer.ts';
import { dismissNamedToast, showNamedToast } from './namedToasts.ts';
import { useObserved } from '#hooks/useObserved.ts';

const slow = 'toast_connecting_slow';
const help = 'toast_connecting_help';

/** Tells whoever has joined but sees nobody yet that it takes long, and later where to find help. */
export function useConnectingNotice() {
  const { t } = useTranslation();
  const { roomStore } = useStores();
  const wasLoadedOnce = useRef(false);

  const [startSlow, stopSlow] = useTimeout(() => {
    showNamedToast(slow, () =>
      showTopCenterWarning(t('admin.notifications.connectionSlow'), { autoClose: false, closeOnClick: false }),
    );
  }, 7000);
  const [startHelp, stopHelp] = useTimeout(() => {
    dismissNamedToast(slow);
    const text = t('errors.networkConnectionBlocked');
    showNamedToast(help, () =>
      showHelpToast(<JoinErrorToast text={text} href={blockedConnectionHelpUrl} />, { autoClose: false }),
    );
  }, 20_000);

  useObserved(
    () => {
      const { isConnectionLost, isPeersAndParticipantsLoaded, isRoomJoined } = roomStore;
      wasLoadedOnce.current ||= isPeersAndParticipantsLoaded;
      return !wasLoadedOnce.current && isRoomJoined && !isConnectionLost;
    },
    (isConnecting) => {
      stopSlow();
      stopHelp();
      dismissNamedToast(slow, help);
      if (!isConnecting) return;
      startSlow();
      startHelp();
    },
    { atOnce: true },
  );
  useEffect(() => () => dismissNamedToast(slow, help), []);
}
