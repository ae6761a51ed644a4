/*
 * Shows a form with two fields, filled from the settings that recordBroadcast holds, and stores
 * them for the active call. Typing, pasting and leaving a field run the same validation, and its
 * result unlocks both the save and the start button. Starting is the submit of the form: it calls
 * save() first and then startSavedBroadcast, so that the broadcast runs with what has just been
 * stored. A refused save leaves the dialog open with the typed text.
 */
import ClipboardPaste from 'lucide-react/icons/clipboard-paste';
import Radio from 'lucide-react/icons/radio';
import { observer } from 'mobx-react-lite';
import { type RegisterOptions, useForm } from 'react-hook-form';
import { useTranslation } from '#locales/useTranslation.ts';
import type { RecordBroadcastSettings } from '#modules/Record/RecordBroadcast.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { logger } from '#modules/Telemetry/logger.ts';
import { Dialog } from '#ui-kit/components/Dialog.tsx';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { NewInput } from '#ui-kit/components/NewInput.tsx';
import { showErrorToast } from '#ui-kit/toasts.tsx';
import styles from './RecordBroadcastSettingsDialog.module.css';
import { startSavedBroadcast } from './startSavedBroadcast.ts';

/**
 * These names also form the translation keys and the ids of the inputs and paste buttons, so
 * renaming a setting changes those too.
 */
type Field = keyof RecordBroadcastSettings;

/** Asks where the call is to be sent on, and for the key that opens the stream there. */
export const RecordBroadcastSettingsDialog = observer(() => {
  const { t } = useTranslation();
  const { roomStore, uiStore } = useStores();
  const { recordBroadcast } = roomStore;
  const { rtmpUrl = '', rtmpSecret = '' } = recordBroadcast.savedSettings ?? {};
  // The default values are taken when the form is made: a later change of savedSettings does not
  // overwrite what is being typed. Mode 'all' validates on change and on blur.
  const form = useForm<RecordBroadcastSettings>({ mode: 'all', defaultValues: { rtmpUrl, rtmpSecret } });
  // Has to be read while rendering, since react-hook-form redraws for those parts of formState
  // that were read.
  const { errors, isValid, isSubmitting } = form.formState;

  const close = () => uiStore.setIsRecordBroadcastSettingsDialogOpen(false);
  /** Answers whether the settings are in use now. */
  const save = (values: RecordBroadcastSettings): boolean => {
    // Trimmed before the comparison, so that an address and a key that differ just in outer spaces
    // count as equal and are refused.
    const settings = { rtmpUrl: values.rtmpUrl.trim(), rtmpSecret: values.rtmpSecret.trim() };
    if (settings.rtmpUrl === settings.rtmpSecret) {
      showErrorToast(t('records.broadcast.dialog.secretError'));
      return false;
    }
    // Saving throws when it cannot be done. close() stands after this block, so that it is reached
    // just by a successful save.
    try {
      recordBroadcast.saveBroadcastSettingsForActiveCall(settings);
    } catch {
      // It has told the log that there is no call: the dialog stays open.
      return false;
    }
    close();
    return true;
  };

  // Replaces the whole text of the field with the clipboard. When reading is refused, the field
  // keeps its text and the failure goes to the log.
  const paste = async (name: Field) => {
    try {
      const text = await navigator.clipboard.readText();
      // setValue alone would neither validate nor mark the field; with these options a pasted text
      // shows its error and unlocks the buttons as a typed one does.
      form.setValue(name, text.trim(), { shouldValidate: true, shouldTouch: true, shouldDirty: true });
    } catch (error) {
      logger.warn('RecordBroadcast: clipboard read failed', { case: 'paste', error });
    }
  };
  // Gives both inputs their common props. The result of register comes last, so its name, ref and
  // handlers win over equal names above it. It reads rules, a constant declared further down, and
  // may therefore be called no earlier than in the JSX.
  const fieldProps = (name: Field, stats: StatsId) => ({
    id: `change-${name}`,
    variant: 'large' as const,
    fullWidth: true,
    label: t(`records.broadcast.dialog.${name}`),
    placeholder: t(`records.broadcast.dialog.${name}`),
    error: errors[name]?.message,
    state: errors[name] && ('error' as const),
    endInputElement: (
      <IconButton
        id={`paste-${name}`}
        size="small"
        subVariant="clear"
        icon={<Icon of={ClipboardPaste} size={20} />}
        text={t('common.paste')}
        data-stats={stats}
        onClick={() => void paste(name)}
      />
    ),
    ...form.register(name, rules),
  });
  // A text of nothing but spaces is refused as well: validate then returns the message, which
  // fieldProps shows from errors[name].
  const rules: RegisterOptions<RecordBroadcastSettings> = {
    validate: (text) => Boolean(text.trim()) || t('common.requiredToFill'),
  };

  return (
    <Dialog
      title={t('records.broadcast.dialog.title')}
      isCompact={uiStore.isCompact}
      isUseClickOutsideDisabled
      onClose={close}
    >
      <form
        className={styles.form}
        noValidate
        onSubmit={(event) =>
          void form.handleSubmit((values) => {
            // handleSubmit calls this with valid values only. The start must wait for save() to
            // answer true, because it uses the stored settings and not these values. The save
            // button goes past handleSubmit and relies on being disabled while the form is
            // invalid.
            if (save(values)) startSavedBroadcast(recordBroadcast);
          })(event)
        }
      >
        <FigmaTypography as="p" className={styles.description}>
          {t('records.broadcast.dialog.description')}
        </FigmaTypography>
        <NewInput
          {...fieldProps('rtmpUrl', 'ui_room_record_broadcast_paste_rtmp_url')}
          inputMode="url"
          autoComplete="off"
        />
        <NewInput
          {...fieldProps('rtmpSecret', 'ui_room_record_broadcast_paste_rtmp_secret')}
          type="password"
          autoComplete="one-time-code"
        />
        <div className={styles.buttons}>
          <IconButton
            id="record-broadcast-settings-dialog-save"
            variant="primary"
            size="large"
            fullWidth
            text={t('common.save')}
            disabled={!isValid || isSubmitting}
            data-stats="ui_room_record_broadcast_settings_save"
            onClick={() => save(form.getValues())}
          />
          <IconButton
            id="record-broadcast-settings-dialog-start"
            type="submit"
            variant="primary"
            size="large"
            fullWidth
            text={t('records.broadcast.dialog.start')}
            iconAtEnd={<Icon of={Radio} />}
            disabled={!isValid || isSubmitting || recordBroadcast.isBusy}
            data-stats="ui_room_record_broadcast_settings_start"
          />
          <IconButton
            id="record-broadcast-settings-dialog-cancel"
            size="large"
            fullWidth
            text={t('common.cancel2')}
            data-stats="ui_room_record_broadcast_settings_cancel"
            onClick={close}
          />
        </div>
      </form>
    </Dialog>
  );
});
