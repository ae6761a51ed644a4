import AlarmClock from 'lucide-react/icons/alarm-clock';
import CircleAlert from 'lucide-react/icons/circle-alert';
import CircleCheck from 'lucide-react/icons/circle-check';
import X from 'lucide-react/icons/x';
import { useTranslation } from '#locales/useTranslation.ts';
import type { PollParticipantResult } from '#modules/Polls/polls.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { Tooltip } from '#ui-kit/components/Tooltip.tsx';
import styles from './PollResults.module.css';

interface ResultsGridProps {
  results: readonly PollParticipantResult[];
  isPollActive: boolean;
}

/** As pictures: not every machine has a font with these signs. */
const marks = {
  correct: { sign: '✅', of: CircleCheck },
  incorrect: { sign: '❌', of: X },
  asked: { sign: '⏰', of: AlarmClock },
  missed: { sign: '❗️', of: CircleAlert },
};

const Mark = ({ of, sign }: (typeof marks)[keyof typeof marks]) => <Icon of={of} size={16} aria-label={sign} />;

/** Who chose what, and whether it was right. */
export const ResultsGrid = ({ results, isPollActive }: ResultsGridProps) => {
  const { t } = useTranslation();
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
            <td>
              <div className={styles.marks}>
                {row.answers.length ? (
                  // oxlint-disable-next-line react/no-array-index-key -- one for each chosen option, in their order
                  row.results.map((result, index) => <Mark key={index} {...marks[result]} />)
                ) : (
                  <Mark {...marks[isPollActive ? 'asked' : 'missed']} />
                )}
              </div>
            </td>
          </tr>
        ))}
      </tbody>
    </table>
  );
};

/** An answer that nobody judges counts as a good one. */
function getResultRowVariant({ answers, results, correct }: PollParticipantResult) {
  if (!answers.length) return 'notAnswered';
  return results.length && !correct ? 'incorrect' : 'correct';
}
