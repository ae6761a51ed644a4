/*
 * Draws the debug panel of one tile: a row of tab buttons, the track category, and the chosen tab.
 * The context tells whether the peer is local, and from that come the snapshot and then the
 * actions. Both are handed to whichever tab is open, so the tabs share one snapshot. The only
 * state kept here is the name of the open tab.
 */
import { observer } from 'mobx-react-lite';
import { type CSSProperties, useState } from 'react';
import { gestureIgnoreProps } from '#modules/Grid/DemoSlotZoomSession.ts';
import { ZIndex } from '#ui-kit/constants.ts';
import debug from '../Debug.module.css';
import { LayersTab } from './LayersTab.tsx';
import styles from './PeerDebugOverlay.module.css';
import { AudioTab, OverviewTab, UserTab, VideoTab } from './tabs.tsx';
import { usePeerDebugActions } from './usePeerDebugActions.ts';
import { usePeerDebugOverlayContext, usePeerDebugSnapshot } from './usePeerDebugSnapshot.ts';

/**
 * The keys are the button texts, in this order, and also the values of TabName. A new tab needs
 * only an entry here, with a component that takes TabProps.
 */
const tabs = { Overview: OverviewTab, Video: VideoTab, Audio: AudioTab, Layers: LayersTab, User: UserTab };
type TabName = keyof typeof tabs;

/** For developers, in every tile of a participant: how the tracks of the tile travel. */
export default observer(function PeerDebugOverlay() {
  const context = usePeerDebugOverlayContext();
  const isRemote = !context.isLocalPeer;
  const snapshot = usePeerDebugSnapshot(context, isRemote);
  const actions = usePeerDebugActions(context, isRemote, snapshot?.label);
  const [tab, setTab] = useState<TabName>('Overview');
  // Must stay below the hooks: React needs the same hooks in the same order in every render,
  // whether there is a snapshot or not.
  if (!snapshot) return null;

  // The capital letter matters, as JSX takes a lower-case name for an HTML element.
  const Tab = tabs[tab];
  return (
    <div
      {...gestureIgnoreProps}
      data-testid="peer-debug-overlay"
      className={`${debug.panel} ${styles.overlay}`}
      style={{ '--raised': ZIndex.OVERLAY } as CSSProperties}
    >
      <div className={styles.tabs}>
        {(Object.keys(tabs) as TabName[]).map((name) => (
          <button key={name} type="button" aria-pressed={name === tab} onClick={() => setTab(name)}>
            {name}
          </button>
        ))}
      </div>
      <b>Track debug: {snapshot.category}</b>
      <Tab snapshot={snapshot} actions={actions} />
    </div>
  );
});
