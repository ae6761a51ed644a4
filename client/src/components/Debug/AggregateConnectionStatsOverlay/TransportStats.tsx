/*
 * Turns the statistics of one direction into lines of name and value. It keeps no state and draws
 * what its parent passes.
 */
import type { TransportDirection, TransportStats as Stats } from '#media-client/types.ts';
import styles from './AggregateConnectionStatsOverlay.module.css';

interface TransportStatsProps {
  direction: TransportDirection;
  stats: Stats;
}

/** How everything travels one way. */
export const TransportStats = ({ direction, stats }: TransportStatsProps) => {
  const { local, remote, state, currentRoundTripTime, bitrate, Qa, Qv, Qav } = stats;
  // A missing value shows as a dash, but 0 stays 0. A round trip of 0.045 becomes 45; the check
  // for undefined keeps NaN off the screen. A bitrate is cut to a whole number, so 0.6 becomes 0
  // and then a dash.
  const lines = {
    'local ip': local?.ip,
    'remote ip': remote?.ip,
    'local candidate type': local?.candidateType,
    iceState: state,
    currentRoundTripTime: currentRoundTripTime === undefined ? undefined : currentRoundTripTime * 1000,
    bitrate: Math.trunc(bitrate) || undefined,
    Qa,
    Qv,
    Qav,
  };
  return (
    <div className={styles.transport}>
      <b>{direction}</b>
      {Object.entries(lines).map(([name, value]) => (
        <div key={name}>
          {name}: {value ?? '-'}
        </div>
      ))}
    </div>
  );
};
