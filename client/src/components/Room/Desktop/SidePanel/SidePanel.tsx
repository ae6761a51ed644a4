/*
 * Frames the side panel and fills it with the section that the UI store names. The chat is treated
 * apart from the others: it stays mounted and is merely hidden, while the other sections are
 * mounted when chosen and dropped when left. Those others share one PieceBoundary, whose reset
 * keys change with the section and with the breakout rooms.
 */
import { observer } from 'mobx-react-lite';
import type { CSSProperties } from 'react';
import { useStores } from '#modules/Root/StoresContext.ts';
import { SidePanelContent } from '#shared/ui.ts';
import { Divider } from '#ui-kit/components/Divider.tsx';
import { LayoutSize, ZIndex } from '#ui-kit/constants.ts';
import { AnnouncementsPanel } from './Announcements/AnnouncementsPanel.tsx';
import { PieceBoundary } from '../../../ErrorBoundary/PieceBoundary.tsx';
import { ChatWithReload } from '../../../Chat/ChatWithReload.tsx';
import { PollsPanel } from './Polls/PollsPanel.tsx';
import { UserList } from '../../../UsersList/UserList.tsx';
import { VideoEffectsSidePanel } from '../../../VideoEffects/VideoEffectsSidePanel.tsx';
import { BreakoutRooms } from './BreakoutRooms/BreakoutRooms.tsx';
import styles from './SidePanel.module.css';
import { SidePanelHeader } from './SidePanelHeader.tsx';

/** Beside the tiles: one of the people, the chat, the polls, the announcements and the effects. */
export const SidePanel = observer(() => {
  const { participantStore, roomStore, uiStore } = useStores();
  // Hiding the panel sets an attribute on the aside and drops the header, but the sections stay
  // mounted and keep their state.
  const { currentSidePanelWidth, gap, isSidePanelHidden, sidePanelContent } = uiStore;
  // The polls depend on isChatAllowed as the chat does, but not on isNoChat, so they can be there
  // without a chat.
  const { isChatAllowed, isRoomJoined, isSlotFullScreenOpened } = roomStore;
  // Used for the header too: the shared one is left out while the chat is in view.
  const isChatShown = sidePanelContent === SidePanelContent.CHAT;

  // The left margin is 0, and an open full screen slot moves the top down by the height of the
  // navigation bar. With a gap of 8 and no such slot the margin is "8px 8px 8px 0". The cast is
  // needed because CSSProperties does not know the custom property '--width'.
  const frame = {
    '--width': `${currentSidePanelWidth}px`,
    margin: `${gap + (isSlotFullScreenOpened ? LayoutSize.NAVBAR_HEIGHT_960 : 0)}px ${gap}px ${gap}px 0`,
    // In a narrow window the tiles reach under it, with all that lies over them.
    zIndex: isSlotFullScreenOpened ? ZIndex.PEER_TRUE_FULLSCREEN + 1 : 8,
  } as CSSProperties;
  return (
    <aside id="side-panel" hidden={isSidePanelHidden} className={styles.panel} style={frame}>
      {!isChatShown && !isSidePanelHidden && (
        <>
          <SidePanelHeader panel={sidePanelContent} onCloseClick={() => uiStore.hideSidePanel()} />
          <Divider />
        </>
      )}
      {/* Once loaded it stays, also while another section is in view. */}
      {isRoomJoined && isChatAllowed && !participantStore.isNoChat && (
        <div hidden={!isChatShown} className={styles.section}>
          <ChatWithReload isVisible={isChatShown} />
        </div>
      )}
      <PieceBoundary piece="side panel" resetKeys={[sidePanelContent, uiStore.isBreakoutRoomsOpen]}>
        {sidePanelContent === SidePanelContent.USERS &&
          (uiStore.isBreakoutRoomsOpen ? <BreakoutRooms /> : <UserList />)}
        {sidePanelContent === SidePanelContent.ANNOUNCEMENTS && <AnnouncementsPanel />}
        {sidePanelContent === SidePanelContent.EFFECTS && <VideoEffectsSidePanel />}
        {sidePanelContent === SidePanelContent.POLLS && isChatAllowed && <PollsPanel />}
      </PieceBoundary>
    </aside>
  );
});
