import { type RefObject, useEffect, useEffectEvent, useState } from 'react';
import { flushSync } from 'react-dom';

/** All rows of a long chat at once would stop the page for seconds. */
const newRowsInFrame = 20;

/**
 * The rows of a list from one end of the browser's selection to the other. They have to stay drawn: what leaves the page
 * leaves the selection, too.
 */
export function useSelectedRows(frame: RefObject<HTMLElement | null>, keys: readonly string[]): number[] {
  const [selected, setSelected] = useState<ReadonlySet<string>>(new Set());

  /** Answers whether all of them are drawn. */
  const look = useEffectEvent((newRows: number) => {
    const rows = [...frame.current!.querySelectorAll<HTMLElement>('[data-row]')];
    const between = findSelected(frame.current!, rows, keys);
    const drawn = new Set(rows.map(({ dataset }) => dataset.row));
    const waiting = new Set(between.filter((key) => !drawn.has(key)).slice(newRows));
    const next = between.filter((key) => !waiting.has(key));
    if (next.length !== selected.size || next.some((key) => !selected.has(key))) setSelected(new Set(next));
    return waiting.size === 0;
  });

  useEffect(() => {
    const element = frame.current!;
    let nextLook = 0;
    const follow = () => {
      cancelAnimationFrame(nextLook);
      if (!look(newRowsInFrame)) nextLook = requestAnimationFrame(follow);
    };
    const drawAll = () => flushSync(() => void look(Infinity));
    document.addEventListener('selectionchange', follow);
    document.addEventListener('copy', drawAll, true);
    element.addEventListener('scroll', follow);
    element.addEventListener('click', keepPlaceOfPress);
    return () => {
      cancelAnimationFrame(nextLook);
      document.removeEventListener('selectionchange', follow);
      document.removeEventListener('copy', drawAll, true);
      element.removeEventListener('scroll', follow);
      element.removeEventListener('click', keepPlaceOfPress);
    };
  }, [frame]);

  return keys.flatMap((key, index) => (selected.has(key) ? index : []));
}

function findSelected(frame: HTMLElement, rows: HTMLElement[], keys: readonly string[]) {
  const selection = getSelection()!;
  if (selection.containsNode(frame)) return keys;
  // An end may lie between two rows, or outside of the list.
  const isTouched = (row: HTMLElement) => selection.containsNode(row, true);
  const [first, last] = [rows.find(isTouched), rows.findLast(isTouched)];
  return first && last ? keys.slice(keys.indexOf(first.dataset.row!), keys.indexOf(last.dataset.row!) + 1) : [];
}

/** Chromium forgets where a press lay that was on something selected: the next one, with Shift, would select nothing. */
function keepPlaceOfPress({ clientX, clientY }: MouseEvent) {
  const selection = getSelection()!;
  if (selection.isCollapsed) return;
  // The selection goes after this event.
  setTimeout(() => {
    const place = selection.rangeCount ? null : document.caretPositionFromPoint?.(clientX, clientY);
    if (place) selection.collapse(place.offsetNode, place.offset);
  });
}
