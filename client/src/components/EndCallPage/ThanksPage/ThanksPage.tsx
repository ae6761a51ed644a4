/*
 * Draws the page that thanks people after a call. Inside a frame it shows only the thanks, and
 * elsewhere a link back into the same room with campaign parameters added. The brand settings
 * supply the name in the text and decide, together with the white label check, whether the page
 * has a picture.
 */
import { useParams } from 'react-router';
import { useTranslation } from '#locales/useTranslation.ts';
import { getBrandConfig } from '#modules/Branding/getBrandConfig.ts';
import { withUtmParams } from '#shared/campaign.ts';
import { isIframe } from '#shared/clientInfo.ts';
import { isWhiteLabel } from '#shared/deployment.ts';
import { FigmaTypography, FigmaTypographyBR } from '#ui-kit/components/FigmaTypography.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { NotWhiteLabelIFrame } from '../../Common/Visibility/Visibility.tsx';
import styles from './ThanksPage.module.css';

/** After a call that ended inside a frame. */
export default function ThanksPage() {
  const { t } = useTranslation();
  // The alias comes from the route and is encoded again for the link, so special characters in it
  // cannot break the path.
  const { roomAlias = '' } = useParams();
  const { name, PageBack } = getBrandConfig();
  // Both conditions are needed: a white label deployment gets no picture even when its brand has
  // one.
  const hasPicture = Boolean(PageBack) && !isWhiteLabel();
  return (
    <main className={`${styles.page} ${hasPicture ? styles.withPicture : ''}`}>
      {isIframe() ? (
        <FigmaTypographyBR size="h2" text={t('thanksPage.commonThanks')} />
      ) : (
        <IconButton
          as="a"
          variant="primary"
          href={withUtmParams(`/room/${encodeURIComponent(roomAlias)}`, true, true)}
          text={t('thanksPage.repeatCall')}
        />
      )}
      <NotWhiteLabelIFrame>
        <FigmaTypography color="var(--zk-secondaryBase)">
          {t('thanksPage.text', { brand: t<string>(name) })}
        </FigmaTypography>
      </NotWhiteLabelIFrame>
    </main>
  );
}
