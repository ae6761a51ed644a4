/*
 * Shows a network quality indicator on a participant's tile, but only when the feature is on and
 * the current quality matches a notice scenario; otherwise it draws nothing. Clicks on it are kept
 * from the tile.
 */
import { observer } from 'mobx-react-lite';
import type { MouseEvent } from 'react';
import { NetworkQualityIndicator } from '#modules/NetworkQuality/components/NetworkQualityIndicator.tsx';
import { getNetworkNoticeScenario } from '#modules/NetworkQuality/networkNotices.ts';
import type { Peer } from '#modules/Peers/Peer.ts';
import { isNetworkQualityEnabled } from '#modules/Peers/peerNetworkQuality.ts';
import styles from './PeerSlotControls.module.css';

/** Tells that a participant is badly connected, or that the device can't keep up. */
export const PeerConnectionMark = observer(({ peer }: { peer: Peer }) => {
  const { networkQuality } = peer;
  if (!isNetworkQualityEnabled() || !getNetworkNoticeScenario(networkQuality)) return null;
  return (
    <span role="presentation" className={styles.connection} onClick={keepFromTile} onDoubleClick={keepFromTile}>
      <NetworkQualityIndicator quality={networkQuality} isSelf={false} size={14} popupAlignment="top-right" />
    </span>
  );
});

/**
 * Without this a click on the mark would bubble to the tile, which may toggle its controls, and a
 * double click would reach the layer that switches full screen.
 */
const keepFromTile = (event: MouseEvent) => event.stopPropagation();
