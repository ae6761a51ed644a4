/*
 * Lays a panel over the page with the room's data always in view and the transports' data on
 * demand. The outer component keeps what must outlive a collapse, namely the ICE controls, and
 * hands them down. The inner one reads the statistics from the call, copies them into its state at
 * each poll and draws a block for each direction that has any.
 */
import { observer } from 'mobx-react-lite';
import { type CSSProperties, useState } from 'react';
import { useStores } from '#modules/Root/StoresContext.ts';
import { LayoutSize, ZIndex } from '#ui-kit/constants.ts';
import debug from '../Debug.module.css';
import { useStatsPolling } from '../useStatsPolling.ts';
import styles from './AggregateConnectionStatsOverlay.module.css';
import { RoomStats } from './RoomStats.tsx';
import { TransportStats } from './TransportStats.tsx';
import { useIcePolicyControls } from './useIcePolicyControls.ts';

/** For developers, over the tiles: where the call is served and how its connections are. */
export default observer(function AggregateConnectionStatsOverlay() {
  // Kept here and not in `Transports`, which is unmounted on collapse: after a choice of `relay`
  // and a collapse, the select would otherwise come back showing `all`.
  const ice = useIcePolicyControls(useStores().participantStore);
  const [isExpanded, setExpanded] = useState(false);
  const title = isExpanded ? 'Collapse transport stats' : 'Expand transport stats';
  // React takes a numeric `bottom` as pixels, so the panel ends 60 pixels above the height of the
  // control panel.
  const place = { bottom: LayoutSize.CONTROLPANEL_HEIGHT + 60, zIndex: ZIndex.SLOT_BUTTON } as CSSProperties;
  return (
    <div data-testid="connection-stats-overlay" className={`${debug.panel} ${styles.overlay}`} style={place}>
      <RoomStats />
      <div className={styles.header}>
        Transports stats:
        <button
          type="button"
          title={title}
          aria-label={title}
          aria-expanded={isExpanded}
          onClick={() => setExpanded(!isExpanded)}
        >
          {isExpanded ? 'collapse ▲' : 'expand ▼'}
        </button>
      </div>
      {isExpanded && <Transports ice={ice} />}
    </div>
  );
});

/**
 * Mounted only while the panel is expanded, and so is its use of the polling hook.
 */
const Transports = ({ ice }: { ice: ReturnType<typeof useIcePolicyControls> }) => {
  const { roomStore } = useStores();
  // Without a call this gives an empty object, so neither direction is drawn and the controls
  // stay.
  const readStats = () => roomStore.roomCall?.qos.transportsStats ?? {};
  // Passed as a function, so the first reading is made at mount and the form needn't wait for a
  // poll.
  const [stats, setStats] = useState(readStats);
  // This component is no observer: new figures reach the screen through this state.
  useStatsPolling(() => setStats(readStats()));
  return (
    <>
      <div className={styles.header}>
        ICE policy:
        <select
          aria-label="ICE policy"
          value={ice.iceTransportPolicy}
          onChange={({ target }) => void ice.handleChangeIceTransportPolicy(target.value as RTCIceTransportPolicy)}
        >
          <option value="all">all</option>
          <option value="relay">relay</option>
        </select>
        <button type="button" disabled={ice.isRestartIceInProgress} onClick={() => void ice.handleRestartIce()}>
          restart ice
        </button>
      </div>
      {stats.inbound && <TransportStats direction="inbound" stats={stats.inbound} />}
      {stats.outbound && <TransportStats direction="outbound" stats={stats.outbound} />}
    </>
  );
};
