/*
 * Lays out the call's toolbar: leaving and own devices first, reactions and the raised hand in the
 * middle, then the shared controls and the way to the menu. Store flags decide what is rendered,
 * while the window's width works through the style element of ToolbarHideRules, so that part needs
 * no new render on resize. Bar and menu hold the same moving controls, and complementary media
 * queries decide which of the two shows one. The style element and the menu button hang on the
 * same flag: with the rules alone, a narrow window would hide controls and offer no way to them.
 */
import { clsx } from 'clsx';
import { observer } from 'mobx-react-lite';
import { useStores } from '#modules/Root/StoresContext.ts';
import { isIframe } from '#shared/clientInfo.ts';
import { deviceDetector } from '#shared/deviceDetector.ts';
import { getQueryParam } from '#shared/urlQueryService.ts';
import { Reactions } from '../../../Reactions/Reactions.tsx';
import { DontShowContentFor } from '../../../Common/Visibility/ShowContentFor.tsx';
import { CameraButton } from '../Buttons/CameraButton/CameraButton.tsx';
import { LeaveButton } from '../Buttons/LeaveButton/LeaveButton.tsx';
import { MicrophoneButton } from '../Buttons/MicrophoneButton/MicrophoneButton.tsx';
import { RaiseHandButton } from '../Buttons/RaiseHandButton/RaiseHandButton.tsx';
import { isGuestInWebinar } from '../isGuestInWebinar.ts';
import styles from './ControlPanel.module.css';
import { MoreControlsButton } from './MoreControlsButton.tsx';
import { PanelsVisibilityToggle } from './PanelsVisibilityToggle.tsx';
import { OwnScreen, SharedControl } from './SharedControls.tsx';
import { ToolbarHideRules, ToolbarPlace } from './ToolbarHideRules.tsx';

/** The bar under the tiles, with everything that one does during a call. */
export const ControlPanel = observer(() => {
  const { eventStore, roomStore, uiStore } = useStores();
  const { myPeer, reactions, isHandRaisingAllowed } = roomStore;
  const { isMobileDevice } = deviceDetector;
  const isGuest = isGuestInWebinar(roomStore);
  const isEventPage = Boolean(eventStore.event?.id);
  // With an event id present the full-screen state comes from the event's store, and the room's
  // own flag is not looked at.
  const isSlotFullScreenOpened = isEventPage ? eventStore.isSlotFullScreen : roomStore.isSlotFullScreenOpened;
  // While a side panel is open, the buttons that lead to the others stay at hand.
  const shouldHideButtons = uiStore.isSidePanelHidden && !isEventPage;
  // Both conditions count: outside an iframe the query parameter changes nothing. The divider
  // further down depends on this flag too, as it has nothing to part once the button is gone.
  const isLeaveHidden = isIframe() && Boolean(getQueryParam('hideLeaveButton'));

  // The false entries are dropped by clsx. The last class asks for a full-screen tile as well, so
  // controls that were left hidden can't take the bar away from the normal layout.
  const classes = [
    styles.panel,
    uiStore.isSidePanelVisible && !isMobileDevice && styles.besidePanel,
    isSlotFullScreenOpened && styles.overTile,
    isSlotFullScreenOpened && !uiStore.isRoomFullScreenControlsVisible && styles.away,
  ];
  // The hide rules match direct children of the element with this id. An element wrapped around a
  // ToolbarPlace would put it out of their reach.
  return (
    <div id="control-panel" className={clsx(classes)}>
      {shouldHideButtons && <ToolbarHideRules toolbarId="control-panel" isGuestInWebinar={isGuest} />}
      <ToolbarPlace of="leave">
        <LeaveButton isHidden={isLeaveHidden} />
      </ToolbarPlace>
      {myPeer && (
        <DontShowContentFor webinar user guest>
          {!isLeaveHidden && <div id="vertical-divider" className={styles.divider} />}
          <OwnScreen showText />
          <ToolbarPlace of="camera">
            <CameraButton withKeyHandler />
          </ToolbarPlace>
          <ToolbarPlace of="microphone">
            <MicrophoneButton />
          </ToolbarPlace>
        </DontShowContentFor>
      )}
      <div className={styles.emptySpace} />
      <div className={`${styles.middle} ${isMobileDevice || isGuest ? styles.centred : ''}`}>
        {reactions.isReactionsAllowed && <Reactions />}
        <DontShowContentFor webinar user guest>
          {isHandRaisingAllowed && <RaiseHandButton />}
        </DontShowContentFor>
      </div>
      <SharedControl of="users" />
      <SharedControl of="chat" />
      <SharedControl of="polls" />
      <SharedControl of="announcements" />
      <SharedControl of="gridView" />
      <SharedControl of="settings" />
      <ToolbarPlace of="more">{shouldHideButtons && <MoreControlsButton />}</ToolbarPlace>
      <PanelsVisibilityToggle place="bottom" />
    </div>
  );
});
