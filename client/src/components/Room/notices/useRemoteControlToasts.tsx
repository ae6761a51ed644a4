import MousePointerClick from 'lucide-react/icons/mouse-pointer-click';
import { toast } from 'react-toastify';
import { useTranslation } from '../../../locales/useTranslation.ts';
import { useStores } from '../../../modules/Root/StoresContext.ts';
import { FigmaTypography } from '../../../ui-kit/components/FigmaTypography.tsx';
import { Icon } from '../../../ui-kit/components/Icon.tsx';
import { IconButton } from '../../../ui-kit/components/IconButton.tsx';
import { showGridToast } from '../../../ui-kit/toasts.tsx';
import { createHostHook } from './hostMessages.ts';
import { dismissNamedToast, showNamedToast } from './namedToasts.ts';
import styles from './notices.module.css';
import { useObserved } from '../../../hooks/useObserved.ts';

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

  useAnswer((isAccepted) => {
    const { controllerId, controlledId } = remoteControl;
    if (isAccepted) void remoteControl.acceptControl();
    else if (controllerId && controlledId) void remoteControl.rejectControl(controllerId, controlledId, 'user_reject');
  });

  useObserved(
    () => remoteControl.hasRemoteControlRequest,
    (hasRequest) => {
      const { controllerId } = remoteControl;
      const requester = roomStore.participantPeers.find(({ peerId }) => peerId === controllerId);
      const host = globalThis.desktopRemoteControlApi;
      void (hasRequest ? host?.request(requester?.name || 'Unknown') : host?.closeRequest());
      dismissNamedToast(notice);
    },
  );
  useObserved(
    () => remoteControl.error,
    (error) => error?.text && toast.error(t(error.text)),
  );
  useObserved(
    () => remoteControl.isController,
    (isController) => {
      dismissNamedToast(notice);
      if (isController) showNamedToast(notice, () => showGridToast(<ControlGiven />, noticeOptions));
    },
  );
}

const noticeOptions = {
  position: 'top-right',
  icon: <Icon of={MousePointerClick} />,
  autoClose: 10_000,
  closeOnClick: true,
  closeButton: true,
} as const;

const ControlGiven = () => {
  const { t } = useTranslation();
  return (
    <div className={styles.row}>
      <FigmaTypography size="h3" className={styles.lines}>
        {t('remoteControl.giveNotify')}
      </FigmaTypography>
      <IconButton
        id={notice}
        variant="primary"
        size="small"
        text={t('common.ok').toUpperCase()}
        onClick={() => dismissNamedToast(notice)}
      />
    </div>
  );
};
