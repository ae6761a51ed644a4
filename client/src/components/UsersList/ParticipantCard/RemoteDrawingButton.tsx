/*
 * Shows the drawing control of one participant according to who hosts and who draws. A running
 * session that the viewer may end comes first, then a disabled sign for somebody drawing
 * elsewhere, and last the offer to draw on what the viewer shows. `useDrawingOffer` works out what
 * can be offered and starts the session; ending it goes directly to `remoteDrawing`.
 */
import Pencil from 'lucide-react/icons/pencil';
import PencilOff from 'lucide-react/icons/pencil-off';
import { observer } from 'mobx-react-lite';
import { ScreensharingKind } from '#bridge/types.ts';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { TrackLabel } from '#shared/media.ts';
import { logger } from '#modules/Telemetry/logger.ts';
import { DropDownButton } from '#ui-kit/components/DropDownButton.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { Menu } from '#ui-kit/components/Menu.tsx';
import { MenuItem } from '#ui-kit/components/MenuItem.tsx';
import { NewPopup, type NewPopupProps } from '#ui-kit/components/NewPopup.tsx';
import { colors } from '#ui-kit/palettes.ts';
import { showWarningToast } from '#ui-kit/toasts.tsx';
import styles from './ParticipantCard.module.css';

/** Lets a participant draw on what this one shows, and ends that. Of those who draw elsewhere it says so. */
export const RemoteDrawingButton = observer(({ peerId }: { peerId: string }) => {
  const { t } = useTranslation();
  const { participantPeers, myPeer, remoteDrawing } = useStores().roomStore;
  // Called before the early return below, because hooks must run in the same order at each render.
  const { labels, give } = useDrawingOffer(peerId);
  if (!myPeer) return null;

  const isMe = myPeer.peerId === peerId;
  const isBusy = remoteDrawing.sessions.some((session) => session.drawerId === peerId && session.isBusy);
  const common = { size: 'small', subVariant: 'clear', loading: isBusy, disabled: isBusy } as const;

  // Either side may end the drawing: the drawer in their own row, or the host in the row of the
  // drawer.
  if (remoteDrawing.isDrawer(peerId) && (isMe || remoteDrawing.isHost(myPeer.peerId))) {
    return (
      <IconButton
        {...common}
        id="finish-participant-drawing"
        icon={<Icon of={PencilOff} />}
        iconColor={colors.errorBase}
        tooltip={t('remoteDrawing.finishRemoteDrawing')}
        onClick={() => void remoteDrawing.finishDrawing(peerId)}
      />
    );
  }
  // The sign is only for viewers who are neither this participant nor a host. A host goes on to
  // the offer below.
  const isDrawerElsewhere = participantPeers.some((peer) => peer.peerId === peerId && peer.isRemoteDrawer);
  if (isDrawerElsewhere && !isMe && !remoteDrawing.isHost(myPeer.peerId)) {
    return (
      <IconButton
        id="participant-draws"
        size="small"
        subVariant="clear"
        disabled
        icon={<Icon of={Pencil} />}
        iconColorDisabled={colors.errorBase}
        tooltip={t('remoteDrawing.drawer')}
      />
    );
  }
  // Undefined when nothing can be drawn on, in which case no button is shown.
  const [label] = labels;
  if (isMe || !label) return null;

  const offer = {
    ...common,
    id: 'give-participant-drawing',
    icon: <Icon of={Pencil} />,
    tooltip: t('remoteDrawing.giveDemoDrawing'),
  };
  // With both the screen and the custom video on offer, a menu asks which one to use. With a
  // single label the click gives that one directly.
  if (labels.length > 1) return <DropDownButton {...offer} menu={<DemoMenu labels={labels} onChoose={give} />} />;
  return <IconButton {...offer} className={isBusy ? '' : styles.onHover} onClick={() => void give(label)} />;
});

/** What this participant shows that can be drawn on, and how to let somebody do so. */
function useDrawingOffer(drawerId: string) {
  const { t } = useTranslation();
  const { participantStore, roomStore } = useStores();
  const { isCustomTrackOpenByMe, isScreenSharingOpenByMe, myPeer, participantPeers, remoteDrawing } = roomStore;
  const kind = participantStore.screenTrackSharing.desktopScreenSharingKind;
  const canBeDrawnOn = myPeer?.features.canBeRemoteDrawed() || myPeer?.features.canBeRemotePdfAnnotated();
  const isDesktopShared = isScreenSharingOpenByMe && remoteDrawing.canDrawOverMyScreen;
  // The order matters: the screen comes before the custom video in the menu. The filter drops
  // undefined as well as false, because `canBeDrawnOn` is undefined while there is no `myPeer`.
  const labels = [
    canBeDrawnOn && isDesktopShared && TrackLabel.ScreenVideo,
    canBeDrawnOn && isCustomTrackOpenByMe && TrackLabel.CustomVideo,
  ].filter((label) => label !== false && label !== undefined);

  const give = async (label: TrackLabel) => {
    const drawer = participantPeers.find(({ peerId }) => peerId === drawerId);
    // Sharing a region asks more of the drawer than other kinds do. A drawer not found among the
    // participants is refused too.
    if (kind === ScreensharingKind.Region && !drawer?.features.canRegionRemoteDrawing()) {
      showWarningToast(t('remoteDrawing.unsupportedPlatformForRegion'));
      return;
    }
    // A session is tied to the producer of the chosen track, so the label is translated into its
    // id at the time of the click.
    const demoId = myPeer?.activePublishers.find((publisher) => publisher.label === label)?.producerId;
    const hostId = myPeer?.peerId;
    // The track may have ended, or not have an id yet, although its label was offered. The click
    // then leaves only a log entry.
    if (!demoId || !hostId) {
      const message = 'RemoteDrawingButton: No demoId or myPeer.participantId found';
      logger.warn(message, { case: 'giveDrawing', demoId, hostId, peerId: drawerId });
      return;
    }
    await remoteDrawing.giveDrawing({ demoId, hostId, drawerId });
  };
  return { labels, give };
}

interface DemoMenuProps extends NewPopupProps {
  labels: readonly TrackLabel[];
  onChoose(label: TrackLabel): Promise<void>;
}

/**
 * The remaining popup props are spread last, so they can override the alignment set here.
 */
const DemoMenu = ({ labels, onChoose, ...popup }: DemoMenuProps) => {
  const { t } = useTranslation();
  return (
    <NewPopup alignment="left-bottom" staysPut {...popup}>
      <Menu>
        {labels.map((label) => (
          <MenuItem key={label} id={`draw-on-${label}`} onClick={() => void onChoose(label)}>
            {t(label === TrackLabel.ScreenVideo ? 'remoteDrawing.screenVideo' : 'remoteDrawing.customVideo')}
          </MenuItem>
        ))}
      </Menu>
    </NewPopup>
  );
};
