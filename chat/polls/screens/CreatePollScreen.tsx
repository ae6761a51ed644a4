/*
 * Lets a moderator write a poll and sends it to the server. PollForm owns the whole form value and
 * passes it with its setter to KindChoice and OptionFields, which answer each change with a new
 * copy. The fault is worked out anew on each render, so the message and the submit button follow
 * the typing without any state of their own. On submit the values are turned into request fields,
 * the created poll is put into the channel, and the screen goes back.
 */
import { observer } from 'mobx-react-lite';
import { type ComponentType, type FormEvent, useState } from 'react';
import { Checkbox } from '#ui-kit/components/Checkbox.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { RadioButton } from '#ui-kit/components/RadioButton.tsx';
import { chatLogger } from '../../ChatLogger.ts';
import type { Channel } from '../../models/Channel.ts';
import { useChatRoot } from '../../models/Root.ts';
import { useChatTexts } from '../../texts/ChatTexts.tsx';
import { ChatIconButton } from '../../theme/ChatIconButton.tsx';
import { ChatTextField } from '../../theme/ChatTextField.tsx';
import { ChatColor } from '../../theme/colors.ts';
import { type ChatIconProps, RemoveSquareIcon } from '../../theme/icons.tsx';
import {
  MultipleAnswerIllustration,
  OneAnswerIllustration,
  OpenEndedAnswerIllustration,
} from '../../theme/illustrations.tsx';
import { requestPollCreate } from '../pollRequests.ts';
import styles from './PollForm.module.css';
import {
  MAX_OPTION_LENGTH,
  MAX_OPTIONS,
  MAX_QUESTION_LENGTH,
  MIN_OPTIONS,
  newPollForm,
  type PollFormValues,
  removeOption,
  toPollFields,
  validatePollForm,
} from './pollForm.ts';
import { PollScreen } from './PollScreen.tsx';
import screen from './PollScreen.module.css';

/** Where a moderator writes a poll. */
export const CreatePollScreen = observer(() => {
  const { currentChannel } = useChatRoot();
  const { t } = useChatTexts();
  // Without a channel there is nowhere to put the poll, so nothing is drawn. Past this line
  // PollForm can rely on having one.
  if (!currentChannel) return null;
  return (
    <PollScreen title={t('createPoll')}>
      <PollForm channel={currentChannel} />
    </PollScreen>
  );
});

/**
 * Holds three pieces of state: the form value, the choice between one and several responses, and
 * whether a request is under way. The number of responses is not part of the form value and goes
 * to toPollFields as a separate argument.
 */
const PollForm = ({ channel }: { channel: Channel }) => {
  const { ui } = useChatRoot();
  const { t } = useChatTexts();
  // The starting value is a constant shared with KindChoice, so it must not be changed in place.
  // The setters here and in the parts below spread it into a new object instead.
  const [form, setForm] = useState(newPollForm);
  const [isMultiselect, setMultiselect] = useState(false);
  const [isSending, setSending] = useState(false);
  const { withAnswer, isOpenEnded, question, options } = form;
  // Either nothing or a list of arguments for t, a text key first, which is why it is spread into
  // the call further down. Any fault also disables the submit button.
  const fault = validatePollForm(form);

  const submit = async (event: FormEvent<HTMLFormElement>) => {
    // Without this the browser would submit the form itself and load a page, ending the chat's
    // state before the request is done.
    event.preventDefault();
    setSending(true);
    // Read before the first await, because currentTarget is only set while the event is being
    // handled and would be null after it.
    const { currentTarget: sent } = event;
    try {
      channel.upsertPoll(await requestPollCreate(toPollFields(form, isMultiselect), channel.id));
      // Another poll may be in the making by then.
      if (sent.isConnected) ui.back();
    } catch (error) {
      chatLogger.error('Failed to create poll', { case: 'PollForm', error });
      // The flag falls only on failure, which makes the form usable again with its contents kept.
      // After a success it stays inert, so the same poll can't be sent twice while the screen is
      // going away.
      setSending(false);
    }
  };

  // The inert attribute keeps clicks and focus out of the whole form while it is being sent, so
  // the fields can't drift from what was submitted.
  return (
    <form className={styles.form} inert={isSending} onSubmit={(event) => void submit(event)}>
      <KindChoice form={form} setForm={setForm} />
      <label className={styles.field}>
        {t('pollQuestion')}
        <ChatTextField
          multiline
          rows={5}
          maxLength={MAX_QUESTION_LENGTH}
          placeholder={t('enterYourQuestion')}
          value={question}
          onChange={(text) => setForm({ ...form, question: text })}
        />
        <span className={styles.counter}>
          {question.length}/{MAX_QUESTION_LENGTH}
        </span>
      </label>
      {!withAnswer && !isOpenEnded && options.length > MIN_OPTIONS && (
        <fieldset className={styles.field}>
          <legend>{t('numberOfResponses.title')}</legend>
          <div className={styles.choices}>
            <RadioButton
              name="poll-responses"
              label={t('numberOfResponses.one')}
              checked={!isMultiselect}
              onChange={() => setMultiselect(false)}
            />
            <RadioButton
              name="poll-responses"
              label={t('numberOfResponses.several')}
              checked={isMultiselect}
              onChange={() => setMultiselect(true)}
            />
          </div>
        </fieldset>
      )}
      {!isOpenEnded && <OptionFields form={form} setForm={setForm} />}
      {fault && <div className={styles.fault}>{t(...fault)}</div>}
      <IconButton
        type="submit"
        variant="primary"
        size="large"
        fullWidth
        text={t('createPoll')}
        disabled={Boolean(fault) || isSending}
      />
    </form>
  );
};

