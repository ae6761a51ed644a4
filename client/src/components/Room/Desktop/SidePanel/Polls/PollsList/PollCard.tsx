/*
 * Draws one poll of the list with its question, its status, a preview and the buttons that act on
 * it. The card changes nothing by itself: clicks call the given actions with the id of the poll,
 * and the new status comes back through the poll prop. The single piece of state is whether the
 * preview is open, and it lives in PreviewButton. StateButton picks between stop, start and
 * restart by the status.
 */
import Ellipsis from 'lucide-react/icons/ellipsis';
import Eye from 'lucide-react/icons/eye';
import Pencil from 'lucide-react/icons/pencil';
import Play from 'lucide-react/icons/play';
import RefreshCw from 'lucide-react/icons/refresh-cw';
import Square from 'lucide-react/icons/square';
import Trash from 'lucide-react/icons/trash-2';
import { useState } from 'react';
import type { PollDto } from '#chat/boundary.ts';
import { useTranslation } from '#locales/useTranslation.ts';
import { PollStatus } from '#modules/Polls/polls.ts';
import { isFirstClick } from '#shared/isFirstClick.ts';
import { Badge } from '#ui-kit/components/Badge.tsx';
import { DropDownButton } from '#ui-kit/components/DropDownButton.tsx';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { Menu } from '#ui-kit/components/Menu.tsx';
import { MenuItem } from '#ui-kit/components/MenuItem.tsx';
import { Popup } from '#ui-kit/components/Popup.tsx';
import { Portal } from '#ui-kit/components/Portal.tsx';
import { ZIndex } from '#ui-kit/constants.ts';
import { colors } from '#ui-kit/palettes.ts';
import { wholeWords } from '#ui-kit/wholeWords.ts';
import { PollQuestionPreview } from '../PollQuestion/PollQuestionPreview.tsx';
import styles from './PollCard.module.css';
import type { PollActions } from './PollsList.tsx';

/**
 * StateButton takes the same props as the card, so a new field here reaches both.
 */
interface PollCardProps {
  poll: PollDto;
  /**
   * These handle the outcome too, such as asking before a restart, so the card calls them and does
   * not wait.
   */
  actions: PollActions;
  /** Another poll runs. */
  disabled: boolean;
}

/**
 * Maps a status to the look of its badge. A new status needs an entry here and also a text under
 * 'polls.statuses', since the card builds that key from the status.
 */
const badges = {
  [PollStatus.InProgress]: 'accent',
  [PollStatus.Queued]: 'yellow',
  [PollStatus.New]: 'yellow',
  [PollStatus.Done]: 'red',
} as const;

/**
 * The question opens the results, whatever the status. Editing is barred while the poll runs, both
 * by the disabled item and by the check in its handler, but deleting stays possible. The disabled
 * prop goes to StateButton alone, so another running poll stops nobody from editing, deleting or
 * previewing this one.
 */
export const PollCard = ({ poll, actions, disabled }: PollCardProps) => {
  const { t } = useTranslation();
  const { id, question, status } = poll;
  return (
    <article id={`poll-${id}`} className={styles.card}>
      <div className={styles.text}>
        <button type="button" className={styles.open} onClick={() => actions.onResults(id)}>
          <FigmaTypography size="main-text-bold" multilineWithEllipsis={2} style={wholeWords}>
            {question || t('polls.noTitle')}
          </FigmaTypography>
        </button>
        <div className={styles.line}>
          <Badge variant={badges[status]}>{t(`polls.statuses.${status}`)}</Badge>
          <PreviewButton poll={poll} />
        </div>
      </div>
      <div className={styles.controls}>
        <DropDownButton
          id="poll-actions-dropdown"
          size="small"
          subVariant="clear"
          aria-label={t('common.options')}
          icon={<Icon of={Ellipsis} />}
          withBackdrop={false}
          menu={
            <Popup alignment="bottom-right">
              <Menu>
                <MenuItem
                  id="edit-poll-button"
                  icon={<Icon of={Pencil} />}
                  disabled={status === PollStatus.InProgress}
                  onClick={() => status !== PollStatus.InProgress && actions.onEdit(id)}
                >
                  {t('polls.edit')}
                </MenuItem>
                <MenuItem
                  id="delete-poll-button"
                  icon={<Icon of={Trash} />}
                  variant="red"
                  onClick={() => actions.onDelete(id)}
                >
                  {t('polls.delete')}
                </MenuItem>
              </Menu>
            </Popup>
          }
        />
        <StateButton poll={poll} actions={actions} disabled={disabled} />
      </div>
    </article>
  );
};

/** The one step that the poll can take next. */
const StateButton = ({ poll: { id, status }, actions, disabled }: PollCardProps) => {
  // This hook has to stay above the early return below, because React needs the same hooks in the
  // same order on every render.
  const { t } = useTranslation();
  // A running poll can be stopped even if disabled is set, as this branch does not look at it. The
  // stop button takes the place of the start button in the card, and both ask isFirstClick before
  // they act.
  if (status === PollStatus.InProgress) {
    return (
      <IconButton
        id="stop-poll-button"
        size="small"
        aria-label={t('polls.stop')}
        icon={<Icon of={Square} fill="currentColor" color={colors.accent04} />}
        onClick={(event) => isFirstClick(event) && actions.onStop(id)}
      />
    );
  }
  // Polls that are new or queued both get the start button. A finished one gets another icon, id
  // and label but calls the same onStart: the panel decides by the status whether to ask first.
  const isDone = status === PollStatus.Done;
  return (
    <IconButton
      id={isDone ? 'restart-poll-button' : 'start-poll-button'}
      size="small"
      aria-label={t(isDone ? 'polls.restart' : 'polls.start')}
      icon={<Icon of={isDone ? RefreshCw : Play} />}
      disabled={disabled}
      tooltip={disabled && t('polls.disabledPollHint')}
      tooltipProps={{ placement: 'top-end', tooltipContainerProps: { style: { maxWidth: 280 } } }}
      onClick={(event) => isFirstClick(event) && actions.onStart(id)}
    />
  );
};

/**
 * The preview is the tooltip of this button, but it opens by click and not by hover, since isOpen
 * is passed in. While it is open, a cover in a portal takes the clicks outside it and closes it.
 */
const PreviewButton = ({ poll }: { poll: PollDto }) => {
  const { t } = useTranslation();
  // Kept for each card apart, so opening one preview does not touch the others.
  const [isOpen, setOpen] = useState(false);
  return (
    <>
      <IconButton
        id="view-poll-button"
        size="tiny"
        aria-label={t('common.preview')}
        aria-expanded={isOpen}
        icon={<Icon of={Eye} size={16} />}
        isSelected={isOpen}
        tooltip={<PollQuestionPreview poll={poll} />}
        tooltipProps={{
          isOpen,
          isInteractive: true,
          showOnMobile: true,
          placement: 'bottom-end',
          backgroundColor: colors.bg,
          constrainVerticalHeight: true,
          keepInsideViewport: true,
          viewportPadding: 12,
        }}
        onClick={() => setOpen(!isOpen)}
      />
      {isOpen && (
        <Portal>
          <div
            role="presentation"
            className={styles.cover}
            style={{ zIndex: ZIndex.OVERLAY }}
            onClick={() => setOpen(false)}
          />
        </Portal>
      )}
    </>
  );
};
