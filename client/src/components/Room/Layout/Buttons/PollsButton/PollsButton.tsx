/*
 * Draws the toolbar button that opens and closes the polls panel, or nothing at all. The room's
 * state decides whether it appears, while uiStore knows whether the panel is open; a change in
 * either redraws it.
 */
import ChartNoAxesColumn from 'lucide-react/icons/chart-no-axes-column';
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { ToolbarIconButton } from '#ui-kit/components/ToolbarButtons.tsx';

/** Moderators make polls; the others see the button while there is something to vote on. */
export const PollsButton = observer(() => {
  const { t } = useTranslation();
  const { roomStore, uiStore } = useStores();
  const { isChatAllowed, myPeer, polls } = roomStore;
  const hasPoll = Boolean(polls.currentPoll);
  // The chat has to be there and allowed even for a moderator. After that, being a moderator or
  // having a current poll is enough.
  if (uiStore.isChatLeftOut || !isChatAllowed || !(myPeer?.isModerator || hasPoll)) return null;
  return (
    <ToolbarIconButton
      id="polls-button"
      data-stats="ui_room_polls_panel_state"
      data-qa-enable={uiStore.isPollsPanelOpen}
      icon={<Icon of={ChartNoAxesColumn} />}
      tooltip={t(uiStore.isPollsPanelOpen ? 'polls.toolTipClose' : 'polls.toolTipOpen')}
      indicator={hasPoll}
      isSelected={uiStore.isPollsPanelOpen}
      onClick={() => uiStore.togglePollsPanel()}
    />
  );
});
