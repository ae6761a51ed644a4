import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { fitFontSize } from './fitFontSize.ts';
import styles from './draft.module.css';
import type { DraftPreview } from './DraftWidget.tsx';
import { getVisualLines } from './getVisualLines.ts';

const TEXT_BOX_COLOR = '#1F1F1F';
const TEXT_BOX_BACKGROUND = '#FFF3A3';
const TEXT_BOX_LINE_HEIGHT_RATIO = 1.2;
const FONT_SIZES = { min: 4, max: 96 };

/** A note that is being written. Its text always fills the box as well as it can. */
export const TextBoxDraftPreview: DraftPreview = ({ geometry, onStateUpdate }) => {
  const [text, setText] = useState('');
  const editor = useRef<HTMLTextAreaElement>(null);
  const measured = useRef<HTMLDivElement>(null);
  useEffect(() => editor.current?.focus(), []);

  useLayoutEffect(() => {
    const [field, copy] = [editor.current, measured.current];
    if (!field || !copy || !text.trim()) {
      onStateUpdate(null);
      return;
    }
    const fontSize = fitFontSize(field, FONT_SIZES);
    copy.style.fontSize = `${fontSize}px`;
    const lines = getVisualLines(text, copy);
    const lineHeight = Math.round(fontSize * TEXT_BOX_LINE_HEIGHT_RATIO * 100) / 100;
    const look = { color: TEXT_BOX_COLOR, bgColor: TEXT_BOX_BACKGROUND };
    onStateUpdate(lines && { type: 'textBox', geometry, fontSize, lineHeight, lines, ...look });

    // The browser scrolls to the caret as if the text still had its old size, now and once more with the next frame.
    const showStart = () => void (field.scrollTop = 0);
    showStart();
    const frame = requestAnimationFrame(showStart);
    return () => cancelAnimationFrame(frame);
  }, [text, geometry, onStateUpdate]);

  return (
    <div className={styles.sticker} style={{ color: TEXT_BOX_COLOR, background: TEXT_BOX_BACKGROUND }}>
      <textarea
        ref={editor}
        className={styles.editor}
        style={{ fontSize: FONT_SIZES.max }}
        spellCheck={false}
        value={text}
        onChange={({ target }) => setText(target.value)}
      />
      <div className={styles.measurement} aria-hidden>
        <div ref={measured} className={styles.measured}>
          {text}
        </div>
      </div>
    </div>
  );
};
