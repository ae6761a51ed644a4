/*
 * Renders the consent text of the join form with links to the brand's agreement and privacy pages,
 * and renders nothing in a white-label frame. The caller may pass closing punctuation, as the
 * mobile form does with a full stop.
 */
import type { ReactNode } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { getBrandConfig } from '#modules/Branding/getBrandConfig.ts';
import { NotWhiteLabelIFrame } from '../../Common/Visibility/Visibility.tsx';
import styles from './Agreement.module.css';
import { useIsWhiteLabelFrame } from './useJoinFormStep.ts';
import { observer } from 'mobx-react-lite';

/** What somebody agrees to who joins. */
export const Agreement = observer(({ end = '' }: { end?: string }) => {
  const { t } = useTranslation();
  const { urls } = getBrandConfig();
  if (useIsWhiteLabelFrame()) return null;
  return (
    <NotWhiteLabelIFrame>
      <p className={styles.text}>
        {t('join.agreements.step1agreements1', { continue: t('common.continue') })}
        <Document href={urls.agreement}>{t('join.agreements.agreements2')}</Document>
        {t('join.agreements.agreements3')}
        <Document href={urls.privacy}>{t('join.agreements.agreements4')}</Document>
        {end}
      </p>
    </NotWhiteLabelIFrame>
  );
});

/**
 * Opens in a new tab, so that a half-filled form is not lost. Within this module the name hides
 * the DOM's global Document.
 */
const Document = ({ href, children }: { href: string; children: ReactNode }) => (
  <a className={styles.link} href={href} target="_blank" rel="noreferrer">
    {children}
  </a>
);
