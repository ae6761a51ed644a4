/*
 * Lists the sections of the event's settings under its name and type. A press passes the section's
 * key to the caller, which holds the open one and hands it back as `state`. Validity is that of
 * the whole surrounding form, not of one section.
 */
import { useFormState } from 'react-hook-form';
import { useTranslation } from '#locales/useTranslation.ts';
import { getLocalStorageItem } from '#shared/storage.ts';
import { Badge } from '#ui-kit/components/Badge.tsx';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { EventSettingsPanel, eventSettingsMenuItems, eventTypeTexts, type EventType } from './eventTypes.ts';
import styles from './MenuPanel.module.css';

interface MenuPanelProps {
  /** The open section. */
  state: EventSettingsPanel | null;
  /**
   * Takes no null: the menu can switch sections but not close one.
   */
  setPanelState(panel: EventSettingsPanel): void;
  eventType: EventType;
  eventName: string;
}

/** The sections of the settings. The open one stays until what was entered in it holds. */
export const MenuPanel = ({ state, setPanelState, eventType, eventName }: MenuPanelProps) => {
  const { t } = useTranslation();
  // While a field is invalid, the buttons of the other sections are disabled and the open one
  // stays enabled.
  const { isValid } = useFormState();
  // Translated up front, so that these items have the same shape as the developer item, whose text
  // is not a translation key.
  const items = eventSettingsMenuItems.map(({ text, ...item }) => ({ ...item, text: t(text) }));
  return (
    <nav className={styles.menu}>
      <header className={styles.event}>
        <FigmaTypography size="main-text-bold" className={styles.name} title={eventName}>
          {eventName}
        </FigmaTypography>
        <Badge className={styles.type}>{t(`${eventTypeTexts[eventType]}.eventName`)}</Badge>
      </header>
      {[...items, ...getDeveloperItems()].map(({ panel, icon, text }) => (
        <button
          key={panel}
          type="button"
          id={`menu-${panel}`}
          className={styles.item}
          aria-current={panel === state || undefined}
          disabled={!isValid && panel !== state}
          onClick={() => setPanelState(panel)}
        >
          <Icon of={icon} size={20} />
          {text}
        </button>
      ))}
    </nav>
  );
};

function getDeveloperItems() {
  // Needs the boolean true; a missing entry or another value adds nothing. It is read on each
  // render, but changing the storage doesn't cause one.
  if (getLocalStorageItem('zk-showDevSettings') !== true) return [];
  // Borrows the icon of the first menu item, so that list must not be empty.
  const [{ icon }] = eventSettingsMenuItems;
  return [{ panel: EventSettingsPanel.DevSettings, icon, text: 'Developer Settings' }];
}
