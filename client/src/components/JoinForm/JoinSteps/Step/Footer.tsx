/*
 * Renders the agreement text with links to the brand's documents, and a further policy link where
 * the settings hold one for the account of the space. The sentence is put together from translated
 * pieces around the links, so the order of the pieces is part of the text.
 */
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { getBrandConfig } from '#modules/Branding/getBrandConfig.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { settings } from '../../../../settings.ts';
import { NotWhiteLabelIFrame } from '../../../Common/Visibility/Visibility.tsx';
import { useJoinButtonText } from '../../useJoinClick.ts';
import styles from './Footer.module.css';

/** What a person agrees to who joins without an account. */
export const Footer = observer(({ smallFont = false }: { smallFont?: boolean }) => {
  const { t } = useTranslation();
  // Without a space the empty object leaves accountId undefined, and the client's part is left out
  // instead of the render throwing.
  const { accountId } = useStores().spaceStore.space ?? {};
  const joinButtonText = useJoinButtonText();
  const { urls } = getBrandConfig();
  const clientPolicy = accountId && settings.clientPrivacyPolicies[accountId];

  return (
    <NotWhiteLabelIFrame>
      <p className={`${styles.footer} ${smallFont ? styles.small : ''}`}>
        {t('join.agreements.step4agreements1', { continue: joinButtonText })}
        <br />
        <Document href={urls.agreement}>{t('join.agreements.agreements2')}</Document>
        {t('join.agreements.agreements3')}
        <Document href={urls.privacy}>{t('join.agreements.agreements4')}</Document>
        {clientPolicy && (
          <>
            {t('join.agreements.clientAgreement1')}
            <Document href={clientPolicy}>{t('join.agreements.agreements4')}</Document>
          </>
        )}
      </p>
    </NotWhiteLabelIFrame>
  );
});

/**
 * Opens in a new tab, so the join page and what was typed there stay as they are.
 */
const Document = ({ href, children }: { href: string; children: ReactNode }) => (
  <a className={styles.link} href={href} target="_blank" rel="noreferrer">
    {children}
  </a>
);
