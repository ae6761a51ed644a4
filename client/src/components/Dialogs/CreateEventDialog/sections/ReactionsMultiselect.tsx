/*
 * Renders a row of picture buttons that turn single reactions on and off in the `reactionSettings`
 * field of the surrounding form. The field holds a map from reaction to flag. A click hands the
 * form a copy of that map with one flag flipped, and the buttons are drawn from the value that
 * comes back.
 */
import { useController } from 'react-hook-form';
import { useTranslation } from '#locales/useTranslation.ts';
import { ReactionType } from '#shared/ui.ts';
import { reactionPictures } from '../../../Room/reactions/reactionPictures.ts';
import type { EventSettingsFormValues } from '../eventSettings.ts';
import styles from './sections.module.css';
import { Hint } from './Setting.tsx';

/** Which reactions people may send. One at least, else there would be none to allow. */
export const ReactionsMultiselect = () => {
  const { t } = useTranslation();
  const { field } = useController<EventSettingsFormValues, 'reactionSettings'>({ name: 'reactionSettings' });
  const chosen = field.value;
  // Counts the true flags of the whole stored map, including reactions that have no button here.
  const isLast = Object.values(chosen).filter(Boolean).length === 1;

  const choose = (reaction: ReactionType) => {
    // With only Heart on, a click on Heart is ignored, while a click on Fire leaves two on. The
    // copy keeps the other flags and leaves the stored map unmutated.
    if (!chosen[reaction] || !isLast) field.onChange({ ...chosen, [reaction]: !chosen[reaction] });
    // Reported after every click, even an ignored one, because the buttons have no blur handler of
    // their own.
    field.onBlur();
  };
  return (
    <>
      <div className={styles.reactions}>
        {reactions.map((reaction) => (
          <button
            key={reaction}
            type="button"
            id={`reaction-${reaction}`}
            className={styles.reaction}
            aria-pressed={chosen[reaction]}
            aria-label={t(`room.reactionNames.${reaction}`)}
            data-stats={`ui_room_settings_reactions_${reaction.replace('-', '_')}`}
            data-stats-value={chosen[reaction] ? 'off' : 'on'}
            onClick={() => choose(reaction)}
          >
            <img src={reactionPictures[reaction]} alt="" draggable={false} />
          </button>
        ))}
      </div>
      <Hint>{t('events.dialog.notificationAndReactionSettings.reactionToggleHint')}</Hint>
    </>
  );
};

/**
 * Sets which buttons appear and in what order. A new entry also needs a picture in
 * `reactionPictures` and a name under `room.reactionNames`.
 */
const reactions = [ReactionType.Heart, ReactionType.ThumbUp, ReactionType.ThumbDown, ReactionType.Fire];
