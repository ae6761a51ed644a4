/** Time that runs out. Its colours are the theme's. */
export const SandglassPicture = () => (
  <svg width="40" height="40" viewBox="0 0 40 40" fill="none" aria-hidden style={{ flexShrink: 0 }}>
    <circle cx="20" cy="20" r="20" fill="var(--zk-warningBase)" />
    <path
      d="M14 11h12v3.5c0 2.4-1.6 3.7-3.6 5.5 2 1.8 3.6 3.1 3.6 5.5V29H14v-3.5c0-2.4 1.6-3.7 3.6-5.5-2-1.8-3.6-3.1-3.6-5.5z"
      fill="var(--zk-contrast)"
    />
    <path
      d="M16.5 14.5h7c-.3 1.6-1.7 2.7-3.5 4.2-1.8-1.5-3.2-2.6-3.5-4.2zM16 28c.3-2 2-3 4-3s3.7 1 4 3z"
      fill="var(--zk-warningBase)"
    />
    <path d="M12.5 11h15M12.5 29h15" stroke="var(--zk-contrast)" strokeWidth="2" strokeLinecap="round" />
  </svg>
);
