/*
 * Shows moderators how a poll went. A template is the poll as it was prepared, and its runs are
 * separate polls found through the template's id. PollResultsScreen lists the runs with their
 * counts and offers to stop or restart in the footer, while PollAnswersScreen lists the written
 * answers of one run. PollAnswersLink leads from the first to the second, and both find their poll
 * through the route's pollId.
 */
import { observer } from 'mobx-react-lite';
import type { Poll } from '../../models/Poll.ts';
import { useChatRoot } from '../../models/Root.ts';
import { ChatRoute } from '../../models/UI.ts';
import { useChatTexts } from '../../texts/ChatTexts.tsx';
import { formatClock, formatDay } from '../../texts/dates.ts';
import { ChatUiStatsId } from '../../theme/ChatUiStatsId.ts';
import { ChatColor } from '../../theme/colors.ts';
import { ChatBubbleIcon } from '../../theme/icons.tsx';
import type { PollOptionDto } from '../pollRecords.ts';
import { StartPollButton, StopPollButton } from './PollRunButtons.tsx';
import { PollScreen, PollStatusBadge, PollSummary } from './PollScreen.tsx';
import styles from './PollScreen.module.css';

/** Every run of a template with its results. */
export const PollResultsScreen = observer(() => {
  const { currentChannel: channel, ui } = useChatRoot();
  const { t } = useChatTexts();
  const template = channel?.findPollById(ui.params.pollId);
  // The active run, or else the last one, decides the badge, the summary and the footer button. A
  // template that has not been run yet yields none, and the screen then stays empty.
  const shownRun = channel?.getActiveOrLastPollByTemplateId(template?.id);
  if (!channel || !template || !shownRun) return null;
  return (
    <PollScreen title={t('pollResults')} footer={<PollRunControl template={template} shownRun={shownRun} />}>
      <div>
        <PollStatusBadge status={shownRun.status} />
      </div>
      <PollSummary poll={shownRun} />
      {channel.getPollListByTemplateId(template.id).map((run) => (
        <PollRunCard key={run.id} run={run} />
      ))}
    </PollScreen>
  );
});

/** What people wrote in one run of an open question. */
export const PollAnswersScreen = observer(() => {
  const { currentChannel, ui } = useChatRoot();
  const { t } = useChatTexts();
  // Here the id in the route is that of a run, put there by PollAnswersLink, whereas
  // PollResultsScreen looks up a template by the same parameter.
  const run = currentChannel?.findPollById(ui.params.pollId);
  if (!run) return null;
  return (
    <PollScreen title={t('pollAnswers', { number: run.votes.length })}>
      <div>
        <PollStatusBadge status={run.status} />
      </div>
      <PollSummary poll={run} />
      {run.votes.map(({ id, user, answer }) => (
        <article key={id} className={`${styles.card} ${styles.flat}`}>
          <div className={`${styles.line} ${styles.muted}`}>
            <bdi>{user.displayName}</bdi>
            <time>{formatClock(timeOf(run))}</time>
          </div>
          <hr className={styles.divider} />
          <div className={styles.muted}>{answer}</div>
        </article>
      ))}
    </PollScreen>
  );
});

/**
 * Stopping acts on the run, but starting again acts on the template, from which a new run is made.
 * A run that is neither in progress nor done gets no button.
 */
const PollRunControl = observer(({ template, shownRun }: { template: Poll; shownRun: Poll }) => {
  if (shownRun.status === 'in_progress') return <StopPollButton poll={shownRun} />;
  if (shownRun.status !== 'done') return null;
  return <StartPollButton template={template} data-stats={ChatUiStatsId.ChatPollRestart} />;
});

const PollRunCard = observer(({ run }: { run: Poll }) => {
  const { ui } = useChatRoot();
  const texts = useChatTexts();
  // Summed once for the card and handed to each option, since a single option can't know its
  // share. Missing counts are taken as zero. An open question goes through the same path and adds
  // the link to its answers.
  const total = run.options.reduce((sum, { votesCount = 0 }) => sum + votesCount, 0);
  return (
    <article className={`${styles.card} ${styles.flat}`}>
      <div className={`${styles.line} ${styles.muted}`}>
        <span>{formatDay(timeOf(run), texts, ui.today)}</span>
        <time>{formatClock(timeOf(run))}</time>
      </div>
      <hr className={styles.divider} />
      {run.options.map((option) => (
        <OptionResult key={option.id} option={option} total={total} />
      ))}
      {run.isOpenEnded && <PollAnswersLink number={run.votes.length} runId={run.id} />}
    </article>
  );
});

/**
 * The bar's width is the option's part of the run's votes: 3 of 4 gives 75%. With no votes at all
 * the && stops at the total, so the width is 0% and not the NaN% that 0 / 0 would make.
 */
const OptionResult = observer(({ option, total }: { option: PollOptionDto; total: number }) => {
  const { votesCount = 0, valid } = option;
  return (
    <div className={`${styles.result} ${valid ? styles.valid : ''}`}>
      <span className={styles.option}>{option.option}</span>
      <span>{votesCount}</span>
      <div className={styles.bar}>
        <div className={styles.share} style={{ width: `${total && (votesCount / total) * 100}%` }} />
      </div>
    </div>
  );
});

/**
 * The route keeps the channel's id from the current one and ends with the run's id. With no
 * answers the button stays visible but can't be pressed.
 */
const PollAnswersLink = ({ number, runId }: { number: number; runId: string }) => {
  const { ui } = useChatRoot();
  const { t } = useChatTexts();
  return (
    <button
      type="button"
      disabled={number === 0}
      className={styles.link}
      onClick={() => ui.setRoute(`${ChatRoute.PollResultOpenEndedDetail}/${ui.params.id}/${runId}`)}
    >
      <ChatBubbleIcon width={12} height={12} fill={ChatColor.SECONDARY_BASE} />
      {t('pollAnswers', { number })}
    </button>
  );
};

/**
 * The moment a run ended, or while it has no end yet, the moment it was created. The result is in
 * milliseconds, as the date formatters take it.
 */
const timeOf = ({ stoppedAt, createdAt }: Poll) => Date.parse(stoppedAt ?? createdAt);
