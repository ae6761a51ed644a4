import { observer } from 'mobx-react-lite';
import { ReactionType } from '../../modules/Shared/ui.ts';
import { EmitReactionWrapper } from '../../ui-kit/components/EmitReactionWrapper.tsx';
import { FixedText } from '../../ui-kit/components/FixedText.tsx';
import { ToolbarIconButton } from '../../ui-kit/components/ToolbarButtons.tsx';
import fire from '../Room/reactions/pictures/fire.svg';
import heart from '../Room/reactions/pictures/heart.svg';
import thumbDown from '../Room/reactions/pictures/thumb-down.svg';
import thumbUp from '../Room/reactions/pictures/thumb-up.svg';
import styles from './Reactions.module.css';
import { useEmitReaction } from './useEmitReaction.ts';

const pictures: Record<ReactionType, string> = {
  [ReactionType.Heart]: heart,
  [ReactionType.ThumbUp]: thumbUp,
  [ReactionType.ThumbDown]: thumbDown,
  [ReactionType.Fire]: fire,
};

export const Reaction = observer(({ kind, showCounter }: { kind: ReactionType; showCounter: boolean }) => {
  const [send, count] = useEmitReaction(kind);
  return (
    <ToolbarIconButton
      id={kind}
      data-stats="ui_room_reaction"
      data-stats-value={kind}
      aria-label={kind}
      icon={
        <EmitReactionWrapper reactionAnchorName={kind}>
          <img src={pictures[kind]} alt="" draggable={false} />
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
