import styles from './Grid.module.css';
import { GridView } from './GridView/GridView.tsx';

/** The place of the video on the page of an event, with the ground that it stands on. */
export const Grid = () => (
  <div className={styles.holder}>
    <GridView id="grid" />
  </div>
);
