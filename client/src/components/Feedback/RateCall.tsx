import { useTranslation } from '#locales/useTranslation.ts';
import { getBrandConfig } from '#modules/Branding/getBrandConfig.ts';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { StarRate } from '#ui-kit/components/StarRate.tsx';

interface RateCallProps {
  /** 0 before the first choice. */
  score: number;
  isSending: boolean;
  onScore(score: number): void;
  onSend(): void;
}

export const RateCall = ({ score, isSending, onScore, onSend }: RateCallProps) => {
  const { t } = useTranslation();
  return (
    <>
      <FigmaTypography size="h3" center>
        {t('feedback.title', { brandName: t<string>(getBrandConfig().name) })}
      </FigmaTypography>
      <StarRate id="feedback-rate" value={score} onChange={onScore} />
      <IconButton
        id="feedback-send"
        data-stats="ui_room_feedback_send"
        fullWidth
        size="large"
        variant="primary"
        text={t('feedback.send')}
        disabled={!score || isSending}
        onClick={onSend}
      />
    </>
  );
};
