/*
 * Two buttons with their looks and ids preset, one to reset the effects and one to submit them.
 * The caller's props are spread last and so win over the presets.
 */
import RefreshCw from 'lucide-react/icons/refresh-cw';
import { useTranslation } from '#locales/useTranslation.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton, type IconButtonProps } from '#ui-kit/components/IconButton.tsx';

export const ResetEffectsButton = (buttonProps: IconButtonProps) => {
  const { t } = useTranslation();
  return (
    <IconButton
      id="reset-video-effects"
      data-stats="ui_effects_settings_reset"
      variant="red"
      icon={<Icon of={RefreshCw} />}
      text={t('admin.videoEffects.resetButton')}
      {...buttonProps}
    />
  );
};

/** Stands outside the form that it sends. */
export const ApplyEffectsButton = (buttonProps: IconButtonProps) => {
  const { t } = useTranslation();
  // The form attribute must equal the id in VideoEffectsForm. While that form is not on the page,
  // this button submits nothing.
  return (
    <IconButton
      id="apply-video-effects"
      type="submit"
      form="video-effects-form"
      variant="primary"
      text={t('admin.videoEffects.applyEffects')}
      {...buttonProps}
    />
  );
};
