import styles from './OnAir.module.css';

/** A microphone on air. */
export const OnAirPicture = () => (
  <svg viewBox="0 0 180 180" width="180" height="180" fill="none" aria-hidden className={styles.picture}>
    <circle cx="90" cy="90" r="80" fill="var(--zk-accent01)" />
    <g stroke="var(--zk-accent03)" strokeWidth="6" strokeLinecap="round">
      <path d="M50 54a44 44 0 0 0 0 56M130 54a44 44 0 0 1 0 56" />
      <path d="M34 42a64 64 0 0 0 0 80M146 42a64 64 0 0 1 0 80" opacity=".5" />
    </g>
    <rect x="72" y="40" width="36" height="62" rx="18" fill="var(--zk-accentBase)" />
    <path
      d="M62 84a28 28 0 0 0 56 0M90 112v22M74 136h32"
      stroke="var(--zk-accentBase)"
      strokeWidth="6"
      strokeLinecap="round"
    />
    <path d="M82 58h16M82 70h16" stroke="var(--zk-accent01)" strokeWidth="4" strokeLinecap="round" />
  </svg>
);
