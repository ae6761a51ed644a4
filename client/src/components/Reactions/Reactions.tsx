/*
 * Puts the reaction buttons into the toolbar, either in place or behind a button that opens them
 * in a popup. The width of the window and the rights of the person decide which, through
 * useReactionsViewState, which each component here calls for itself. A click runs sendReaction,
 * which sets latestReaction in uiStore; useFlight watches that value and posts the event on the
 * bus. The person's own reactions thus take the way through the store too.
 */
import SmilePlus from 'lucide-react/icons/smile-plus';
import Trash2 from 'lucide-react/icons/trash-2';
import { observer } from 'mobx-react-lite';
import { useObserved } from '#hooks/useObserved.ts';
import { useTranslation } from '#locales/useTranslation.ts';
import { breakoutRoomsStore } from '#modules/Breakout/breakoutRoomsHolder.ts';
import { eventBus } from '#modules/Bus/eventBus.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { ReactionEvent } from '#shared/busEvents.ts';
import { EmitReactionWrapper } from '#ui-kit/components/EmitReactionWrapper.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { Popup, type PopupProps } from '#ui-kit/components/Popup.tsx';
import { ToolbarDropDownButton, ToolbarIconButton } from '#ui-kit/components/ToolbarButtons.tsx';
import { ReactionButtons } from './ReactionButtons.tsx';
import styles from './Reactions.module.css';
import { useReactionsViewState } from './useReactionsViewState.ts';

/** Sends reactions to everybody, and lets all that are sent fly. */
export const Reactions = observer(() => {
  const { t } = useTranslation();
  const { roomStore } = useStores();
  const { canFitInPlace, showCounters } = useReactionsViewState();
  // Stands before the return below, as hooks must run in each render. Reactions therefore still
  // fly where this person may not send any.
  useFlight();
  if (!roomStore.reactions.isReactionsAllowed) return null;

  // True for somebody with the right to reset the counters who has moved to a breakout room. The
  // breakout store is not asked for anybody else.
  const isWatchingRooms = showCounters && breakoutRoomsStore.getInstance().moves.isMovedToBreakoutRoom();
  // Such a person gets the popup even in a wide window.
  if (canFitInPlace && !isWatchingRooms) return <ReactionsBlock />;
  return (
    <ToolbarDropDownButton
      id="reactions-dropdown"
      icon={
        <EmitReactionWrapper reactionAnchorName="reactions-dropdown">
          <Icon of={SmilePlus} />
        </EmitReactionWrapper>
      }
      tooltip={t('room.openReactions')}
      closeMenuOnClickOnly
      keepMenuOpen="click-inside"
      menu={<ReactionsPopup />}
    />
  );
});

/**
 * Passes on the props it is given and sets the alignment after them, so its own choice wins.
 */
const ReactionsPopup = observer((props: PopupProps) => {
  const { isPopupCenterAligned } = useReactionsViewState();
  return (
    <Popup {...props} alignment={isPopupCenterAligned ? 'screen-center' : 'top-center'}>
      <div className={styles.popup}>
        <ReactionsBlock />
      </div>
    </Popup>
  );
});

/**
 * The same block serves the toolbar and the popup. One right decides on both the counters and the
 * button that clears them, and that button is disabled while there is nothing to clear.
 */
const ReactionsBlock = observer(() => {
  const { t } = useTranslation();
  const { canResetCounters, handleResetCounters, showCounters } = useReactionsViewState();
  return (
    <div className={styles.block}>
      {showCounters && (
        <ToolbarIconButton
          id="reset-reactions"
          data-stats="ui_room_clear_reactions"
          size="small"
          icon={<Icon of={Trash2} />}
          tooltip={t('common.reset')}
          disabled={!canResetCounters}
          onClick={handleResetCounters}
        />
      )}
      <ReactionButtons showCounters={showCounters} />
    </div>
  );
});

/** In a page that nobody sees they are counted and nothing flies: they would all wait for the moment when it is back. */
function useFlight() {
  const { uiStore } = useStores();
  useObserved(
    // In a list, whose members are compared as they are: a second heart of the same person looks like the first.
    () => [uiStore.latestReaction],
    ([latest]) => {
      // Nothing has been sent yet when there is no latest reaction. One that comes while the page
      // is hidden is dropped here, not kept for later.
      if (!latest || document.visibilityState !== 'visible') return;
      // The event carries the kind alone, not who sent it.
      eventBus.post(ReactionEvent.emitReaction, { reactionName: latest.reactionType });
    },
  );
}
