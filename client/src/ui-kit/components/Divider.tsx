import styles from './Divider.module.css';

/** A line across. A number is the room above and below it. */
export const Divider = ({ margin }: { margin?: number | string }) => (
  <div className={styles.horizontal} style={{ margin: typeof margin === 'number' ? `${margin}px 0` : margin }} />
);

/** A line between the pieces of a row, with so much room on both sides. */
export const VerticalDivider = ({ margin = 0 }: { margin?: number }) => (
  <div className={styles.vertical} style={{ margin: `0 ${margin}px` }} />
);
