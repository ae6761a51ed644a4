/*
 * Builds three buttons from one table: half a turn, a mirror from left to right and one from top
 * to bottom. They bypass the effects form, so there is nothing to apply: a click changes
 * participantStore and then sends the new parameters to the camera's slot. The observer redraws
 * the buttons from the changed store, and that gives the next click its starting values.
 */
import FlipHorizontal2 from 'lucide-react/icons/flip-horizontal-2';
import FlipVertical2 from 'lucide-react/icons/flip-vertical-2';
import RotateCcw from 'lucide-react/icons/rotate-ccw';
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton, type IconButtonProps } from '#ui-kit/components/IconButton.tsx';
import styles from './VideoEffects.module.css';

/** Turn and mirror the own picture. The others see it at once. */
export const VideoTransformControls = observer(
  ({ buttonsSize = 'large' }: { buttonsSize?: IconButtonProps['size'] }) => {
    const { t } = useTranslation();
    const { participantStore } = useStores();
    const { videoIncline, isVideoFlipH, isVideoFlipV } = participantStore;

    // These icons are named after the line between their halves.
    const buttons = [
      {
        id: 'rotate',
        stats: 'ui_room_devices_rotate',
        label: t('admin.videoEffects.rotate'),
        icon: RotateCcw,
        isOn: videoIncline !== 0,
        // The setter gets the present angle less half a turn: 0 becomes -180, and 180 becomes 0.
        // The button looks pressed at any angle but 0.
        change: () => participantStore.setVideoIncline(videoIncline - 180),
      },
      {
        id: 'flipH',
        stats: 'ui_room_devices_flip_hor',
        label: t('admin.videoEffects.flipHorizontally'),
        icon: FlipVertical2,
        isOn: isVideoFlipH,
        // The new value is the opposite of the one read in this render, so the two mirrors switch
        // independently of each other and of the turn.
        change: () => participantStore.setVideoFlipH(!isVideoFlipH),
      },
      {
        id: 'flipV',
        stats: 'ui_room_devices_flip_vert',
        label: t('admin.videoEffects.flipVertically'),
        icon: FlipHorizontal2,
        isOn: isVideoFlipV,
        change: () => participantStore.setVideoFlipV(!isVideoFlipV),
      },
    ] as const;
    return (
      <div className={styles.transforms}>
        {buttons.map(({ id, stats, label, icon, isOn, change }) => (
          <IconButton
            key={id}
            id={id}
            data-stats={stats}
            size={buttonsSize}
            icon={<Icon of={icon} />}
            aria-label={label}
            aria-pressed={isOn}
            isSelected={isOn}
            onClick={() => {
              // The store has to change first: the update below takes no arguments and would
              // otherwise find the old values there.
              change();
              // The promise is not waited for; the button is already redrawn from the store.
              void participantStore.updateCameraSlotTransformParams();
            }}
          />
        ))}
      </div>
    );
  },
);
