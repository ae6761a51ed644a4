/*
 * Shows mobile users a dialog about their outdated system until they confirm it. The confirmation
 * is kept twice: in local storage for later visits and in component state for the current one. The
 * system is examined once per mount, and its requirements fill the placeholders of the message.
 */
import { useState } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { getUnsupportedOSInfo } from '#shared/clientInfo.ts';
import { deviceDetector } from '#shared/deviceDetector.ts';
import { getLocalStorageItem, setLocalStorageItem } from '#shared/storage.ts';
import { DialogFromBottom } from '#ui-kit/components/DialogFromBottom.tsx';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { Flex } from '#ui-kit/components/Flex.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';

/** Local storage: the person has read the warning. */
const WARNING_SHOWN_KEY = 'UnsupportedOSWarningShown';

/** Warns people whose phone has too old a system, once per browser. */
export const UnsupportedOS = () => {
  const { t } = useTranslation();
  const [isConfirmed, setConfirmed] = useState(() => Boolean(getLocalStorageItem(WARNING_SHOWN_KEY)));
  // The function itself is passed, so React calls it for the first render only.
  const [{ isUnSupportedOS, requirements }] = useState(getUnsupportedOSInfo);
  // Stands below the hooks because React needs them called in the same order on every render.
  if (!deviceDetector.isMobileDevice) return null;

  // The stored value silences later visits, while the state hides the dialog at once, since
  // writing to storage renders nothing.
  const confirm = () => {
    setLocalStorageItem(WARNING_SHOWN_KEY, '1');
    setConfirmed(true);
  };
  return (
    <DialogFromBottom isVisible={isUnSupportedOS && !isConfirmed} canClose={false}>
      <Flex flexDirection="column" gap={16} padding={16}>
        <FigmaTypography size="main-text-bold">{t('warnings.unsupportedOS.msg', { ...requirements })}</FigmaTypography>
        <FigmaTypography>{t('warnings.unsupportedOS.hint')}</FigmaTypography>
        <IconButton
          id="continue-anyway"
          variant="primary"
          fullWidth
          text={t('warnings.unsupportedOS.buttonText')}
          onClick={confirm}
        />
      </Flex>
    </DialogFromBottom>
  );
};
