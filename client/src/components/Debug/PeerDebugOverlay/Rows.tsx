/*
 * Lays out the named values and the small buttons that the tabs are built from; an empty value
 * becomes a dash. That test is for falsiness, so a bare number 0 would also turn into a dash,
 * while the string '0' stays.
 */
import type { ReactNode } from 'react';
import styles from './PeerDebugOverlay.module.css';

/** Names on the left, values on the right. */
export const Rows = ({ rows }: { rows: Record<string, ReactNode> }) => (
  <dl className={styles.rows}>
    {Object.entries(rows).map(([name, value]) => (
      <div key={name}>
        <dt>{name}:</dt>
        <dd>{value || '-'}</dd>
      </div>
    ))}
  </dl>
);

interface ActionButtonProps {
  text: string;
  title: string;
  tone: 'accent' | 'success' | 'error';
  /** Without it the button is off. */
  onClick: (() => unknown) | undefined;
}

export const ActionButton = ({ text, title, tone, onClick }: ActionButtonProps) => (
  <button type="button" title={title} data-tone={tone} disabled={!onClick} onClick={onClick}>
    {text}
  </button>
);
