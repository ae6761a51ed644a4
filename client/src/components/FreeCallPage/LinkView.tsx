import ExternalLink from 'lucide-react/icons/external-link';
import Share from 'lucide-react/icons/share-2';
import { useTranslation } from '#locales/useTranslation.ts';
import { deviceDetector } from '#shared/deviceDetector.ts';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { InputCopyText } from '#ui-kit/components/InputCopyText.tsx';
import { colors } from '#ui-kit/palettes.ts';
import styles from './LinkView.module.css';

/** The room is there: its link is for the person to be called, and for oneself. */
export const LinkView = ({ link }: { link: string }) => {
  const { t } = useTranslation();
  // Some browsers have no share sheet.
  const canShare = deviceDetector.isSmartphone || 'share' in navigator;
  const share = async () => {
    try {
      await navigator.share({ url: link });
    } catch {
      // The link can still be copied.
    }
  };

  return (
    <>
      <FigmaTypography size="h2" center>
        {t('freeCall.linkReadyTitle')}
      </FigmaTypography>
      <InputCopyText id="temp-call-link" readOnly fullWidth value={link} buttonHint={t('common.copyLink')} />
      <div className={styles.buttons}>
        {canShare && (
          <IconButton
            id="temp-call-share"
            size="large"
            fullWidth
            icon={<Icon of={Share} />}
            text={t('common.share')}
            onClick={() => void share()}
            data-stats="ui_temp_call_share"
          />
        )}
        <IconButton
          as="a"
          id="temp-call-open"
          variant="primary"
          size="large"
          fullWidth
          icon={<Icon of={ExternalLink} />}
          text={t('freeCall.openRoom')}
          href={link}
          target="_blank"
          rel="noreferrer"
          data-stats="ui_temp_call_open"
        />
      </div>
      <FigmaTypography as="p" size="label-text-medium" center color={colors.secondaryBase}>
        {t('freeCall.linkHint')}
      </FigmaTypography>
    </>
  );
};
