/*
 * Decides who gets which control, in one place for both the bar and its menu, so that the two
 * can't disagree. Each control goes into a ToolbarPlace, whose name is what the width rules
 * select. SharedControl leaves out the demo control, which OwnScreen handles because it gives way
 * to another button during remote control.
 */
import { observer } from 'mobx-react-lite';
import { useStores } from '#modules/Root/StoresContext.ts';
import { deviceDetector } from '#shared/deviceDetector.ts';
import { isRoomPresenterRole } from '#shared/roles.ts';
import { AnnouncementsButton } from '../Buttons/AnnouncementsButton/AnnouncementsButton.tsx';
import { ChatButton } from '../Buttons/ChatButton/ChatButton.tsx';
import { DemoButton } from '../Buttons/DemoButton/DemoButton.tsx';
import { GridViewButton } from '../Buttons/GridViewButton/GridViewButton.tsx';
import { PollsButton } from '../Buttons/PollsButton/PollsButton.tsx';
import { RoomToolbarSettingsButton } from '../Buttons/SettingsButton/SettingsButton.tsx';
import { UsersButton } from '../Buttons/UsersButton/UsersButton.tsx';
import { FinishRemoteControlButton } from './FinishRemoteControlButton.tsx';
import type { MovingControl } from './getToolbarHideRules.ts';
import { ToolbarPlace } from './ToolbarHideRules.tsx';

/** What stands in the bar or in its menu, for those who have it. */
export const SharedControl = observer(({ of }: { of: Exclude<MovingControl, 'demo'> }) => {
  const { roomStore, uiStore } = useStores();
  const isComputer = !deviceDetector.isMobileDevice;
  const mayAnnounce = isRoomPresenterRole(roomStore.myPeer?.appData.roleInRoom);
  // These are only React elements, so building the whole record mounts none but the chosen one. A
  // false entry leaves its place empty, and an empty place does not bring up the button of the
  // menu in browsers that know :has().
  const controls = {
    users: <UsersButton />,
    chat: <ChatButton />,
    polls: <PollsButton />,
    announcements: isComputer && mayAnnounce && <AnnouncementsButton />,
    gridView: isComputer && <GridViewButton />,
    settings: !uiStore.isTopPanelDisplayed && <RoomToolbarSettingsButton />,
  };
  return <ToolbarPlace of={of}>{controls[of]}</ToolbarPlace>;
});

/** Who controls another one's screen has no use for showing the own one. */
export const OwnScreen = observer(({ showText = false }: { showText?: boolean }) => {
  const { remoteControl } = useStores().roomStore;
  if (deviceDetector.isMobileDevice) return null;
  // This button stands outside a ToolbarPlace, so no width rule hides it and the way to end the
  // control stays in the bar on narrow windows.
  if (remoteControl.isController) return <FinishRemoteControlButton showText={showText} />;
  return (
    <ToolbarPlace of="demo">
      <DemoButton />
    </ToolbarPlace>
  );
});
