/*
 * Draws the form for the name of a playback and the fields its viewers fill in. It holds no values
 * of its own: what is typed or ticked goes to the form object it is given, and as an observer it
 * draws again when that object changes. When it goes away it closes the form, and an error that
 * comes out by then is left to the late error toast.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useEffectEvent } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import type { PlaybackSettingsForm } from '#modules/Event/PlaybackSettingsForm.ts';
import { Checkbox } from '#ui-kit/components/Checkbox.tsx';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { Input } from '#ui-kit/components/Input.tsx';
import { InputMessage } from '#ui-kit/components/InputMessage.tsx';
import { Toggle } from '#ui-kit/components/Toggle.tsx';
import { usePlaybackEditor } from './editorContext.ts';
import styles from './PlaybackEditor.module.css';
import { useLateErrorToast } from './useLateErrorToast.ts';

/** The name, and what viewers are asked for. It saves itself. */
export const PlaybackCommonSettings = observer(({ form }: { form: PlaybackSettingsForm }) => {
  const { t } = useTranslation();
  const editor = usePlaybackEditor();
  // Has to be read during the render, or the observer would not follow the changes. An empty name
  // is shown as typed, with the input marked wrong and the message no longer a mere hint.
  const { name, fields } = form;
  // As an effect event it calls the function of the latest render, and the effect below needs no
  // dependency on it. Otherwise a new function could run the cleanup, and close the form, while
  // the person is still typing.
  const tellLateError = useEffectEvent(useLateErrorToast(editor));
  // The effect does nothing but return its cleanup, which runs on unmount or for another form. The
  // error is told only after `close` has settled. The form itself lives on in the parent and is
  // used again when the tab comes back, so closing must not make it unusable.
  useEffect(() => () => void form.close().then(() => tellLateError()), [form]);

  // Each change hands over just the key that was touched. Unticking a field locks its toggle for
  // being required, but nothing here clears that setting; a missing one counts as not required.
  return (
    <div className={styles.settings}>
      <FigmaTypography size="h3" as="h2">
        {t('admin.playbackEdit.commonSettings')}
      </FigmaTypography>
      <Input
        id="change-playback-name"
        fullWidth
        required
        // oxlint-disable-next-line jsx-a11y/no-autofocus -- who opens these settings comes for the name
        autoFocus
        label={t('admin.playbackEdit.inputNameLabel')}
        placeholder={t('admin.playbackEdit.inputNamePlaceholder')}
        hasError={!name}
        value={name}
        onChange={({ target }) => form.setName(target.value)}
      >
        <InputMessage isHint={Boolean(name)}>{t('common.requiredToFill')}</InputMessage>
      </Input>
      <fieldset className={styles.fields}>
        <legend>{t('admin.playbackEdit.enteringFields')}</legend>
        {fields.map((field) => (
          <div key={field.slug} className={styles.field}>
            <Checkbox
              id={field.slug}
              label={t(`admin.classrooms.${field.slug}`)}
              checked={field.enabled}
              onChange={({ target }) => form.changeField(field.slug, { enabled: target.checked })}
            />
            <Toggle
              id={`${field.slug}-required`}
              label={t('common.required')}
              labelPosition="left"
              checked={field.required ?? false}
              disabled={!field.enabled}
              onChange={({ target }) => form.changeField(field.slug, { required: target.checked })}
            />
          </div>
        ))}
      </fieldset>
    </div>
  );
});
