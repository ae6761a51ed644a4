/*
 * Draws the menu of the settings dialog: the room's title, a badge for its type and a button for
 * each section. It holds no state itself: a press goes to the parent through `setPanelState`, and
 * the new `state` comes back to highlight the entry.
 */
import Headphones from 'lucide-react/icons/headphones';
import Video from 'lucide-react/icons/video';
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { RoomType } from '#shared/rooms.ts';
import { Badge } from '#ui-kit/components/Badge.tsx';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import styles from './DevicesSettingsDialog.module.css';

/**
 * Value and type share one name, so an import serves both for comparing and for typing, without an
 * enum.
 */
export const DevicesSettingsPanel = { Audio: 'Audio', Video: 'Video' } as const;
export type DevicesSettingsPanel = (typeof DevicesSettingsPanel)[keyof typeof DevicesSettingsPanel];

/**
 * The order here is the order of the buttons. `as const` keeps the texts as literal translation
 * keys.
 */
const entries = [
  { panel: DevicesSettingsPanel.Audio, icon: Headphones, text: 'common.audio' },
  { panel: DevicesSettingsPanel.Video, icon: Video, text: 'common.video' },
] as const;

/**
 * Translation keys for the badge, looked up by the room's type; a further type needs its entry
 * here.
 */
const roomTypes = {
  [RoomType.Lesson]: 'events.dialog.conference.eventName',
  [RoomType.Webinar]: 'events.dialog.webinar.eventName',
} as const;

interface MenuPanelProps {
  /** The open section. */
  state: DevicesSettingsPanel | null;
  /**
   * Takes no null: the menu can switch sections but not close the open one.
   */
  setPanelState(panel: DevicesSettingsPanel): void;
}

export const MenuPanel = observer(({ state, setPanelState }: MenuPanelProps) => {
  const { t } = useTranslation();
  const { roomStore, uiStore } = useStores();
  // While the room has no type yet, the badge is left out.
  const { type } = roomStore;
  return (
    <div className={styles.menu}>
      <div className={styles.room}>
        <FigmaTypography size="main-text-bold" className={styles.roomName}>
          {uiStore.htmlTitle}
        </FigmaTypography>
        {type && <Badge variant="accent">{t(roomTypes[type])}</Badge>}
      </div>
      {entries.map(({ panel, icon, text }) => (
        <IconButton
          key={panel}
          id={`menu-item-${panel}`}
          size="large"
          className={styles.entry}
          fullWidth
          subVariant={panel === state ? undefined : 'clear'}
          variant={panel === state ? 'primary' : 'secondary'}
          icon={<Icon of={icon} />}
          text={t(text)}
          aria-pressed={panel === state}
          onClick={() => setPanelState(panel)}
        />
      ))}
    </div>
  );
});
