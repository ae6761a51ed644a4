import { type ReactNode, useLayoutEffect, useState } from 'react';
import { createPortal } from 'react-dom';

/** Draws its children into another element of the page, which is looked up once; without it they are not drawn. */
export const Portal = ({ children, hostElementId = 'root' }: { children: ReactNode; hostElementId?: string }) => {
  const [host, setHost] = useState<HTMLElement | null>(null);

  // Before anything else happens: the window might change its size for a menu that nobody can see yet.
  // oxlint-disable-next-line react/set-state-in-effect -- the host may come onto the page together with the portal
  useLayoutEffect(() => setHost(document.getElementById(hostElementId)), [hostElementId]);

  return host && createPortal(children, host);
};
