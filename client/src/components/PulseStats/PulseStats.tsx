/*
 * Shows the chart in a card that floats above the page and can be dragged. The card measures
 * itself once drawn, takes its stored place or the middle of the window, and from then on each new
 * place goes through keepInWindow. Pressing, moving and letting go share the grip, which is set
 * just while the card is held. The place is written to local storage when the card is let go.
 */
import { observer } from 'mobx-react-lite';
import { type CSSProperties, type PointerEvent, type ReactNode, useLayoutEffect, useRef, useState } from 'react';
import { useStores } from '../../modules/Root/StoresContext.ts';
import { getLocalStorageItem, setLocalStorageItem } from '../../modules/Shared/storage.ts';
import { ZIndex } from '../../ui-kit/constants.ts';
import { Portal } from '../../ui-kit/components/Portal.tsx';
import { PulseChart } from '../PulseChart/PulseChart.tsx';
import type { PulseChartData } from '../PulseChart/pulseRecords.ts';
import styles from './PulseStats.module.css';

/** How lively the call is, in a window that can be moved. It comes back where it was left. */
export const PulseStats = observer(({ data }: { data: PulseChartData }) => {
  // The setting is in percent, while CSS wants a share: 80 becomes 0.8.
  const { pulseChartOpacityPercents } = useStores().uiStore;
  return (
    <Portal>
      <DraggableCard storageKey="pulse-dialog-coordinates" style={{ opacity: pulseChartOpacityPercents / 100 }}>
        <PulseChart data={data} />
      </DraggableCard>
    </Portal>
  );
});

interface Point {
  x: number;
  y: number;
}

interface DraggableCardProps {
  storageKey: string;
  style: CSSProperties;
  children: ReactNode;
}

const DraggableCard = ({ storageKey, style, children }: DraggableCardProps) => {
  const card = useRef<HTMLDivElement>(null);
  // Null until the card has been measured; it cannot be taken before that.
  const [place, setPlace] = useState<Point | null>(null);
  /** Where in the card the pointer holds it. */
  const grip = useRef<Point | null>(null);

  // A layout effect runs before the browser paints, so the card is not seen at a wrong place
  // first.
  useLayoutEffect(() => {
    const { offsetWidth, offsetHeight } = card.current!;
    // In a window 1000 wide, a card of 400 starts at 300.
    const middle = { x: (innerWidth - offsetWidth) / 2, y: (innerHeight - offsetHeight) / 2 };
    // oxlint-disable-next-line react/set-state-in-effect -- only the drawn card knows its size
    setPlace(keepInWindow(getLocalStorageItem<Point>(storageKey) ?? middle, card.current!));

    // Works from the current state, as this listener outlives the render that made it. The moved
    // place is not stored, so a smaller window does not by itself overwrite the saved one.
    const returnToWindow = () => setPlace((left) => left && keepInWindow(left, card.current!));
    window.addEventListener('resize', returnToWindow);
    return () => window.removeEventListener('resize', returnToWindow);
  }, [storageKey]);

  const take = (event: PointerEvent) => {
    // Another mouse button does not drag, and a press on a button inside stays a click for that
    // button.
    if (event.button !== 0 || !place || (event.target as Element).closest('button')) return;
    // With the pointer at 350 and the card at 300 the grip is 50; a move to 420 then puts the card
    // at 370.
    grip.current = { x: event.clientX - place.x, y: event.clientY - place.y };
    // Captured, the pointer keeps sending its events to the card even when it runs ahead of it or
    // leaves the window.
    card.current!.setPointerCapture(event.pointerId);
  };
  const move = ({ clientX, clientY }: PointerEvent) => {
    if (!grip.current) return;
    setPlace(keepInWindow({ x: clientX - grip.current.x, y: clientY - grip.current.y }, card.current!));
  };
  // Also runs for presses that took nothing, such as those on a button; without a grip there is
  // nothing to store.
  const letGo = () => {
    if (grip.current) setLocalStorageItem(storageKey, place);
    grip.current = null;
  };
  return (
    <div
      ref={card}
      className={styles.card}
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

/**
 * With room for 600, 700 becomes 600 and -20 becomes 0. A negative room, from a card larger than
 * the window, gives 0 because the lower limit is applied last. A stored value that is no number
 * counts as 0.
 */
const keep = (value: number, room: number) => Math.max(0, Math.min(Number(value) || 0, room));
