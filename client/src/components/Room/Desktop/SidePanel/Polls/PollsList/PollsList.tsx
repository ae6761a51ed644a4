/*
 * Shows the button for a new poll above a virtual list of cards, with a loader over the list when
 * work takes long. It gets the polls and callbacks from its parent and passes the callbacks on to
 * the cards as one object. It also works out which cards may not start because another poll runs.
 */
import { useEffect } from 'react';
import type { PollDto } from '#chat/boundary.ts';
import { useTranslation } from '#locales/useTranslation.ts';
import { type PollId, PollStatus } from '#modules/Polls/polls.ts';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { Loader } from '#ui-kit/components/Loader.tsx';
import { VirtualList } from '#ui-kit/components/VirtualList.tsx';
import { ZIndex } from '#ui-kit/constants.ts';
import { useDelayedLoader } from '#ui-kit/hooks/useDelayedLoader.ts';
import { PollCard } from './PollCard.tsx';
import styles from './PollsList.module.css';

/**
 * All of them take the id of a poll, so one object serves all the cards.
 */
export interface PollActions {
  onStart(id: PollId): void;
  onStop(id: PollId): void;
  onEdit(id: PollId): void;
  onDelete(id: PollId): void;
  onResults(id: PollId): void;
}

/**
 * Whatever is not named in the parameters of PollsList ends up in actions, so a new prop here must
 * be taken out there or it reaches the cards.
 */
interface PollsListProps extends PollActions {
  polls: readonly PollDto[];
  isBusy: boolean;
  onCreate(): void;
}

const LOADER_DELAY_MS = 500;
/** Of a card, with the space below it. */
const ROW_HEIGHT = 116;

/** What moderators have prepared and asked. One poll runs at a time. */
export const PollsList = ({ polls, isBusy, onCreate, ...actions }: PollsListProps) => {
  const { t } = useTranslation();
  const { isLoaderVisible, resetLoader, cancelLoader } = useDelayedLoader(LOADER_DELAY_MS, false);
  useEffect(() => {
    // Runs when work begins. The cleanup cancels the loader when isBusy changes again or the list
    // goes away, so none appears late.
    if (isBusy) resetLoader();
    return cancelLoader;
  }, [isBusy, resetLoader, cancelLoader]);

  // Compared by identity below, which works because it comes from the same array. If A runs and B
  // is new, B is disabled and A is not; if none runs, no card is.
  const running = polls.find(({ status }) => status === PollStatus.InProgress);
  // The list is told the height in advance, so ROW_HEIGHT has to follow any change to the size of
  // a card.
  const rows = polls.map((poll) => ({
    key: String(poll.id),
    height: ROW_HEIGHT,
    content: <PollCard poll={poll} actions={actions} disabled={Boolean(running) && running !== poll} />,
  }));
  return (
    <div className={styles.panel}>
      <div className={styles.create}>
        <IconButton
          id="create-poll-button"
          variant="primary"
          fullWidth
          text={t('polls.create')}
          disabled={isLoaderVisible}
          onClick={onCreate}
        />
      </div>
      <div className={styles.area}>
        <VirtualList rows={rows} />
        {isLoaderVisible && (
          <div className={styles.loading} style={{ zIndex: ZIndex.OVERLAY }}>
            <Loader enabled size={48} />
          </div>
        )}
      </div>
    </div>
  );
};
