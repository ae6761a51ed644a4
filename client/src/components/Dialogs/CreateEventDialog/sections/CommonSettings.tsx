/*
 * Shows the general section of the settings: name, waiting room, automatic recording and the
 * participants counter. The fields live in the form provided around the section, and nothing is
 * saved from here. Two of the settings appear on conditions, one on the current plan and one on a
 * feature flag, and each is a component of its own so that it can render nothing.
 */
import { observer } from 'mobx-react-lite';
import { useController, useFormContext } from 'react-hook-form';
import { useFeatureFlag } from '#hooks/useFeatureFlag.ts';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { NewInput } from '#ui-kit/components/NewInput.tsx';
import { Toggle } from '#ui-kit/components/Toggle.tsx';
import type { EventSettingsFormValues } from '../eventSettings.ts';
import { EventType, eventTypeTexts, MAX_EVENT_NAME_LENGTH } from '../eventTypes.ts';
import { PanelView, type SectionProps } from './PanelView.tsx';
import styles from './sections.module.css';
import { Hint, SettingToggle } from './Setting.tsx';

export const CommonSettings = ({ event, onClose }: SectionProps) => {
  const { t } = useTranslation();
  // Chooses between two sets of words and stats names; any other event takes those of the
  // conference.
  const isWebinar = event === EventType.Webinar;
  // Needs a form provider above it. Reading formState.errors below subscribes the section, so the
  // name field turns red as soon as its check fails.
  const { register, formState } = useFormContext<EventSettingsFormValues>();
  const inputLabel = t(`${eventTypeTexts[event]}.inputLabel`);
  return (
    <PanelView title={t('events.dialog.commonSettings.title')} onClose={onClose}>
      <NewInput
        id="change-event-name"
        variant="large"
        fullWidth
        label={inputLabel}
        placeholder={inputLabel}
        maxLength={MAX_EVENT_NAME_LENGTH}
        hint={t('common.requiredToFill')}
        state={formState.errors.eventName && 'error'}
        {...register('eventName', { required: true, setValueAs: (text: string) => text.trim() })}
      />
      <SettingToggle
        id="waiting-room-toggle"
        name="isWaitingRoomEnabled"
        label={t('events.dialog.commonSettings.waitingRoomToggleLabel')}
        hints={[t(`events.dialog.commonSettings.${isWebinar ? 'webinar' : 'conference'}WaitingRoomToggleHint`)]}
        data-stats={`ui_rooms_${isWebinar ? 'webinar' : 'conference'}_wait_hall_state`}
      />
      <AutoRecordSetting />
      <HideParticipantsCounterSetting />
    </PanelView>
  );
};

const AutoRecordSetting = observer(() => {
  const { t } = useTranslation();
  const { currentPlan } = useStores().paymentStore;
  // Also covers a plan that is not there yet: the switch stays hidden until one with cloud
  // recording is known. Hiding it leaves the value in the form as it was.
  if (!currentPlan?.features.cloudRecording) return null;
  return (
    <SettingToggle
      id="auto-record-toggle"
      name="isAutoRecordingAllowed"
      label={t('events.dialog.commonSettings.autoRecordToggleLabel')}
      hints={t('events.dialog.commonSettings.autoRecordToggleHints', { returnObjects: true })}
      data-stats="ui_rooms_auto_recording_state"
    />
  );
});

/** One switch for both places in which the number would stand. */
const HideParticipantsCounterSetting = () => {
  const { t } = useTranslation();
  const isOffered = useFeatureFlag('hideParticipantsCounter');
  // The record is handled as one field, so both flags change in a single update. The switch shows
  // as on only if both are true: with hideInRoom on and hideOnJoinScreen off it appears off, and
  // the next click sets both to true.
  const { field } = useController<EventSettingsFormValues, 'participantsCounterSettings'>({
    name: 'participantsCounterSettings',
  });
  // Has to come after the hooks, which must run in the same order in each render even if the flag
  // changes.
  if (!isOffered) return null;
  return (
    <div className={styles.setting}>
      <Toggle
        id="hide-participants-counter"
        fullWidth
        labelPosition="left"
        label={t('events.dialog.commonSettings.hideParticipantsCounter')}
        checked={field.value.hideInRoom && field.value.hideOnJoinScreen}
        onChange={({ target: { checked } }) => field.onChange({ hideInRoom: checked, hideOnJoinScreen: checked })}
        data-stats="ui_rooms_hide_participants_counter"
      />
      <Hint>{t('events.dialog.commonSettings.hideParticipantsCounterHint')}</Hint>
    </div>
  );
};
