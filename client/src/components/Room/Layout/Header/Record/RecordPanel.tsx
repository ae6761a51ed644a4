/*
 * Chooses between the moderator's toolbar and a mere indicator. The toolbar fills two slots, one
 * for the recording and one for the broadcast, and RecordToolbarLayout only arranges them.
 */
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { useStores } from '#modules/Root/StoresContext.ts';
import { BroadcastIndicator } from './BroadcastIndicator.tsx';
import { RecordBroadcastButton } from './RecordBroadcastButton.tsx';
import { RecordIndicator } from './RecordIndicator.tsx';
import { RecordingPanel } from './RecordingPanel.tsx';
import styles from './RecordPanel.module.css';
import { RecordStartButton } from './RecordStartButton.tsx';

/** Moderators steer the recording here, everybody sees it, and a broadcast of the call. A breakout room has none. */
export const RecordPanel = observer(() => {
  const { recordStore, roomStore } = useStores();
  const { isBreakoutRoom, isRecordAllowed, myPeer } = roomStore;
  if (isBreakoutRoom) return null;
  // A moderator in a room without permission to record falls through to what the other
  // participants see.
  if (myPeer?.isModerator && isRecordAllowed) return <RecordToolbar />;
  // BroadcastIndicator renders nothing unless a broadcast runs, so a call with neither shows an
  // empty place.
  return recordStore.isRecording ? <RecordIndicator /> : <BroadcastIndicator />;
});

export const RecordToolbar = observer(() => {
  const { participantStore, recordStore } = useStores();
  // A paused recording keeps its panel. With isRecording alone, the start button could come back
  // in the middle of a recording.
  return (
    <RecordToolbarLayout
      control={recordStore.isRecording || recordStore.isPaused ? <RecordingPanel /> : <RecordStartButton />}
      broadcast={participantStore.canUseRecordBroadcasting ? <RecordBroadcastButton /> : <BroadcastIndicator />}
    />
  );
});

export const RecordToolbarLayout = ({ control, broadcast }: { control: ReactNode; broadcast: ReactNode }) => (
  <div className={styles.toolbar}>
    {control}
    {broadcast}
  </div>
);
