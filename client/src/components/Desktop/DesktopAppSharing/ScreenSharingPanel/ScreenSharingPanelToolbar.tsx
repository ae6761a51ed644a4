/*
 * Lays out the buttons of the sharing panel in three groups: devices and remote control, drawing
 * and reactions, then recording, chat, people and grid. What the room allows and what goes on in
 * it decide which of them are there. The toolbar keeps no state of its own: a click on a
 * sub-panel's button calls onOpenPanel, and the list that comes back in currentPanels marks the
 * button as selected. The chat is the exception, as it opens in its own window and is never shown
 * as selected.
 */
import Pencil from 'lucide-react/icons/pencil';
import SmilePlus from 'lucide-react/icons/smile-plus';
import { observer } from 'mobx-react-lite';
import type { Ref } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { MediaQuery } from '#ui-kit/constants.ts';
import { RecordStartButton } from '../../../Room/Layout/Header/Record/RecordStartButton.tsx';
import { CameraButton } from '../../../Room/Layout/Buttons/CameraButton/CameraButton.tsx';
import { ChatButton } from '../../../Room/Layout/Buttons/ChatButton/ChatButton.tsx';
import { DemoButton } from '../../../Room/Layout/Buttons/DemoButton/DemoButton.tsx';
import { MicrophoneButton } from '../../../Room/Layout/Buttons/MicrophoneButton/MicrophoneButton.tsx';
import { RaiseHandButton } from '../../../Room/Layout/Buttons/RaiseHandButton/RaiseHandButton.tsx';
import { UsersButton } from '../../../Room/Layout/Buttons/UsersButton/UsersButton.tsx';
import { FinishRemoteControlButton } from '../../../Room/Layout/ControlPanel/FinishRemoteControlButton.tsx';
import { DesktopScreenSharingGridViewButton } from './DesktopScreenSharingGridViewButton.tsx';
import styles from './ScreenSharingPanel.module.css';
import type { SubPanel } from './subPanels.ts';

interface ScreenSharingPanelToolbarProps {
  /**
   * Goes to the outer div, through which the parent's FittedWindow reaches the toolbar.
   */
  ref: Ref<HTMLDivElement>;
  /**
   * Only read here. The parent answers onOpenPanel with a new list and does not change this one.
   */
  currentPanels: readonly string[];
  /**
   * Called for an open panel as well as for a closed one; the parent works out which way it goes.
   */
  onOpenPanel(panel: SubPanel): void;
}

export const ScreenSharingPanelToolbar = observer(
  ({ ref, currentPanels, onOpenPanel }: ScreenSharingPanelToolbarProps) => {
    const { t } = useTranslation();
    const { recordStore, roomStore, uiStore } = useStores();
    const { isBreakoutRoom, isHandRaisingAllowed, isRecordAllowed, myPeer, reactions, remoteControl } = roomStore;
    // Without an own peer this is undefined, which renders nothing, just as false does. Once a
    // cloud recording is active the start button goes, and the parent shows the recording box
    // instead.
    const canRecord =
      myPeer?.isModerator && isRecordAllowed && !isBreakoutRoom && !recordStore.cloudRoomRecorder.isActive;

    // With sharing active and nothing open under the toolbar the tooltip gets 'auto'. One open
    // panel is enough for 'bottom': an empty list gives 'auto', a list with 'grid' gives 'bottom'.
    const placement = uiStore.isDesktopAppSharingActive && currentPanels.length === 0 ? 'auto' : 'bottom';
    // Spread into each button first, so that what a button sets itself wins. The record button
    // must therefore spread these tooltipProps again, or its own object would drop the placement.
    // The const assertion keeps 'small' and the placements as literal types.
    const small = { size: 'small', tooltipProps: { placement, keepInsideViewport: true } } as const;
    const isOpen = (panel: SubPanel) => currentPanels.includes(panel);
    // Also puts the breakout rooms away, whether the click opens the list of people or closes it.
    const toggleUsers = () => {
      onOpenPanel('users');
      uiStore.setBreakoutRoomsOpen(false);
    };
    return (
      <div ref={ref} id="toolbar" className={styles.toolbar}>
        <div className={`${styles.group} ${styles.first}`}>
          <DemoButton {...small} hideTextBreakPoint={MediaQuery.WIDTH_1920} />
          <CameraButton {...small} withOutMenu />
          <MicrophoneButton {...small} withOutMenu />
          {/* Whoever has the mouse can be sent away, also when the others were not told of it. A press that comes as control
              ends must not turn on the camera: nothing takes this place. */}
          {(remoteControl.isControlled || remoteControl.remoteControlSession) && (
            <FinishRemoteControlButton {...small} />
          )}
        </div>
        <div className={`${styles.group} ${styles.middle}`}>
          <IconButton
            {...small}
            id="annotations"
            icon={<Icon of={Pencil} />}
            tooltip={t('remoteDrawing.drawing')}
            isSelected={isOpen('annotations')}
            onClick={() => onOpenPanel('annotations')}
          />
          {reactions.isReactionsAllowed && (
            <IconButton
              {...small}
              id="reactions"
              icon={<Icon of={SmilePlus} />}
              tooltip={t('room.openReactions')}
              isSelected={isOpen('reactions')}
              onClick={() => onOpenPanel('reactions')}
            />
          )}
          {isHandRaisingAllowed && <RaiseHandButton {...small} />}
        </div>
        <div className={styles.group}>
          {canRecord && (
            <RecordStartButton
              {...small}
              tooltipProps={{ ...small.tooltipProps, isInteractive: false }}
              hideTextBreakPoint={MediaQuery.WIDTH_1920}
              disablePendingToast
            />
          )}
          <ChatButton
            {...small}
            id="open-chat"
            isSelected={false}
            onClick={() => void roomStore.chat.openInPopupWindow()}
          />
          <UsersButton
            {...small}
            id="toggle-users"
            isAdditionalContentAlwaysShown
            isSelected={isOpen('users')}
            onClick={toggleUsers}
          />
          <DesktopScreenSharingGridViewButton
            {...small}
            isSelected={isOpen('grid')}
            onClick={() => onOpenPanel('grid')}
          />
        </div>
      </div>
    );
  },
);
