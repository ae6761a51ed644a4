/*
 * Covers the page with a card that explains, by a looping clip and written steps, how to unblock
 * the camera and microphone. It keeps no state: the caller says which browser and language to show
 * and decides what follows when the person goes on without devices. The portal and the highest
 * layer put it above the rest of the page.
 */
import ExternalLink from 'lucide-react/icons/external-link';
import { useTranslation } from '#locales/useTranslation.ts';
import type { Language } from '#locales/i18n.ts';
import { ZIndex } from '#ui-kit/constants.ts';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { Portal } from '#ui-kit/components/Portal.tsx';
import { NotWhiteLabelIFrame } from '../../Common/Visibility/Visibility.tsx';
import styles from './DevicesAccessDialog.module.css';
import { devicesHelpUrl } from './devicesHelpUrl.ts';
import chromeEnMp4 from './hints/chrome-en.mp4';
import chromeEnWebm from './hints/chrome-en.webm';
import chromeRuMp4 from './hints/chrome-ru.mp4';
import chromeRuWebm from './hints/chrome-ru.webm';
import safariEnMp4 from './hints/safari-en.mp4';
import safariRuMp4 from './hints/safari-ru.mp4';

/**
 * A browser plays the first source it supports, so the order matters: for Chrome the WebM clip is
 * offered first and the MP4 is the fallback.
 */
const hints = {
  chrome: { en: [chromeEnWebm, chromeEnMp4], ru: [chromeRuWebm, chromeRuMp4] },
  safari: { en: [safariEnMp4], ru: [safariRuMp4] },
};

interface DevicesAccessDialogProps {
  /**
   * False selects the Chrome clip, whatever the browser really is.
   */
  isSafari: boolean;
  lang: Language;
  /**
   * The dialog doesn't close itself: it stays until the caller stops rendering it.
   */
  onContinueWithoutDevices(): void;
}

/** Shows how to give the page the camera and microphone that the browser keeps from it. */
export const DevicesAccessDialog = ({ isSafari, lang, onContinueWithoutDevices }: DevicesAccessDialogProps) => {
  const { t } = useTranslation();
  // Every language but Russian falls back to the English clip. With `isSafari` false and `lang`
  // equal to `ru` the result is `[chromeRuWebm, chromeRuMp4]`; with `isSafari` true and another
  // language it is `[safariEnMp4]`.
  const sources = hints[isSafari ? 'safari' : 'chrome'][lang === 'ru' ? 'ru' : 'en'];
  // A video element doesn't reload when its `source` children change, so the key replaces the
  // whole element when the clip does. Browsers commonly refuse to autoplay with sound, hence
  // `muted`, and `playsInline` keeps phones from going full screen. The `open` attribute shows the
  // dialog non-modally: Escape doesn't close it and it brings no backdrop, so the cover around it
  // does that work.
  return (
    <Portal>
      <div className={styles.cover} style={{ zIndex: ZIndex.MAX }}>
        <dialog open aria-labelledby="devices-access-title" className={styles.card}>
          <video key={sources[0]} className={styles.hint} autoPlay loop muted playsInline>
            {sources.map((source) => (
              <source key={source} src={source} />
            ))}
          </video>
          <div className={styles.content}>
            <FigmaTypography as="h2" size="h2" id="devices-access-title" className={styles.title}>
              {t('devicesAccessDialog.title')}
            </FigmaTypography>
            <FigmaTypography as="p" className={styles.description}>
              {t('devicesAccessDialog.description')}
            </FigmaTypography>
            <FigmaTypography size="main-text-bold">{t('devicesAccessDialog.instructions')}</FigmaTypography>
            <ol className={styles.steps}>
              <li>{t('devicesAccessDialog.step1')}</li>
              <li>{t('devicesAccessDialog.step2')}</li>
            </ol>
            <NotWhiteLabelIFrame>
              <IconButton
                as="a"
                id="kb-devices-access"
                subVariant="link"
                href={devicesHelpUrl}
                target="_blank"
                rel="noreferrer"
                icon={<Icon of={ExternalLink} size={16} />}
                text={t('devicesAccessDialog.learnMore')}
              />
            </NotWhiteLabelIFrame>
            <IconButton
              id="continue-without-devices"
              size="large"
              fullWidth
              className={styles.continue}
              text={t('devicesAccessDialog.continueWithoutDevices')}
              onClick={onContinueWithoutDevices}
            />
          </div>
        </dialog>
      </div>
    </Portal>
  );
};
