/*
 * Lets the owner switch on a redirect after the call and edit its address. The switch and the
 * address are separate form fields, and useRedirectEditor ties them together and adds an editing
 * mode with its own Save and Cancel. Typing writes into the form at once; Save here only marks the
 * address as the one Cancel returns to. The room itself is stored when the whole form is
 * submitted.
 */
import SquarePen from 'lucide-react/icons/square-pen';
import { useEffect, useState } from 'react';
import { useController, useFormContext, useWatch } from 'react-hook-form';
import { useTranslation } from '#locales/useTranslation.ts';
import { Divider } from '#ui-kit/components/Divider.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { NewInput } from '#ui-kit/components/NewInput.tsx';
import { type EventSettingsFormValues, validateRedirectUrl } from '../eventSettings.ts';
import { PanelView, type SectionProps } from './PanelView.tsx';
import styles from './sections.module.css';
import { SettingToggle } from './Setting.tsx';

/** Where people are led after the call. */
export const EndCallSettings = ({ onClose }: SectionProps) => {
  const { t } = useTranslation();
  const isRedirectOn = useWatch<EventSettingsFormValues, 'isRedirectOn'>({ name: 'isRedirectOn' });
  // Called here and not in RedirectLink, which disappears when the switch goes off: the field, its
  // rule and the kept address outlive that.
  const editor = useRedirectEditor(isRedirectOn);
  return (
    <PanelView title={t('events.dialog.endCall.title')} onClose={onClose}>
      <SettingToggle
        id="toggle-redirect-url"
        name="isRedirectOn"
        label={t('events.dialog.endCall.toggleLabel')}
        hints={[t('events.dialog.endCall.toggleHint')]}
        data-stats="ui_rooms_url_redirect_state"
      >
        {isRedirectOn && <RedirectLink {...editor} />}
      </SettingToggle>
    </PanelView>
  );
};

/**
 * The onChange that trims has to follow the spread of field, or the field's own handler would
 * replace it and spaces would be stored.
 */
const RedirectLink = ({ field, error, isValid, isEditing, edit, save, cancel }: RedirectEditor) => {
  const { t } = useTranslation();
  return (
    <div className={styles.link}>
      <NewInput
        id="redirect-url"
        variant="large"
        fullWidth
        inputMode="url"
        autoComplete="off"
        label={t('events.dialog.endCall.inputLabel')}
        placeholder={t('events.dialog.endCall.placeholder')}
        error={error}
        state={error ? 'error' : undefined}
        disabled={!isEditing}
        showClearButton={isEditing}
        onClear={() => field.onChange('')}
        {...field}
        onChange={(event) => field.onChange(event.target.value.trim())}
        onKeyDown={(event) => {
          if (event.key !== 'Enter') return;
          // It would save all the settings.
          event.preventDefault();
          // Enter gets here even when the Save button is disabled, which is why save checks the
          // validity itself.
          save();
        }}
      />
      <Divider margin={0} />
      <div className={styles.linkButtons}>
        {isEditing ? (
          <>
            <IconButton id="cancel-editing" size="small" text={t('common.cancel2')} onClick={cancel} />
            <IconButton
              id="save-url"
              size="small"
              variant={isValid ? 'primary' : 'secondary'}
              text={t('common.save')}
              disabled={!isValid}
              onClick={save}
            />
          </>
        ) : (
          <IconButton
            id="edit-url"
            size="small"
            icon={<Icon of={SquarePen} />}
            text={t('common.edit2')}
            onClick={edit}
          />
        )}
      </div>
    </div>
  );
};

type RedirectEditor = ReturnType<typeof useRedirectEditor>;

/**
 * What is typed counts at once, as the name of the event does; without an address nobody is led anywhere. "Cancel"
 * brings back what stood here before.
 */
function useRedirectEditor(isRedirectOn: boolean) {
  const { setValue, trigger } = useFormContext<EventSettingsFormValues>();
  // The form's rule is milder than the check below: with the switch off, or with no address, it
  // passes, so an unfinished redirect does not block saving the event.
  const { field } = useController<EventSettingsFormValues, 'redirectUrl'>({
    name: 'redirectUrl',
    rules: { validate: (url, { isRedirectOn }) => !isRedirectOn || !url || validateRedirectUrl(url) },
  });
  // oxlint-disable-next-line react/exhaustive-effect-dependencies -- the switch decides whether the address counts
  useEffect(() => void trigger('redirectUrl'), [isRedirectOn, trigger]);
  // The form holds null for no address, but a controlled input needs a string.
  const url = field.value ?? '';
  // Stricter than the form's rule: an empty text gives the required message and disables this
  // editor's Save, though the form as a whole may still be submitted.
  const validity = validateRedirectUrl(url);
  const isValid = validity === true;
  // The address that Cancel restores. It starts as the one in the form when the section opens, if
  // valid, and afterwards changes only through save.
  const [keptUrl, keepUrl] = useState(isValid ? url : '');
  const [isEditWanted, setEditWanted] = useState(false);

  return {
    field: { ...field, value: url },
    error: isValid ? undefined : validity,
    isValid,
    // Without an address there is nothing to show yet.
    isEditing: isEditWanted || !keptUrl,
    edit: () => setEditWanted(true),
    save() {
      if (!isValid) return;
      keepUrl(url);
      setEditWanted(false);
    },
    // With a kept address, the text returns to it and the switch stays on. With none, say after
    // switching on, typing "thanks" and cancelling, the switch goes off and the address becomes
    // null.
    cancel() {
      setEditWanted(false);
      if (!keptUrl) setValue('isRedirectOn', false, { shouldDirty: true });
      // Validating again removes the error that the discarded text may have left.
      setValue('redirectUrl', keptUrl || null, { shouldDirty: true, shouldValidate: true });
    },
  };
}
