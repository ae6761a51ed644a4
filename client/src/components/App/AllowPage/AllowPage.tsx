import { useTranslation } from '#locales/useTranslation.ts';
import { areCookiesBlocked } from '#shared/clientInfo.ts';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { ErrorPageFrame } from '../../ErrorPage/ErrorPageFrame.tsx';

/** A visit here is what Safari asks for before a framed page may use its own storage. */
export default function AllowPage() {
  const { t } = useTranslation();
  return (
    <ErrorPageFrame>
      <FigmaTypography center>{t('safariRequestStorageAccess.thanks')}</FigmaTypography>
      <IconButton id="close" variant="primary" text={t('common.close')} onClick={close} />
    </ErrorPageFrame>
  );
}

function close() {
  window.close();
  // Trying a cookie leaves one behind: with it the framed page may have its own.
  areCookiesBlocked();
}
