import ChevronDown from 'lucide-react/icons/chevron-down';
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import styles from './ControlPanel.module.css';

/**
 * Slides the bars away from a tile that fills the screen, and back. For the viewers of an event, and for those who control
 * another one's computer: their clicks on the tile go there.
 */
export const PanelsVisibilityToggle = observer(({ place }: { place: 'top' | 'bottom' }) => {
  const { t } = useTranslation();
  const { eventStore, roomStore, uiStore } = useStores();
  const { isRoomFullScreenControlsVisible: isShown } = uiStore;
  const isOverCall = roomStore.remoteControl.isController && roomStore.isSlotFullScreenOpened;
  if (!isOverCall && !(eventStore.event && eventStore.isSlotFullScreen)) return null;

  const isTurned = place === 'top' ? isShown : !isShown;
  return (
    <button
      type="button"
      id={`${place}-hide-panels-button`}
      aria-label={t('room.toolbars')}
      aria-expanded={isShown}
      className={`${styles.toggle} ${styles[place]} ${isTurned ? styles.turned : ''}`}
      onClick={() => uiStore.setIsRoomFullScreenControlsVisible(!isShown)}
    >
      <Icon of={ChevronDown} />
    </button>
  );
});
