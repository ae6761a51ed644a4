/*
 * Puts the choice of effects into a frame that suits the device, a sheet from the bottom on mobile
 * ones and a dialog elsewhere. Both follow one flag in uiStore. Closing the frame only lowers that
 * flag and applies nothing, while a submitted form applies the effects first and then lowers it.
 */
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { isMobileDevice } from '#shared/deviceDetector.ts';
import { Dialog } from '#ui-kit/components/Dialog.tsx';
import { DialogFromBottom } from '#ui-kit/components/DialogFromBottom.tsx';
import { VideoEffects } from './VideoEffects.tsx';
import styles from './VideoEffects.module.css';

interface VideoEffectsDialogProps {
  /** Under this name clicks on the apply button are counted. */
  applyEffectsStatsId: StatsId;
}

/** Choose how the own picture looks before the others see it so. */
export const VideoEffectsDialog = observer(({ applyEffectsStatsId }: VideoEffectsDialogProps) => {
  const { t } = useTranslation();
  const { uiStore } = useStores();
  const { isVideoEffectsDialogOpen } = uiStore;
  const title = t('admin.videoEffects.visualEffects');
  const close = () => uiStore.setIsVideoEffectsDialogOpen(false);
  // Making the element does not mount it yet; that is left to the frame that gets it.
  const content = <VideoEffects applyEffectsStatsId={applyEffectsStatsId} />;

  // The two frames read the flag in opposite senses, isVisible here and isHidden below, hence the
  // negation there.
  if (isMobileDevice) {
    return (
      <DialogFromBottom
        title={title}
        isVisible={isVideoEffectsDialogOpen}
        showSwipeIndicator
        topOffset={16}
        className={styles.sheet}
        onClose={close}
      >
        {content}
      </DialogFromBottom>
    );
  }
  return (
    <Dialog
      title={title}
      isHidden={!isVideoEffectsDialogOpen}
      isUseClickOutsideDisabled
      contentClassName={styles.dialog}
      onClose={close}
    >
      {content}
    </Dialog>
  );
});
