/*
 * Draws one reaction as a toolbar button that sends it on a click. Both the action and the count
 * come from useEmitReaction, and the count is shown just where the parent asks for it. As the
 * component observes, a new count redraws it.
 */
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import type { ReactionType } from '#shared/ui.ts';
import { EmitReactionWrapper } from '#ui-kit/components/EmitReactionWrapper.tsx';
import { FixedText } from '#ui-kit/components/FixedText.tsx';
import { ToolbarIconButton } from '#ui-kit/components/ToolbarButtons.tsx';
import { reactionPictures } from '../Room/reactions/reactionPictures.ts';
import styles from './Reactions.module.css';
import { useEmitReaction } from './useEmitReaction.ts';

export const Reaction = observer(({ kind, showCounter }: { kind: ReactionType; showCounter: boolean }) => {
  const { t } = useTranslation();
  // The throttled action is made once, for the kind at the first render. A mounted button must
  // therefore keep its kind, which the key in ReactionButtons ensures.
  const [send, count] = useEmitReaction(kind);
  const name = t(`room.reactionNames.${kind}`);
  return (
    <ToolbarIconButton
      id={kind}
      data-stats="ui_room_reaction"
      data-stats-value={kind}
      aria-label={showCounter ? `${name}: ${count}` : name}
      size="small"
      icon={
        <EmitReactionWrapper reactionAnchorName={kind}>
          <img src={reactionPictures[kind]} alt="" draggable={false} />
        </EmitReactionWrapper>
      }
      onClick={send}
    >
      {showCounter && (
        <span className={styles.count}>
          <FixedText value={count} />
        </span>
      )}
    </ToolbarIconButton>
  );
});
