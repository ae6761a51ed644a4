import { type KeyboardEvent, type ReactNode, useLayoutEffect, useRef, useState } from 'react';
import styles from './Tabs.module.css';
import type { TabProps, TabsHeaderProps } from './Tabs.tsx';

/** Titles with a line under the current one, which moves to the one under the pointer. */
export const TabsHeader = ({
  tabs,
  current,
  baseId,
  onChange,
  controls,
}: TabsHeaderProps & { controls?: ReactNode }) => {
  const row = useRef<HTMLDivElement>(null);
  const underline = useRef<HTMLDivElement>(null);

  const ids = tabs.map((tab) => tab.id).join('|');
  const [hover, setHover] = useState({ index: -1, ids });
  const hovered = hover.ids === ids ? hover.index : -1;
  const marked = hovered >= 0 ? hovered : current;

  // Written straight to the element, and measured only when a title has changed its size: each time the browser lays out
  // the whole page, and titles are drawn anew with everything that changes below them.
  useLayoutEffect(() => {
    const observer = new ResizeObserver(() => placeUnderline(underline.current!, row.current!, marked));
    for (const element of [row.current!, ...row.current!.children]) observer.observe(element);
    return () => observer.disconnect();
    // oxlint-disable-next-line react/exhaustive-effect-dependencies -- again for other titles
  }, [marked, ids]);

  const pick = (index: number) => {
    if (index !== current) onChange(index, tabs[index]!['data-value']);
  };

  const moveByKey = (event: KeyboardEvent) => {
    const step = { ArrowRight: 1, ArrowLeft: -1 }[event.key];
    if (!step) return;
    event.preventDefault();
    event.stopPropagation();
    const next = (current + step + tabs.length) % tabs.length;
    (row.current!.children[next] as HTMLElement).focus();
    pick(next);
  };

  return (
    <div className={styles.header}>
      <div className={styles.line}>
        <div ref={row} role="tablist" tabIndex={-1} className={styles.titles} onKeyDown={moveByKey}>
          {tabs.map((tab, index) => (
            <button
              key={tab.id ?? index}
              {...dataAttributes(tab)}
              type="button"
              role="tab"
              id={`${baseId}-${index}`}
              aria-selected={index === current}
              tabIndex={index === current ? 0 : -1}
              data-tab-index={index}
              className={styles.title}
              onClick={() => pick(index)}
              onMouseEnter={() => setHover({ index, ids })}
              onMouseLeave={() => setHover({ index: -1, ids })}
            >
              {tab.header}
            </button>
          ))}
        </div>
        {controls}
      </div>
      <div ref={underline} className={`${styles.underline} ${marked === current ? '' : styles.preview}`} />
    </div>
  );
};

const dataAttributes = (tab: TabProps) =>
  Object.fromEntries(Object.entries(tab).filter(([name]) => name.startsWith('data-')));

const SPACE = 12;

/** Under the title's text, without the space at its sides. The first title has none on its left. */
function placeUnderline(underline: HTMLElement, row: HTMLElement, index: number) {
  const title = row.children[index] as HTMLElement | undefined;
  const isFirst = index === 0;
  underline.style.left = `${title && !isFirst ? title.offsetLeft + SPACE : 0}px`;
  underline.style.width = `${title ? title.clientWidth - (isFirst ? SPACE : 2 * SPACE) : 0}px`;
}
