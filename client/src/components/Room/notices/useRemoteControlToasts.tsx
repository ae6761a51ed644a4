import MousePointerClick from 'lucide-react/icons/mouse-pointer-click';
import { useState } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { dismissToast, showErrorNotice, showGridToast } from '#ui-kit/toasts.tsx';
import { createHostHook } from './hostMessages.ts';
import styles from './notices.module.css';
import { useObserved } from '#hooks/useObserved.ts';

const notice = 'toast-remote-control-ok';

const useAnswer = createHostHook<boolean>((listener) => globalThis.desktopRemoteControlApi?.requestCallback(listener));

/**
 * Whoever shares a screen from the desktop application is asked there whether another may control it; who was given
 * control hears so here.
 */
export function useRemoteControlToasts() {
  const { t } = useTranslation();
  const { roomStore } = useStores();
  const { remoteControl } = roomStore;

  /** About whom the application has been asked and has not finished, the oldest first. */
  const [questions] = useState<(string | null)[]>(() => []);
  const ask = async (controllerId: string | null) => {
    const requester = roomStore.participantPeers.find(({ peerId }) => peerId === controllerId);
    questions.push(controllerId);
    try {
      await globalThis.desktopRemoteControlApi?.request(requester?.name || 'Unknown');
    } finally {
      questions.shift();
    }
  };

  useAnswer((isAccepted) => {
    const { controllerId, controlledId } = remoteControl;
    // An answer about one who has gone since says nothing about the one who asks now.
    if (questions.length > 0 && questions[0] !== controllerId) return;
    if (isAccepted) void remoteControl.acceptControl();
    else if (controllerId && controlledId) void remoteControl.rejectControl(controllerId, controlledId, 'user_reject');
  });

  const refuseControl = () => {
    if (remoteControl.isControlOffered) void remoteControl.finishControl(remoteControl.controlledId);
  };

  useObserved(
    () => remoteControl.hasRemoteControlRequest,
    (hasRequest) => {
      void (hasRequest ? ask(remoteControl.controllerId) : globalThis.desktopRemoteControlApi?.closeRequest());
      dismissToast(notice);
    },
  );
  useObserved(
    () => remoteControl.error,
    (error) => error?.text && showErrorNotice(t(error.text)),
  );
  useObserved(
    () => remoteControl.isController,
    (isController) => {
      dismissToast(notice);
      if (!isController) return;
      // What begins with the notice must not go with a click beside its buttons.
      const offer = { autoClose: 30_000, closeOnClick: false, onClose: refuseControl };
      showGridToast(<ControlGiven />, { ...noticeOptions, ...(remoteControl.isControlOffered && offer) });
    },
  );
}

const noticeOptions = {
  toastId: notice,
  position: 'top-right',
  icon: <Icon of={MousePointerClick} />,
  autoClose: 10_000,
  closeButton: true,
} as const;

const ControlGiven = () => {
  const { t } = useTranslation();
  const { remoteControl } = useStores().roomStore;
  const agree = () => {
    remoteControl.takeGivenControl();
    dismissToast(notice);
  };
  return (
    <div className={`${styles.row} ${styles.wrapping}`}>
      <FigmaTypography size="h3" className={styles.lines}>
        {t('remoteControl.giveNotify')}
      </FigmaTypography>
      <IconButton id={notice} variant="primary" size="small" text={t('common.ok').toUpperCase()} onClick={agree} />
    </div>
  );
};
