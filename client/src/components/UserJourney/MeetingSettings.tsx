/*
 * Shows the meeting's three yes-or-no choices as toggles under a header that folds them away. It
 * keeps only the folded state itself. The values come from useStartMeeting through EntryScreen,
 * and each toggle reports its new value back the same way, so a toggle moves only when the owner
 * passes the new value down.
 */
import ChevronDown from 'lucide-react/icons/chevron-down';
import { useId, useState } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { Toggle } from '#ui-kit/components/Toggle.tsx';
import styles from './MeetingSettings.module.css';

interface MeetingSettingsProps {
  disabled: boolean;
  waitingRoom: boolean;
  collectEmail: boolean;
  collectPhone: boolean;
  onToggleWaitingRoom(isOn: boolean): void;
  onToggleEmail(isOn: boolean): void;
  onTogglePhone(isOn: boolean): void;
}

/** Folded away at first: a first meeting needs none of them. */
export const MeetingSettings = ({ disabled, ...props }: MeetingSettingsProps) => {
  const { t } = useTranslation();
  const [isOpen, setOpen] = useState(false);
  const listId = useId();
  // Each row holds an id, a translation key, a value and its handler. The first gives the id
  // "journey-waiting-room" and the label key "userJourney.settings.waitingRoom".
  const rows = [
    ['waiting-room', 'waitingRoom', props.waitingRoom, props.onToggleWaitingRoom],
    ['collect-email', 'collectEmail', props.collectEmail, props.onToggleEmail],
    ['collect-phone', 'collectPhone', props.collectPhone, props.onTogglePhone],
  ] as const;

  // The header ignores "disabled", so the list can be unfolded while its toggles are locked.
  // Folding only hides the rows; they stay mounted, and aria-controls keeps pointing at an
  // existing element.
  return (
    <div className={styles.settings}>
      <button
        type="button"
        className={styles.header}
        aria-expanded={isOpen}
        aria-controls={listId}
        onClick={() => setOpen(!isOpen)}
      >
        {t('userJourney.settings.title')}
        <Icon of={ChevronDown} size={20} />
      </button>
      <div id={listId} className={styles.rows} hidden={!isOpen}>
        {rows.map(([id, text, isOn, onToggle]) => (
          <Toggle
            key={id}
            id={`journey-${id}`}
            fullWidth
            labelPosition="left"
            label={t(`userJourney.settings.${text}`)}
            checked={isOn}
            disabled={disabled}
            onChange={({ target }) => onToggle(target.checked)}
          />
        ))}
      </div>
    </div>
  );
};
