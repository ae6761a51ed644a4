import { type CSSProperties, type PointerEvent, type ReactNode, useLayoutEffect, useRef, useState } from 'react';
import { getLocalStorageItem, setLocalStorageItem } from '#shared/storage.ts';
import { ZIndex } from '#ui-kit/constants.ts';
import styles from './DraggableCard.module.css';

interface Point {
  x: number;
  y: number;
}

interface DraggableCardProps {
  /** Local storage: where the person has left the card. */
  storageKey: string;
  /** Where it stands at first. In the middle of the window when absent. */
  start?: Point;
  className?: string;
  style?: CSSProperties;
  children: ReactNode;
}

/** A card over the page that can be moved by its ground. It comes back where it was left. */
export const DraggableCard = ({ storageKey, start, className = '', style, children }: DraggableCardProps) => {
  const card = useRef<HTMLDivElement>(null);
  const [place, setPlace] = useState<Point | null>(null);
  /** Where in the card the pointer holds it. */
  const grip = useRef<Point | null>(null);

  useLayoutEffect(() => {
    const { offsetWidth, offsetHeight } = card.current!;
    const middle = { x: (innerWidth - offsetWidth) / 2, y: (innerHeight - offsetHeight) / 2 };
    // oxlint-disable-next-line react/set-state-in-effect -- only the drawn card knows its size
    setPlace(keepInWindow(getLocalStorageItem<Point>(storageKey) ?? start ?? middle, card.current!));

    const returnToWindow = () => setPlace((left) => left && keepInWindow(left, card.current!));
    window.addEventListener('resize', returnToWindow);
    return () => window.removeEventListener('resize', returnToWindow);
  }, [storageKey, start]);

  const take = (event: PointerEvent) => {
    if (event.button !== 0 || !place || (event.target as Element).closest('button, label, input, a')) return;
    grip.current = { x: event.clientX - place.x, y: event.clientY - place.y };
    card.current!.setPointerCapture(event.pointerId);
  };
  const move = ({ clientX, clientY }: PointerEvent) => {
    if (!grip.current) return;
    setPlace(keepInWindow({ x: clientX - grip.current.x, y: clientY - grip.current.y }, card.current!));
  };
  const letGo = () => {
    if (grip.current) setLocalStorageItem(storageKey, place);
    grip.current = null;
  };
  return (
    <div
      ref={card}
      className={`${styles.card} ${className}`}
      style={{ ...style, zIndex: ZIndex.POPUP, left: place?.x, top: place?.y }}
      onPointerDown={take}
      onPointerMove={move}
      onPointerUp={letGo}
      onPointerCancel={letGo}
    >
      {children}
    </div>
  );
};

/** A card that is larger than the window shows its beginning. */
function keepInWindow({ x, y }: Point, { offsetWidth, offsetHeight }: HTMLElement): Point {
  return { x: keep(x, innerWidth - offsetWidth), y: keep(y, innerHeight - offsetHeight) };
}

const keep = (value: number, room: number) => Math.max(0, Math.min(Number(value) || 0, room));
