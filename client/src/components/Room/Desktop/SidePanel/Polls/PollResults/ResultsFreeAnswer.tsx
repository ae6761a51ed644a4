import type { PollParticipantResult } from '#modules/Polls/polls.ts';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import styles from './PollResults.module.css';

/** What people wrote. */
export const ResultsFreeAnswer = ({ results }: { results: readonly PollParticipantResult[] }) => (
  <ul className={styles.answers}>
    {results.map(({ id, name, answers }) => (
      <li key={id}>
        {name && <FigmaTypography size="label-text-bold">{name}</FigmaTypography>}
        <FigmaTypography>{answers[0] ?? '–'}</FigmaTypography>
      </li>
    ))}
  </ul>
);
