/*
 * Carries drawing requests between the remote drawing store, the desktop application and the
 * toasts of the page. A waiting session goes from the store to the desktop bridge, and the host's
 * answer returns through useAnswer as an acceptance or a refusal in the same store. Changes of the
 * waiting list then decide whether another request is put or the question is closed. The store's
 * errors become notices, and a person who becomes the drawer gets a toast whose buttons set the
 * panel and the tool.
 */
import Pencil from 'lucide-react/icons/pencil';
import X from 'lucide-react/icons/x';
import { useEffect } from 'react';
import type { DrawingAnswer } from '#bridge/types.ts';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { dismissToast, showErrorNotice, showGridToast } from '#ui-kit/toasts.tsx';
import { createHostHook } from './hostMessages.ts';
import styles from './notices.module.css';
import { useObserved } from '#hooks/useObserved.ts';

const notice = 'remote-drawing-give-control';

/**
 * The optional call leaves the listener unregistered where the desktop bridge is absent, as in an
 * ordinary browser.
 */
const useAnswer = createHostHook<DrawingAnswer>((listener) =>
  globalThis.desktopRemoteDrawingApi?.requestCallback(listener),
);

/**
 * Whoever shares a screen from the desktop application is asked there whether another may draw on it, one request after
 * another; who may draw hears so here.
 */
export function useRemoteDrawingToasts() {
  const { t } = useTranslation();
  const { roomStore } = useStores();
  const { remoteDrawing } = roomStore;

  // The three ids of the answer name the session, so the answer does not depend on which request
  // is first in the list by now. Accepting takes a list, hence the array of one.
  useAnswer(({ isAccepted, hostId, demoId, drawerId }) => {
    const session = { hostId, demoId, drawerId };
    if (isAccepted) void remoteDrawing.acceptDrawingRequestFor([session]);
    else void remoteDrawing.rejectDrawingRequest(session, 'user_reject');
  });

  useObserved(
    () => remoteDrawing.waitingForRemoteDrawing,
    (waiting) => {
      const host = globalThis.desktopRemoteDrawingApi;
      // Who was let in waits until the service has answered.
      const next = waiting.find((session) => !remoteDrawing.isGranted(session));
      // With Anna granted and Boris waiting, Boris is asked about. With Anna alone there is no
      // next session, and the question is closed although the list is not empty.
      if (next) {
        const { drawerId, demoId, hostId, isCustomVideoTrackDrawing: isForFile } = next;
        // The drawer may have left the participants or have an empty name. Both cases fall back to
        // the translated word for a guest.
        const drawer = roomStore.participantPeers.find(({ peerId }) => peerId === drawerId);
        void host?.request({ name: drawer?.name || t('common.guest'), drawerId, demoId, hostId, isForFile });
      } else {
        void host?.closeRequest();
      }
      dismissToast(notice);
    },
  );
  // The question is shown by the desktop application, so removing this component would not take it
  // away by itself.
  useEffect(() => () => void globalThis.desktopRemoteDrawingApi?.closeRequest(), []);
  useObserved(
    () => remoteDrawing.error,
    (error) => {
      if (!error?.text) return;
      // The error text is both the translation key and the toast id, so one kind of failure keeps
      // to one id.
      showErrorNotice(t(error.text), { toastId: error.text });
      remoteDrawing.resetError();
    },
  );
  useObserved(
    () => remoteDrawing.isMeDrawer,
    (isDrawer) => {
      // Dismissed in both directions: someone who may no longer draw must not keep a toast that
      // offers the pencil.
      dismissToast(notice);
      if (isDrawer) showGridToast(<DrawingGiven />, noticeOptions);
    },
  );
}

const noticeOptions = {
  toastId: notice,
  position: 'top-right',
  icon: <Icon of={Pencil} />,
  withWidth: { width: 346 },
  // The toolbar has just opened above it.
  style: { marginTop: 148 },
  autoClose: 10_000,
  closeButton: true,
} as const;

const DrawingGiven = () => {
  const { t } = useTranslation();
  const { remoteDrawing } = useStores().roomStore;

  // Drawing opens the annotations panel with the pencil, and later hides it with the pointer.
  // Neither choice gives the permission back, and a toast that closes by itself after ten seconds
  // changes no tool.
  const choose = (isDrawing: boolean) => {
    remoteDrawing.setSlotAnnotationsPanelVisible(isDrawing);
    remoteDrawing.setActiveTool(isDrawing ? 'pencil' : 'pointer');
    dismissToast(notice);
  };
  return (
    <div className={styles.column}>
      <FigmaTypography size="main-text-bold">{t('remoteDrawing.giveNotify')}</FigmaTypography>
      <FigmaTypography>{t('remoteDrawing.giveNotifyDescription')}</FigmaTypography>
      <div className={styles.row}>
        <IconButton
          id="toast-remote-control-ok"
          variant="green"
          size="small"
          icon={<Icon of={Pencil} />}
          text={t('common.draw')}
          onClick={() => choose(true)}
        />
        <IconButton
          id="toast-remote-control-close"
          variant="red"
          size="small"
          icon={<Icon of={X} />}
          text={t('common.later')}
          onClick={() => choose(false)}
        />
      </div>
    </div>
  );
};
