/*
 * Shows three poll settings as on/off switches, drawn from one table that gives each field its
 * value for on and for off. The component keeps no copy: a toggle shows as on when the setting
 * equals the table's on value, and any change sends a full set of settings to saveSettings.
 */
import { useTranslation } from '#locales/useTranslation.ts';
import type { PollForm } from '#modules/Polls/polls.ts';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { Toggle } from '#ui-kit/components/Toggle.tsx';
import styles from './PollSettingsForm.module.css';

type PollSettings = Pick<PollForm, 'correctAnswersVisibility' | 'votesVisibility' | 'autoStopDuration'>;

interface PollSettingsFormProps {
  settings: PollSettings;
  saveSettings(settings: PollSettings): void;
}

/**
 * Kept as const so that field, on and off stay literal types, which lets field index the settings.
 * A new switch also needs its field in PollSettings.
 */
const switches = [
  {
    field: 'correctAnswersVisibility',
    on: 'immediate',
    off: 'immediateForModerators',
    id: 'poll-settings-show-correct-answer',
    title: 'correctAnswer.title',
    label: 'correctAnswer.showCorrectAnswer',
  },
  {
    field: 'votesVisibility',
    on: 'all',
    off: 'moderators',
    id: 'poll-settings-show-answers-to-participants',
    title: 'answersVisibility.title',
    label: 'answersVisibility.showToParticipants',
  },
  {
    field: 'autoStopDuration',
    on: 'fiveMinutes',
    off: 'off',
    id: 'poll-settings-auto-finish-timer',
    title: 'timer.title',
    label: 'timer.autoFinish',
  },
] as const;

/** Who sees what, and how long the poll runs. It is stored with the poll. */
export const PollSettingsForm = ({ settings, saveSettings }: PollSettingsFormProps) => {
  const { t } = useTranslation();
  /** All three: what the form does not know becomes "off". */
  const change = (changed: string, isOn: boolean) => {
    // The toggled field takes isOn because settings still holds its old value here. Turning on
    // votesVisibility while the other two are undefined gives 'all', 'immediateForModerators' and
    // 'off'.
    const values = switches.map(({ field, on, off }) => {
      const isFieldOn = field === changed ? isOn : settings[field] === on;
      return [field, isFieldOn ? on : off];
    });
    // Object.fromEntries loses the field types; the cast holds as long as the table covers every
    // field of PollSettings.
    saveSettings(Object.fromEntries(values) as PollSettings);
  };
  return (
    <div className={styles.form}>
      <FigmaTypography size="h3" className={styles.title}>
        {t('polls.settings.title')}
      </FigmaTypography>
      {switches.map(({ field, on, id, title, label }) => (
        <section key={field} className={styles.section}>
          <FigmaTypography size="main-text-bold">{t(`polls.settings.${title}`)}</FigmaTypography>
          <Toggle
            id={id}
            label={t(`polls.settings.${label}`)}
            checked={settings[field] === on}
            onChange={(event) => change(field, event.target.checked)}
          />
        </section>
      ))}
    </div>
  );
};
