import { reaction } from 'mobx';
import { useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import { useChatRoot } from '../../models/Root.ts';
import { clamp, getMaxRowsDelta } from './composerRules.ts';

const lineHeight = 20;

/** A text area as high as its text, up to as many lines as leave the list above it some room. */
export function useGrowingText(hasFile: boolean) {
  const { ui } = useChatRoot();
  const area = useRef<HTMLTextAreaElement>(null);
  const [maxRows, setMaxRows] = useState(12);

  const fitToList = useEffectEvent((list: DOMRectReadOnly | null) => {
    if (!list) return;
    const cap = hasFile ? 9 : 12;
    setMaxRows((rows) => clamp(rows + getMaxRowsDelta(list.height, cap), 1, cap));
  });
  useEffect(
    () =>
      reaction(
        () => ui.messageListDimensions,
        (list) => fitToList(list),
      ),
    [ui],
  );

  // With every drawing: what is typed is drawn.
  useLayoutEffect(() => {
    const { style } = area.current!;
    style.height = 'auto';
    const height = Math.min(area.current!.scrollHeight, maxRows * lineHeight);
    style.height = `${Math.max(height, lineHeight)}px`;
  });

  return area;
}
