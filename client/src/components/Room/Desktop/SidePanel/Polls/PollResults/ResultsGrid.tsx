/*
 * Draws a table with one row for each participant: the name, the answers and a mark for each
 * result. Both the class of the row and its last cell first ask whether there are answers at all,
 * so the colour and the mark agree on who has not answered.
 */
import { useTranslation } from '#locales/useTranslation.ts';
import type { PollParticipantResult } from '#modules/Polls/polls.ts';
import { Tooltip } from '#ui-kit/components/Tooltip.tsx';
import styles from './PollResults.module.css';

interface ResultsGridProps {
  results: readonly PollParticipantResult[];
  isPollActive: boolean;
}

/**
 * The keys are the values found in the results of a row, which index this object directly.
 */
const marks = { correct: '✅', incorrect: '❌' };

/** Who chose what, and whether it was right. */
export const ResultsGrid = ({ results, isPollActive }: ResultsGridProps) => {
  const { t } = useTranslation();
  // While the poll runs a missing answer may still come, hence the clock. Afterwards it is final.
  const pendingMark = isPollActive ? '⏰' : '❗️';
  return (
    <table className={styles.grid}>
      <thead>
        <tr>
          <th>{t('polls.results.user')}</th>
          <th>{t('polls.results.answer')}</th>
          <th>{t('polls.results.results')}</th>
        </tr>
      </thead>
      <tbody>
        {results.map((row) => (
          <tr key={row.id} className={styles[getResultRowVariant(row)]}>
            <td>
              <Tooltip
                title={row.name}
                tooltipContainerProps={{ style: { maxWidth: 150, overflowWrap: 'anywhere' } }}
                component={<span className={styles.name}>{row.name}</span>}
              />
            </td>
            <td>
              <div className={styles.long}>{row.answers.join(', ') || '–'}</div>
            </td>
            <td>{row.answers.length ? row.results.map((result) => marks[result]).join(' ') : pendingMark}</td>
          </tr>
        ))}
      </tbody>
    </table>
  );
};

/** An answer that nobody judges counts as a good one. */
function getResultRowVariant({ answers, results, correct }: PollParticipantResult) {
  // This must come first: a row without answers and without results would otherwise pass as
  // 'correct'. The returned names are also keys of the style sheet.
  if (!answers.length) return 'notAnswered';
  return results.length && !correct ? 'incorrect' : 'correct';
}
