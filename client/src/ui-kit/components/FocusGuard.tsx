import type { RefObject } from 'react';

/** Stands on either side of a dialog that covers the page: Tab goes back into it, and not to buttons that nobody sees. */
export const FocusGuard = ({ dialog }: { dialog: RefObject<HTMLElement | null> }) => (
  <span
    // oxlint-disable-next-line jsx-a11y/no-noninteractive-tabindex -- it only passes the focus on
    tabIndex={0}
    style={{ position: 'fixed' }}
    onFocus={() => dialog.current?.focus({ preventScroll: true })}
  />
);
