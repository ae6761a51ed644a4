/*
 * Builds the screen section of the demonstration menu. The main row starts or stops the own
 * screen, and starting and changing both go through useScreenChoice. When another participant
 * shares, a note names them and the remote control rows for their screen follow.
 */
import RefreshCw from 'lucide-react/icons/refresh-cw';
import ScreenShare from 'lucide-react/icons/screen-share';
import X from 'lucide-react/icons/x';
import { observer } from 'mobx-react-lite';
import { useRemoteControlActions } from '#hooks/useRemoteControlActions.ts';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { TrackStopReason } from '#shared/media.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { LoaderIcon } from '#ui-kit/components/Loader.tsx';
import { MenuItem } from '#ui-kit/components/MenuItem.tsx';
import { DemoNote, DemoSectionTitle } from './DemoSectionTitle.tsx';
import { RemoteControlMenuItems } from './RemoteControlMenuItems.tsx';
import { useScreenChoice } from './useScreenChoice.ts';

export const ScreenShareMenuItems = observer(() => {
  const { t } = useTranslation();
  const { participantStore, roomStore } = useStores();
  const { screenTrackSharing } = participantStore;
  // Here isDisabled means that the own sharing is off, not that a row is blocked. It turns the
  // main row into a start, which is left out when the demo limit is reached or remote control is
  // on. While sharing is on, the row stays regardless of both, so it can be stopped.
  const { isBusy, isDisabled } = screenTrackSharing;
  const { isScreenSharingOpenByMe: isMine, isDemoCountLimitExceed, roomScreenVideoTracks } = roomStore;
  const { hasRemoteControl: isRemoteControlOn } = useRemoteControlActions();
  const chooseScreen = useScreenChoice();
  // Undefined while the own screen is shared or nobody shares, which drops both the note and the
  // remote control rows. With several shared screens only the first one is named and offered for
  // control.
  const sharer = isMine ? undefined : roomScreenVideoTracks[0]?.peerStore;
  const busy = isBusy && <LoaderIcon />;

  // The desktop interface may be absent, hence the optional call. Neither promise is awaited, so
  // the sharing does not wait for the request to close before it ends.
  const stop = () => {
    // Somebody may just be asking to control this screen.
    void globalThis.desktopRemoteControlApi?.closeRequest();
    void screenTrackSharing.disable(TrackStopReason.CloseScreenSharing);
  };

  return (
    <>
      <DemoSectionTitle isUsedByMe={isMine} isAvailable={!isDemoCountLimitExceed} isNotAvailable={isRemoteControlOn}>
        {t('room.demo.screenSharing')}
      </DemoSectionTitle>
      {sharer && <DemoNote>{t('room.demo.demoUsed', { userName: sharer.name })}</DemoNote>}
      {isMine && (
        <MenuItem
          id="change-screen"
          data-stats="ui_room_change_demo"
          icon={busy || <Icon of={RefreshCw} />}
          disabled={isBusy}
          onClick={() => void chooseScreen()}
        >
          {t('room.demo.screenSharingChange')}
        </MenuItem>
      )}
      {!(isDisabled && (isDemoCountLimitExceed || isRemoteControlOn)) && (
        <MenuItem
          id="screen-screensharing"
          data-stats="ui_room_screen_sharing_state"
          data-goal={isDisabled ? 'demonstration_screen' : undefined}
          icon={busy || <Icon of={isDisabled ? ScreenShare : X} />}
          variant={isDisabled ? undefined : 'red'}
          disabled={isBusy}
          onClick={isDisabled ? () => void chooseScreen() : stop}
        >
          {t(isDisabled ? 'room.demo.screenSharingStart' : 'room.demo.screenSharingStop')}
        </MenuItem>
      )}
      {sharer && <RemoteControlMenuItems sharer={sharer} />}
    </>
  );
});
