import { useTranslation } from '#locales/useTranslation.ts';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';

/** Asks for patience. */
export const CooldownView = ({ seconds, onBack }: { seconds: number; onBack(): void }) => {
  const { t } = useTranslation();
  const time = [Math.floor(seconds / 60), seconds % 60].map((part) => String(part).padStart(2, '0')).join(':');
  return (
    <>
      <FigmaTypography size="h2" center>
        {t('freeCall.cooldownTitle')}
      </FigmaTypography>
      <FigmaTypography as="p" center>
        {t('freeCall.cooldownText', { time })}
      </FigmaTypography>
      <IconButton
        id="temp-call-cooldown-back"
        variant="primary"
        size="large"
        fullWidth
        text={t('freeCall.cooldownBackBtn')}
        onClick={onBack}
      />
    </>
  );
};
