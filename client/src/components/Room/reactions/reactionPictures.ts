import { ReactionType } from '#shared/ui.ts';
import fire from './pictures/fire.svg';
import heart from './pictures/heart.svg';
import thumbDown from './pictures/thumb-down.svg';
import thumbUp from './pictures/thumb-up.svg';

/** They stand out on light and dark ground alike. */
export const reactionPictures: Record<ReactionType, string> = {
  [ReactionType.Heart]: heart,
  [ReactionType.ThumbUp]: thumbUp,
  [ReactionType.ThumbDown]: thumbDown,
  [ReactionType.Fire]: fire,
};
