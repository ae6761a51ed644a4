/*
 * Provides the list items that are not clickable in the demonstration menu: a heading with a
 * status badge, and a note. The heading passes its flags on to StatusLabel.
 */
import type { ReactNode } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { Badge } from '#ui-kit/components/Badge.tsx';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import styles from './DemoButton.module.css';

interface StatusLabelProps {
  isUsedByMe: boolean;
  isAvailable: boolean;
  /**
   * Counts as false when left out; the file and screen sections set it while remote control is on.
   */
  isNotAvailable?: boolean;
}

/** Heads the rows of one kind of demonstration. */
export const DemoSectionTitle = ({ children, ...status }: StatusLabelProps & { children: ReactNode }) => (
  <li className={styles.title}>
    <FigmaTypography size="main-text-bold">{children}</FigmaTypography>
    <StatusLabel {...status} />
  </li>
);

/** A text among the rows. */
export const DemoNote = ({ children }: { children: ReactNode }) => (
  <li className={styles.note}>
    <FigmaTypography size="label-text-medium">{children}</FigmaTypography>
  </li>
);

/**
 * The first match wins, so the order matters: someone sharing a file below the limit has both
 * isUsedByMe and isAvailable set and sees the yellow badge.
 */
export const StatusLabel = ({ isUsedByMe, isAvailable, isNotAvailable = false }: StatusLabelProps) => {
  const { t } = useTranslation();
  if (isNotAvailable) return <Badge variant="red">{t('room.demo.notAvailable')}</Badge>;
  if (isUsedByMe) return <Badge variant="yellow">{t('room.demo.usedByMe')}</Badge>;
  if (isAvailable) return <Badge variant="green">{t('room.demo.available')}</Badge>;
  return <Badge variant="red">{t('room.demo.taken')}</Badge>;
};
