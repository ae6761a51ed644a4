/*
 * Draws a small icon with a tooltip on a participant's tile while the uplink, the downlink or the
 * device reads "poor" or "bad", and nothing otherwise.
 */
import { observer } from 'mobx-react-lite';
import { useTranslation } from '../../../../locales/useTranslation.ts';
import type { Peer } from '../../../../modules/Peers/Peer.ts';
import { isNetworkQualityEnabled } from '../../../../modules/Peers/peerNetworkQuality.ts';
import { ConnectionQualityIcon } from '../../../../modules/NetworkQuality/components/ConnectionQualityIcon.tsx';
import { Tooltip } from '../../../../ui-kit/components/Tooltip.tsx';
import styles from './PeerSlotControls.module.css';

/** Tells that a participant is badly connected, or that the device can't keep up. */
export const PeerConnectionMark = observer(({ peer }: { peer: Peer }) => {
  const { t } = useTranslation();
  const { uplink, downlink, device } = peer.networkQuality;
  const isNetwork = isWeak(uplink) || isWeak(downlink);
  if (!isNetworkQualityEnabled() || !(isNetwork || isWeak(device))) return null;

  // The tone looks at all three readings, while text and glyph put the network first. A "poor"
  // uplink with a "bad" device gives the network title and glyph in the "bad" tone.
  const isBad = [uplink, downlink, device].some(({ level }) => level === 'bad');
  const scenario = isNetwork ? 'networkIssue' : 'deviceOverload';
  const title = t(`room.networkQuality.peerScenario.${scenario}.title`);
  return (
    <Tooltip title={title} placement="top">
      <span data-testid="network-quality-indicator" className={styles.connection}>
        <ConnectionQualityIcon tone={isBad ? 'bad' : 'warn'} glyph={isNetwork ? 'network' : 'device'} size={14} />
        <span className={styles.spoken}>{title}</span>
      </span>
    </Tooltip>
  );
});

/**
 * A level other than these two draws no mark. Uplink, downlink and device share the same scale.
 */
const isWeak = ({ level }: { level: string }) => level === 'poor' || level === 'bad';
