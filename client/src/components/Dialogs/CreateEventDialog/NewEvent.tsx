/*
 * Renders the first step of making an event: a choice of type, a name, and a button that hands
 * both on. The form object comes from the parent; this component registers two fields on it and
 * reads its state. The chosen type drives the label, the hints and the marks on the button, so
 * picking another radio button redraws them. Submitting runs the form's validation first, and
 * onNextStep is reached only when that passes.
 */
import Info from 'lucide-react/icons/info';
import { observer } from 'mobx-react-lite';
import type { UseFormReturn } from 'react-hook-form';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { Divider } from '#ui-kit/components/Divider.tsx';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { NewInput } from '#ui-kit/components/NewInput.tsx';
import { RadioButton } from '#ui-kit/components/RadioButton.tsx';
import { EventType, eventTypeTexts, MAX_EVENT_NAME_LENGTH } from './eventTypes.ts';
import styles from './NewEvent.module.css';

export interface NewEventFields {
  /**
   * Trimmed through setValueAs when it is registered, so a name of three spaces becomes an empty
   * one, which the required rule turns down and which keeps the button disabled.
   */
  eventName: string;
  eventType: EventType;
}

interface NewEventProps {
  form: UseFormReturn<NewEventFields>;
  /**
   * The promise should last as long as the work does: the form counts as submitting until it
   * settles, and that is what holds the button disabled against a second click.
   */
  onNextStep(name: string, type: EventType): Promise<void>;
}

/** Asks for the kind of the new event and its name. */
export const NewEvent = observer(({ form, onNextStep }: NewEventProps) => {
  const { t } = useTranslation();
  // On a phone the radio button for an autowebinar is left out. That hides the choice only; the
  // value already in the form is not changed here.
  const { isPhoneView } = useStores().uiStore;
  // These have to be read during render: the form tracks which parts of its state are used and
  // redraws the component for those.
  const { errors, isValid, isSubmitting } = form.formState;
  // Watching, unlike a single read of the value, redraws the component when another type is
  // picked.
  const type = form.watch('eventType');
  const texts = eventTypeTexts[type];
  // Asked for as an object, the text may come back as a list or, where a type has no hints, as
  // something else. Hence unknown here and the array check before the list is drawn.
  const hints: unknown = t(`${texts}.hints`, { returnObjects: true });

  return (
    <form
      className={styles.form}
      noValidate
      onSubmit={(event) => void form.handleSubmit((values) => onNextStep(values.eventName, values.eventType))(event)}
    >
      <fieldset className={styles.types}>
        <FigmaTypography as="legend" size="label-text-bold" className={styles.legend}>
          {t('events.dialog.eventTypeLabel')}
        </FigmaTypography>
        {choices.map(
          (choice) =>
            !(isPhoneView && choice.type === EventType.Autowebinar) && (
              <RadioButton
                key={choice.id}
                id={choice.id}
                value={choice.type}
                label={t(`${eventTypeTexts[choice.type]}.radioButtonLabel`)}
                data-stats={choice.stats}
                {...form.register('eventType')}
              />
            ),
        )}
      </fieldset>
      <Divider margin={0} />
      <NewInput
        id="add-event-name"
        // oxlint-disable-next-line jsx-a11y/no-autofocus -- the name is what everybody came to enter
        autoFocus
        variant="large"
        fullWidth
        label={t(`${texts}.inputLabel`)}
        placeholder={t(`${texts}.inputPlaceholder`)}
        hint={t('common.requiredToFill')}
        state={errors.eventName && 'error'}
        maxLength={MAX_EVENT_NAME_LENGTH}
        {...form.register('eventName', { required: true, setValueAs: (text: string) => text.trim() })}
      />
      {Array.isArray(hints) && hints.length > 0 && (
        <ul className={styles.hints}>
          {hints.map((hint: string) => (
            <li key={hint} className={styles.hint}>
              <Icon of={Info} size={20} />
              {hint}
            </li>
          ))}
        </ul>
      )}
      <IconButton
        id="next-step"
        type="submit"
        variant="primary"
        size="large"
        fullWidth
        text={t(`${texts}.nextStepButtonName`)}
        disabled={!isValid || isSubmitting}
        {...nextStepMarks[type]}
      />
    </form>
  );
});

/**
 * Listed in the order in which the radio buttons appear. The value of type goes into the form as
 * it is, so it must stay one of EventType.
 */
const choices = [
  { type: EventType.Conference, id: 'check-conference', stats: 'ui_rooms_conference_dialog' },
  { type: EventType.Webinar, id: 'check-webinar', stats: 'ui_rooms_webinar_dialog' },
  { type: EventType.Autowebinar, id: 'check-autowebinar', stats: 'ui_rooms_auto_webinar_dialog' },
] as const;

/**
 * Spread onto the button by the current type. Conference and webinar share a goal and differ in
 * their stats, while an autowebinar has its own of both.
 */
const nextStepMarks = {
  [EventType.Conference]: {
    'data-stats': 'ui_rooms_create_conference_next_step',
    'data-goal': 'create_meeting_step_1',
  },
  [EventType.Webinar]: { 'data-stats': 'ui_rooms_create_webinar_next_step', 'data-goal': 'create_meeting_step_1' },
  [EventType.Autowebinar]: {
    'data-stats': 'ui_rooms_create_auto_webinar_next_step',
    'data-goal': 'create_autoweb_step_1',
  },
} as const;
