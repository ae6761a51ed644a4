/*
 * Shows a text and the invite button in a box and fits both to the size that a ResizeObserver
 * reports. The size starts at 0 by 0, so neither is rendered before the first report. After that
 * the height decides whether there is a text, and the width is handed to the button.
 */
import { useEffect, useRef, useState } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { InviteButton } from './InviteButton.tsx';
import styles from './InviteSlot.module.css';

/** Where the others will be: a way to invite them. */
export const InviteSlot = () => {
  const { t } = useTranslation();
  const box = useRef<HTMLDivElement>(null);
  const [{ width, height }, setSize] = useState({ width: 0, height: 0 });
  useEffect(() => {
    const observer = new ResizeObserver(([entry]) => {
      if (entry) setSize({ width: entry.contentRect.width, height: entry.contentRect.height });
    });
    observer.observe(box.current!);
    return () => observer.disconnect();
  }, []);

  // At a height of 60 only the button is left, at 80 the text has one line, and from 88 it has
  // two.
  return (
    <div ref={box} className={styles.box}>
      {height >= 68 && (
        <FigmaTypography
          as="p"
          center
          size={width < 440 ? 'main-text-medium' : 'h3'}
          multilineWithEllipsis={height < 88 ? 1 : 2}
          className={styles.text}
          style={{ wordBreak: 'normal' }}
        >
          {t('room.inviteSlot.desktopText')}
        </FigmaTypography>
      )}
      {width > 0 && <InviteButton containerWidth={width} />}
    </div>
  );
};
