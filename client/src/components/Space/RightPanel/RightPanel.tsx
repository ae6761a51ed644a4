/*
 * Chooses what fills the right side: rooms for OnlineMeetings, recorded events for the other
 * value. Switching unmounts the panel shown before, which runs its cleanup.
 */
import type { RoomsModule } from '#modules/Space/RoomsModule.ts';
import styles from '../Space.module.css';
import { SpacePanel } from '../SpacePanel.ts';
import { AutoWebinars } from './AutoWebinars.tsx';
import { OnlineMeetings } from './OnlineMeetings.tsx';

export const RightPanel = ({ selected, rooms }: { selected: SpacePanel; rooms: RoomsModule }) => (
  <section className={styles.right}>
    {selected === SpacePanel.OnlineMeetings ? <OnlineMeetings rooms={rooms} /> : <AutoWebinars rooms={rooms} />}
  </section>
);
