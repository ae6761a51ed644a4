/*
 * Builds the menu rows for the tile it is drawn in, choosing them by the role of this participant,
 * the kind of slot and whose tile it is. The slot comes from the grid context, and the actions
 * come from two hooks that return functions taking that slot. Kicking and moving off screen go
 * through the moderation of the room call. Stopping a demonstration goes to the local track
 * sharing for the own tile and to the devices controller for somebody else's.
 */
import EyeOff from 'lucide-react/icons/eye-off';
import MonitorX from 'lucide-react/icons/monitor-x';
import UserX from 'lucide-react/icons/user-x';
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import type { PeerTrackSlot } from '#modules/Grid/PeerTrackSlot.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { TrackStopReason } from '#shared/media.ts';
import { logger } from '#modules/Telemetry/logger.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { MenuItem } from '#ui-kit/components/MenuItem.tsx';
import { Toggle } from '#ui-kit/components/Toggle.tsx';
import { Tooltip } from '#ui-kit/components/Tooltip.tsx';
import { showErrorToast } from '#ui-kit/toasts.tsx';
import { useGridSlot } from '../../../../useGridSlot.ts';

/** The rows for the participant of the tile around them. */
export const PeerSettingsMenuItems = observer(() => {
  const { t } = useTranslation();
  const { roomStore } = useStores();
  const { slot } = useGridSlot();
  const stopDemonstration = useStopDemonstration();
  const kick = useKick();
  // This check stands after all the hooks, since React needs them to run in the same order on each
  // render. It also narrows the slot type, which makes slot.peer available below.
  if (!slot.isPeerSlot()) return null;

  const { peer } = slot;
  // Until myPeer exists nobody counts as a moderator, so the moderator rows stay out.
  const isModerator = roomStore.myPeer?.isModerator ?? false;
  // Each row has its own condition. Somebody who isn't a moderator gets rows only on their own
  // tile: stopping the demonstration and the settings of the own file. A moderator sees the kick
  // row on the own tile too, but disabled.
  return (
    <>
      {roomStore.isWebinar && isModerator && !peer.appData.isOutOfScreen && (
        <MenuItem
          id="put-of-screen"
          data-stats="ui_room_move_user_off_screen"
          icon={<Icon of={EyeOff} />}
          onClick={() => void roomStore.roomCall?.moderation.setIsPeerOutOfScreen(peer, true)}
        >
          {t('moderator.setOutOfScreen')}
        </MenuItem>
      )}
      {isModerator && (
        <MenuItem
          id="kick-participant"
          data-stats="ui_room_ban_user"
          icon={<Icon of={UserX} />}
          disabled={peer.isMe}
          onClick={() => void kick(slot)}
        >
          {t('moderator.kick')}
        </MenuItem>
      )}
      {slot.isScreenSharingSlot && (isModerator || peer.isMe) && (
        <MenuItem
          id="disable-screen-demonstration"
          data-stats="ui_room_disable_screen_demonstration"
          icon={<Icon of={MonitorX} />}
          onClick={() => void stopDemonstration(slot)}
        >
          {t('moderator.disableScreenDemonstration')}
        </MenuItem>
      )}
      {slot.isCustomVideoSlot && peer.isMe && <OwnFileItems />}
    </>
  );
});

/**
 * The toggles change the pdfTrackSharing of this participant's own store, not anything of the
 * tile's peer. That is why the caller draws them only when peer.isMe.
 */
const OwnFileItems = observer(() => {
  const { t } = useTranslation();
  const { pdfTrackSharing } = useStores().participantStore;
  return (
    <>
      <Tooltip
        title={t('room.demo.pdfCompatibility')}
        placement="left"
        component={
          <MenuItem id="pdf-quality">
            <Toggle
              id="pdf-quality-toggle"
              label={t('room.demo.pdfSharingHighQuality')}
              labelPosition="left"
              checked={!pdfTrackSharing.isRenderQualityHigh}
              onChange={() => pdfTrackSharing.toggleHighQualityRendering()}
            />
          </MenuItem>
        }
      />
      <MenuItem id="pdf-tool-labels">
        <Toggle
          id="pdf-tool-labels-toggle"
          label={t('room.demo.pdfToolLabels')}
          labelPosition="left"
          checked={pdfTrackSharing.toolLabelsVisible}
          onChange={() => pdfTrackSharing.toggleToolLabelsVisibility()}
        />
      </MenuItem>
    </>
  );
});

/**
 * Returns the handler for the kick row. The slot is passed at the click, so the hook needs no slot
 * and can be called before the slot's type is checked.
 */
function useKick() {
  const { t } = useTranslation();
  const { roomStore } = useStores();
  return async ({ peer: { peerId } }: PeerTrackSlot) => {
    // Read at the moment of the click, not at render, so the handler works with the current room.
    // Without a room or a call it does nothing.
    const { room, roomCall } = roomStore;
    if (!room || !roomCall) return;
    const { spaceId, id: roomId } = room;
    logger.info('Kick participant', { participantId: peerId, roomId });
    // A failure arrives through this callback: the moderator sees a toast, and the log gets the
    // error with the ids.
    await roomCall.moderation.kickParticipant({ spaceId, roomId, participantId: peerId }, (error) => {
      showErrorToast(t('moderator.notifications.kickFail'));
      const message = 'RoomCall: failed to kick participant from moderator mode';
      logger.error(message, { peerId, participantId: peerId, roomId, error });
    });
  };
}

/**
 * Returns the handler that ends what the tile shows. It picks one of four ways, by two questions:
 * is it the own tile, and is it a custom video (a file) or a screen.
 */
function useStopDemonstration() {
  const { participantStore, roomStore } = useStores();
  return ({ peer, isCustomVideoSlot }: PeerTrackSlot) => {
    // The own demonstration is stopped at its source, in the local store. Only the screen branch
    // passes a stop reason.
    if (peer.isMe) {
      const { pdfTrackSharing, screenTrackSharing } = participantStore;
      return isCustomVideoSlot
        ? pdfTrackSharing.disable()
        : screenTrackSharing.disable(TrackStopReason.CloseScreenSharing);
    }
    // The tracks of somebody else are turned off through the devices controller. Its methods take
    // a list of peers, here with a single id, and the log entry is written before the request.
    const { devicesController } = roomStore;
    const context = { participantId: peer.peerId };
    if (isCustomVideoSlot) {
      logger.info('disableCustomTracksDemonstration', context);
      return devicesController.turnOffPeersCustomTracksSharing([peer.peerId]);
    }
    logger.info('disableScreenDemonstration', context);
    return devicesController.turnOffPeersScreenSharing([peer.peerId]);
  };
}
