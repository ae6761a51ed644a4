/*
 * Lays two overlays on the video, the event's name and a button for the full-size view. Both share
 * one list of classes, so they appear and vanish together. The button only flips a flag in the
 * event store; observing that flag redraws it.
 */
import Maximize2 from 'lucide-react/icons/maximize-2';
import Minimize2 from 'lucide-react/icons/minimize-2';
import { observer } from 'mobx-react-lite';
import { useStores } from '#modules/Root/StoresContext.ts';
import { useTranslation } from '#locales/useTranslation.ts';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { SlotButton } from '../../../../Room/Grid/Slots/SlotButton.tsx';
import styles from './Controls.module.css';

/** The name of the event and the way to the whole page, over the video. */
export const Controls = observer(({ isVisible }: { isVisible: boolean }) => {
  const { t } = useTranslation();
  const { eventStore, uiStore } = useStores();
  // Label, icon and click all follow from this one flag: while it is true they offer the way back.
  const { isSlotFullScreen, name } = eventStore;
  // `filter(Boolean)` removes the conditions that came out false, which `join` would otherwise
  // write out as a class named "false".
  const look = [styles.holder, isVisible && styles.visible, !uiStore.isCompact && styles.onHover].filter(Boolean);
  return (
    <>
      <div className={[...look, styles.left].join(' ')}>
        <FigmaTypography size="main-text-bold" className={styles.name}>
          {name}
        </FigmaTypography>
      </div>
      <div className={[...look, styles.right].join(' ')}>
        <SlotButton
          id="event-slot-fullscreen"
          aria-label={t(`room.gridViewMenu.windowView.items.pageFullScreen.${isSlotFullScreen ? 'stop' : 'start'}`)}
          icon={<Icon of={isSlotFullScreen ? Minimize2 : Maximize2} />}
          onClick={() => eventStore.setIsSlotFullScreen(!isSlotFullScreen)}
        />
      </div>
    </>
  );
});
