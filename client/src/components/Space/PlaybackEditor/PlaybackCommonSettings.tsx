import { useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import type { JoinField } from '#modules/Api/records.ts';
import { Checkbox } from '#ui-kit/components/Checkbox.tsx';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { Input } from '#ui-kit/components/Input.tsx';
import { InputMessage } from '#ui-kit/components/InputMessage.tsx';
import { Toggle } from '#ui-kit/components/Toggle.tsx';
import { usePlaybackEditor } from './editorContext.ts';
import styles from './PlaybackEditor.module.css';

/** The name, and what viewers are asked for. It saves itself. */
export const PlaybackCommonSettings = () => {
  const { t } = useTranslation();
  const editor = usePlaybackEditor();
  const [name, setName] = useState(editor.playback!.name);
  const [fields, setFields] = useState(() =>
    editor.normalizeJoinSettings(editor.playback!.joinSettings.fields),
  );
  useAutoSave({ name, fields });

  const change = (changed: JoinField, change: Partial<JoinField>) =>
    setFields(fields.map((field) => (field === changed ? { ...field, ...change } : field)));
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
        onChange={({ target }) => setName(target.value)}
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
              onChange={({ target }) => change(field, { enabled: target.checked })}
            />
            <Toggle
              id={`${field.slug}-required`}
              label={t('common.required')}
              labelPosition="left"
              checked={field.required ?? false}
              disabled={!field.enabled}
              onChange={({ target }) => change(field, { required: target.checked })}
            />
          </div>
        ))}
      </fieldset>
    </div>
  );
};

const SAVE_DELAY_MS = 700;

/** Saves a moment after the last change; one that still waits when the person leaves is saved then. */
function useAutoSave({ name, fields }: { name: string; fields: JoinField[] }) {
  const editor = usePlaybackEditor();
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);

  const save = useEffectEvent(() => {
    timer.current = undefined;
    void editor.savePlayback({ name, joinSettingsFields: fields });
  });
  useEffect(() => {
    clearTimeout(timer.current);
    timer.current = name ? setTimeout(() => save(), SAVE_DELAY_MS) : undefined;
    // oxlint-disable-next-line react/exhaustive-effect-dependencies -- every change begins the wait anew
  }, [name, fields]);

  // Before the page around it gives the editor up.
  useLayoutEffect(
    () => () => {
      if (!timer.current) return;
      clearTimeout(timer.current);
      save();
    },
    [],
  );
}
