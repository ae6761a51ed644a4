/*
 * Puts the demonstration sections in a fixed order inside one popup and leaves out those the
 * caller hides. Each section reads its own state from the stores, so this component decides only
 * on presence, layout and width. File sharing has no hide flag and depends on the desktop
 * application alone.
 */
import { observer } from 'mobx-react-lite';
import { breakoutRoomsStore } from '#modules/Breakout/breakoutRoomsHolder.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { Menu, MenuDivider } from '#ui-kit/components/Menu.tsx';
import { NewPopup, type NewPopupProps } from '#ui-kit/components/NewPopup.tsx';
import { useTranslation } from '#locales/useTranslation.ts';
import { BoardMenuItems } from './BoardMenuItems.tsx';
import { BroadcastMenuItems } from './BroadcastMenuItems.tsx';
import { EmbeddedContentMenuItems } from './EmbeddedContentMenuItems.tsx';
import { FileShareMenuItems } from './FileShareMenuItems.tsx';
import { ScreenShareMenuItems } from './ScreenShareMenuItems.tsx';
import { SettingsMenuItems } from './SettingsMenuItems.tsx';
import { useOverlayEnd } from './useOverlayEnd.ts';

/**
 * What is not a hide flag goes on to NewPopup after the values set here, so a caller can replace
 * the alignment or title.
 */
interface DemoMenuProps extends NewPopupProps {
  /** Hides boards and embedded pages. */
  hideBoard?: boolean;
  hideBroadcast?: boolean;
  hideScreenSharing?: boolean;
}

/** One section for everything that can be shown. */
export const DemoMenu = observer((props: DemoMenuProps) => {
  const { hideBoard, hideBroadcast, hideScreenSharing = false, ...popupProps } = props;
  const { t } = useTranslation();
  const { roomStore, uiStore } = useStores();
  const { isDesktopAppSharingActive } = uiStore;
  // The desktop application's sharing panel gets the regular layout even when uiStore reports a
  // compact one.
  const isCompact = uiStore.isCompact && !isDesktopAppSharingActive;
  useOverlayEnd();

  // Without an own peer this is undefined, which renders nothing, just as false does.
  const hasSettings =
    isCompact && roomStore.myPeer?.isModerator && !breakoutRoomsStore.getInstance().moves.isMovedToBreakoutRoom();
  // Wide menus take the window width less 32px, so 368px in a 400px window; otherwise the width is
  // 430px.
  const isWide = isCompact || isDesktopAppSharingActive;
  return (
    <NewPopup
      alignment={isDesktopAppSharingActive ? 'left-bottom' : 'top-right'}
      isCompact={isCompact}
      title={t('common.demo')}
      showSwipeIndicator
      fixedPosition
      {...popupProps}
    >
      <Menu isCompact={isCompact} style={{ width: isWide ? 'calc(100vw - 32px)' : 430 }}>
        {!hideBroadcast && <BroadcastMenuItems broadcast={roomStore.broadcast} />}
        {!hideBoard && <BoardMenuItems />}
        {!hideBoard && <EmbeddedContentMenuItems />}
        {!isDesktopAppSharingActive && <FileShareMenuItems />}
        {!hideScreenSharing && <ScreenShareMenuItems />}
        {hasSettings && (
          <>
            <MenuDivider />
            <SettingsMenuItems />
          </>
        )}
      </Menu>
    </NewPopup>
  );
});