/**
 * The parts are controlled: they get the whole form and must hand back a whole form, copying the
 * fields they don't touch. A setter call built from an older form would undo later edits.
 */
interface FormPartProps {
  form: PollFormValues;
  setForm(form: PollFormValues): void;
}

/**
 * A kind is known by its pair of flags, and no two rows share the same pair. The texts are keys
 * for t; the const assertion keeps them as literals, so that t can check them.
 */
const kinds = [
  { text: 'poll', Illustration: MultipleAnswerIllustration, withAnswer: false, isOpenEnded: false },
  { text: 'test', Illustration: OneAnswerIllustration, withAnswer: true, isOpenEnded: false },
  { text: 'pollOpenEnded', Illustration: OpenEndedAnswerIllustration, withAnswer: false, isOpenEnded: true },
] as const satisfies { text: string; Illustration: ComponentType<ChatIconProps>; [flag: string]: unknown }[];

/** Another kind begins an empty form. */
const KindChoice = ({ form, setForm }: FormPartProps) => {
  const { t } = useChatTexts();
  const isChosen = (withAnswer: boolean, isOpenEnded: boolean) =>
    form.withAnswer === withAnswer && form.isOpenEnded === isOpenEnded;
  return (
    <div className={styles.field}>
      {t('selectPollType')}
      <div className={styles.kinds}>
        {kinds.map(({ text, Illustration, withAnswer, isOpenEnded }) => (
          <button
            key={text}
            type="button"
            aria-pressed={isChosen(withAnswer, isOpenEnded)}
            className={styles.kind}
            onClick={({ currentTarget }) => {
              // A click on the kind already chosen must not wipe what has been typed. Another kind
              // starts from newPollForm, so the question is emptied along with the options and
              // their marks.
              if (!isChosen(withAnswer, isOpenEnded)) setForm({ ...newPollForm, withAnswer, isOpenEnded });
              // Brings a kind that is partly out of sight into view; with 'nearest' nothing moves
              // when it is already fully visible.
              currentTarget.scrollIntoView({ behavior: 'smooth', block: 'nearest', inline: 'nearest' });
            }}
          >
            <Illustration fill={isChosen(withAnswer, isOpenEnded) ? ChatColor.ACCENT_BASE : undefined} />
            {t(text)}
          </button>
        ))}
      </div>
    </div>
  );
};

/** The options, each with the mark of a right answer. */
const OptionFields = ({ form, setForm }: FormPartProps) => {
  const { t } = useChatTexts();
  const { withAnswer, options, validOptions } = form;
  // The control matches the rule in mark: radio buttons for a test, where one mark replaces
  // another, and checkboxes otherwise, where marks are independent.
  const Mark = withAnswer ? RadioButton : Checkbox;
  // Flags are rebuilt from the options, because validOptions may be shorter: adding an option
  // doesn't extend it. In a test with three options and the third marked, marking the first clears
  // all to [false, false, false] and then gives [true, false, false]. Outside a test, [true] with
  // three options is filled up to [true, false, false], and marking the third gives [true, false,
  // true].
  const mark = (marked: number, isValid: boolean) => {
    // A test has one right answer.
    const flags = options.map((_, index) => !withAnswer && Boolean(validOptions[index]));
    // The with method throws a RangeError for an index beyond the end, so the flags must be as
    // long as the options by now. It returns a copy and leaves the old form as it was.
    setForm({ ...form, validOptions: flags.with(marked, isValid) });
  };
  return (
    <fieldset className={styles.field}>
      <legend>{t('pollOptions')}</legend>
      {options.map((option, index) => (
        // oxlint-disable-next-line react/no-array-index-key -- options have nothing else that tells them apart
        <div key={index} className={styles.option}>
          <Mark
            name="poll-right-answer"
            aria-label={option || t('enterOption')}
            checked={Boolean(validOptions[index])}
            onChange={({ target }) => mark(index, target.checked)}
          />
          <ChatTextField
            fullWidth
            maxLength={MAX_OPTION_LENGTH}
            placeholder={t('enterOption')}
            value={option}
            onChange={(text) => setForm({ ...form, options: options.with(index, text) })}
            rightIcon={
              options.length > MIN_OPTIONS && (
                <ChatIconButton
                  variant="transparent"
                  aria-label={t('delete')}
                  className={styles.remove}
                  onClick={() => setForm(removeOption(form, index))}
                >
                  <RemoveSquareIcon />
                </ChatIconButton>
              )
            }
          />
        </div>
      ))}
      {options.length < MAX_OPTIONS && (
        <span className={styles.hint}>{t('addOptionsNumber', { number: MAX_OPTIONS - options.length })}</span>
      )}
      <button
        type="button"
        disabled={options.length >= MAX_OPTIONS}
        className={screen.link}
        onClick={() => setForm({ ...form, options: [...options, ''] })}
      >
        {t('addOption')}
      </button>
    </fieldset>
  );
};
