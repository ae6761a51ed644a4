import { type ReactNode, useEffect, useRef, useState } from 'react';
import type { AccessLink } from '#modules/Api/families/AccessLinkApi.ts';
import { ParticipantRoleLinkCard } from './ParticipantRoleLinkCard/ParticipantRoleLinkCard.tsx';
import styles from './ParticipantRoleLinks.module.css';

export const ParticipantRoleLinksList = ({ links }: { links: readonly AccessLink[] }) => (
  <ul className={styles.list}>
    {links.map((link) => (
      <RowInView key={link.id}>
        <ParticipantRoleLinkCard linkData={link} />
      </RowInView>
    ))}
  </ul>
);

/** A row whose content is there only near the visible part of the list. Long names make rows of different heights. */
const RowInView = ({ children }: { children: ReactNode }) => {
  const row = useRef<HTMLLIElement>(null);
  const [view, setView] = useState<{ isNear: boolean; height?: number }>({ isNear: false });

  useEffect(() => {
    const element = row.current!;
    const observer = new IntersectionObserver(
      (entries) => {
        const { isIntersecting: isNear, boundingClientRect } = entries.at(-1)!;
        // While the list is hidden its rows have no height, and keep what they had.
        if (boundingClientRect.height) setView({ isNear, height: isNear ? undefined : boundingClientRect.height });
      },
      { root: element.parentElement, rootMargin: '200px 0px' },
    );
    observer.observe(element);
    return () => observer.disconnect();
  }, []);

  return (
    <li ref={row} className={styles.row} style={{ height: view.height }}>
      {view.isNear && children}
    </li>
  );
};
