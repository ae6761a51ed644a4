/*
 * Shows the share of participants who answered, then a bar for each option. All percentages are
 * taken of the participants who were asked, not of the votes cast.
 */
import { useTranslation } from '#locales/useTranslation.ts';
import type { PollOverallResults } from '#modules/Polls/polls.ts';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { LinearProgress } from '#ui-kit/components/LinearProgress.tsx';
import styles from './PollResults.module.css';

/** How many answered, and how many chose each option. */
export const ResultsOverall = ({ results }: { results: PollOverallResults | null }) => {
  const { t } = useTranslation();
  // The defaults fill in for undefined fields, and null results become an empty object first, so
  // both cases leave total undefined.
  const { participantsCount: total, answeredParticipantsCount: answered = 0, options = [] } = results ?? {};
  // With nobody asked there is nothing to draw, and percentOf below never divides by zero.
  if (!total) return null;
  return (
    <div className={styles.overall}>
      <FigmaTypography size="main-text-bold">{t('polls.results.total')}</FigmaTypography>
      <LinearProgress color="info" value={percentOf(answered, total)} aria-label={t('polls.results.total')} />
      <FigmaTypography as="div" size="label-text-medium" className={styles.counts}>
        <span className={styles.muted}>{percentOf(answered, total)}%</span>
        <span>
          {answered}/{total}
        </span>
      </FigmaTypography>
      <FigmaTypography size="main-text-bold">{t('polls.results.answers')}</FigmaTypography>
      {options.map(({ id, votesCount = 0, valid }, index) => (
        <AnswerStat key={id} number={index + 1} value={votesCount} total={total} correct={Boolean(valid)} />
      ))}
    </div>
  );
};

interface AnswerStatProps {
  /**
   * The place in the list, counted from 1, and not the id of the option.
   */
  number: number;
  value: number;
  /** Everybody who was asked: several answers of one person make more than the whole. */
  total: number;
  correct: boolean;
}

/**
 * The bar is green for a right option and neutral for the others. With 3 votes of 4 participants
 * it reads "3 (75%)".
 */
const AnswerStat = ({ number, value, total, correct }: AnswerStatProps) => (
  <FigmaTypography as="div" size="label-text-medium" className={styles.stat}>
    <span>{number}</span>
    <LinearProgress color={correct ? 'success' : 'info'} value={percentOf(value, total)} aria-label={String(number)} />
    <span>
      {value} ({percentOf(value, total)}%)
    </span>
  </FigmaTypography>
);

/**
 * Rounds to whole percent, so shares need not add up to 100: 1 of 3 gives 33, and three of those
 * make 99.
 */
const percentOf = (part: number, whole: number) => Math.round((part / whole) * 100);
