/*
 * Draws a page with links to the application stores and, where the address names an acceptable
 * meeting, a link that opens it in the browser. The arrival address comes first, from the history
 * entry or the current address, and both the meeting link and the banner's argument are taken from
 * it. After the render an effect stores it in the history entry and takes the code out of the
 * visible address, so the page goes on working with the full one.
 */
import Apple from 'lucide-react/icons/apple';
import CircleQuestionMark from 'lucide-react/icons/circle-question-mark';
import Play from 'lucide-react/icons/play';
import { useEffect } from 'react';
import { MarkedText } from '#locales/MarkedText.tsx';
import { useTranslation } from '#locales/useTranslation.ts';
import { getBrandConfig } from '#modules/Branding/getBrandConfig.ts';
import { getAddressWithoutTokens } from '#shared/address.ts';
import { isIOS } from '#shared/clientInfo.ts';
import { isMobileDevice } from '#shared/deviceDetector.ts';
import { getQueryParam, parseUrl, urlQueryService } from '#shared/urlQueryService.ts';
import { settings } from '../../settings.ts';
import { useTheme } from '#ui-kit/AppliedTheme.tsx';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { MediaQuery } from '#ui-kit/constants.ts';
import { getBaseDomain, getMeetingLink } from './meetingLink.ts';
import styles from './MobileAppPage.module.css';
import { StoreButton } from './StoreButton.tsx';

/** Offers the mobile application, and the meeting that the person was on the way to. */
export default function MobileAppPage() {
  const { t } = useTranslation();
  const { LogoMax } = useTheme();
  // A host of more than two labels loses its first: `app.vortaxel.example` gives
  // `vortaxel.example`, from which the addresses of the logo and the help button are built.
  const baseDomain = getBaseDomain(location.hostname);
  const arrival = useArrivalAddress();
  // Read from the arrival address, since the visible one loses its code in the effect and a link
  // built from that would lack it. The result is null for anything but https on the base domain,
  // and then the button is left out.
  const meetingLink = getMeetingLink(new URL(arrival).searchParams.get('to'), baseDomain);
  const drawLogo = () => (
    <span id="app-image" className={styles.inlineLogo}>
      <LogoMax alt={t(getBrandConfig().name)} />
    </span>
  );
  return (
    <div className={styles.page}>
      <meta name="apple-itunes-app" content={`app-id=${settings.appStoreId}, app-argument=${arrival}`} />
      <header className={styles.header}>
        <div className={styles.headerRow}>
          <a
            id="logo"
            href={`//${baseDomain}`}
            title={t('common.openHomePage')}
            aria-label={t(getBrandConfig().name)}
            className={styles.logo}
          >
            <LogoMax alt="" />
          </a>
          <IconButton
            as="a"
            id="help-button"
            subVariant="clear"
            icon={<Icon of={CircleQuestionMark} />}
            text={t('appPage.help')}
            hideTextBreakPoint={MediaQuery.WIDTH_375}
            href={`//help.${baseDomain}`}
            target="_blank"
            rel="noreferrer"
          />
        </div>
      </header>
      <main className={styles.card}>
        <FigmaTypography size="h1" center className={styles.title}>
          <MarkedText text="appPage.title" values={{ Logo: '' }} slot={drawLogo} />
        </FigmaTypography>
        <FigmaTypography as="p" center className={styles.subtitle}>
          {t('appPage.subtitle')}
        </FigmaTypography>
        <div className={styles.stores}>
          {(isIOS || !isMobileDevice) && (
            <StoreButton href={settings.appStoreLink} storeName="App Store" icon={<Icon of={Apple} size={36} />} />
          )}
          {/* Some Android tablets call themselves computers. */}
          {!isIOS && (
            <StoreButton href={settings.googlePlayLink} storeName="Google Play" icon={<Icon of={Play} size={36} />} />
          )}
        </div>
        {meetingLink && (
          <IconButton as="a" id="browser-link-button" size="large" href={meetingLink} text={t('appPage.browserLink')} />
        )}
      </main>
    </div>
  );
}

/**
 * The address with which the person came. The way back to the meeting may hold a code that signs them in: it stays in the
 * history's entry, which outlives a reload, and goes out of the address, which people send on as an invitation.
 */
function useArrivalAddress(): string {
  // The stored address wins over the current one: after a reload the visible address has no code
  // any more, but the entry still holds it. On a first visit nothing is stored and the default
  // applies.
  const { arrival = getAddressWithoutTokens().href } = (history.state ?? {}) as { arrival?: string };
  useEffect(() => {
    const back = parseUrl(getQueryParam('to') ?? '');
    // A missing or unreadable `to`, or one without a code, leaves history and address as they are.
    // A rerun also ends here, as the code is gone by then.
    if (!back?.searchParams.has('code')) return;
    back.searchParams.delete('code');
    // Saved before the address changes, or the code would be lost. The spread keeps what else the
    // entry's state holds, such as the router's own values, and without a third argument the
    // address stays untouched in this step.
    history.replaceState({ ...history.state, arrival }, '');
    urlQueryService.addParamToUrl('to', back.href);
  }, [arrival]);
  return arrival;
}
