/*
 * Shows a lasting message about blocked devices in one of two forms, chosen by `isCompact`. Both
 * forms hold the same content and differ in placement and looks.
 */
import { useTranslation } from '#locales/useTranslation.ts';
import { FigmaTypography, FigmaTypographyBR } from '#ui-kit/components/FigmaTypography.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { colors } from '#ui-kit/palettes.ts';
import { showGridToast, showNotice } from '#ui-kit/toasts.tsx';
import { NotWhiteLabelIFrame } from '../../Common/Visibility/Visibility.tsx';
import { devicesHelpUrl } from './devicesHelpUrl.ts';

/** For phones, whose screen has no room for the dialog about blocked devices. */
export function showAccessBlockedToast(toastId: string, isCompact: boolean) {
  // The message doesn't time out; it has a close button instead. `as const` keeps the literal
  // types for the options it is spread into.
  const settings = { toastId, autoClose: false, closeButton: true } as const;
  // A wide screen gets a grid toast at the top centre, with no styling added here.
  if (!isCompact) {
    showGridToast(<AccessBlockedToast />, { ...settings, position: 'top-center' });
    return;
  }
  // Only the compact notice gets these colours, and it is shown without an icon.
  const style = {
    border: `2px solid ${colors.accent03}`,
    background: colors.accent01,
    color: colors.accent05,
  };
  showNotice(<AccessBlockedToast />, { ...settings, icon: false, style });
}

/**
 * The title stands outside `NotWhiteLabelIFrame`, so it appears whatever that wrapper decides
 * about the description and the help link.
 */
const AccessBlockedToast = () => {
  const { t } = useTranslation();
  return (
    <div style={{ flex: 1 }}>
      <FigmaTypographyBR size="main-text-bold" text={t('devicesAccessDialogMobile.title')} />
      <NotWhiteLabelIFrame>
        <FigmaTypography as="p" style={{ margin: 0 }}>
          {t('devicesAccessDialogMobile.description')}
        </FigmaTypography>
        <IconButton
          as="a"
          id="kb-devices-access"
          subVariant="link"
          fullWidth
          href={devicesHelpUrl}
          target="_blank"
          rel="noreferrer"
          text={t('common.help')}
          style={{ marginTop: 8 }}
        />
      </NotWhiteLabelIFrame>
    </div>
  );
};
