/*
 * Renders the part of the event settings that turns notification sounds, reactions and hand
 * raising on or off. The switches keep no state here: each binds by its `name` to a field of the
 * react-hook-form form around it, so the section has to be rendered inside that form's provider.
 * The sound switches are built from a table, while the reactions switch is written out because it
 * carries a nested picker. `PanelView` supplies the frame and passes `onClose` on.
 */
import { Fragment } from 'react';
import { useWatch } from 'react-hook-form';
import { useTranslation } from '#locales/useTranslation.ts';
import { Divider } from '#ui-kit/components/Divider.tsx';
import type { EventSettingsFormValues } from '../eventSettings.ts';
import { PanelView, type SectionProps } from './PanelView.tsx';
import { ReactionsMultiselect } from './ReactionsMultiselect.tsx';
import { SettingToggle } from './Setting.tsx';

export const NotificationAndReactionSettings = ({ onClose }: SectionProps) => {
  const { t } = useTranslation();
  // Subscribes to this one field through the form context, so the picker comes and goes as soon as
  // the switch is flipped.
  const isReactionsAllowed = useWatch<EventSettingsFormValues, 'isReactionsAllowed'>({ name: 'isReactionsAllowed' });
  return (
    <PanelView title={t(`${texts}.title`)} onClose={onClose}>
      {sounds.map(({ id, name, text, stats }) => (
        <Fragment key={id}>
          <SettingToggle
            id={id}
            name={`notificationSettings.${name}`}
            label={t(`${texts}.${text}ToggleLabel`)}
            hints={[t(`${texts}.${text}ToggleHint`)]}
            data-stats={stats}
          />
          <Divider margin={0} />
        </Fragment>
      ))}
      <SettingToggle
        id="toggle-reactions"
        name="isReactionsAllowed"
        label={t(`${texts}.reactionToggleLabel`)}
        data-stats="ui_room_settings_reactions"
      >
        {isReactionsAllowed && <ReactionsMultiselect />}
      </SettingToggle>
      <Divider margin={0} />
      <SettingToggle
        id="toggle-hand-raising"
        name="isHandRaisingAllowed"
        label={t(`${texts}.handRaisingToggleLabel`)}
        hints={[t(`${texts}.handRaisingToggleHint`)]}
        data-stats="ui_rooms_disable_hand_raising_state"
      />
    </PanelView>
  );
};

const texts = 'events.dialog.notificationAndReactionSettings';

/**
 * `name` completes a form path and `text` completes two translation keys: `raiseHand` gives the
 * field `notificationSettings.raiseHand`, while `riseHandSound` gives `riseHandSoundToggleLabel`
 * and `riseHandSoundToggleHint`. `as const` keeps the literal types, so the built path can be
 * checked against the boolean fields of the form.
 */
const sounds = [
  {
    id: 'toggle-rise-hand-sound',
    name: 'raiseHand',
    text: 'riseHandSound',
    stats: 'ui_room_settings_raise_hand_sound',
  },
  {
    id: 'toggle-waiting-room-request-sound',
    name: 'joinRequest',
    text: 'waitingRoomRequestSound',
    stats: 'ui_room_settings_waiting_room_sound',
  },
  { id: 'toggle-demo-start-sound', name: 'demoStarted', text: 'demoStartSound', stats: 'ui_room_settings_demo_sound' },
  {
    id: 'toggle-participant-join-sound',
    name: 'userJoined',
    text: 'participantJoinSound',
    stats: 'ui_room_settings_participant_join_sound',
  },
] as const;
