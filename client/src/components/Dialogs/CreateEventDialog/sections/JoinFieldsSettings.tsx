/*
 * Lists the questions put to people before they join, each with a checkbox for asking it and a
 * switch for making it required. The list comes from the form's joinSettings, and each row edits
 * its own entry there through a path with its index.
 */
import { useController, useWatch } from 'react-hook-form';
import { useTranslation } from '#locales/useTranslation.ts';
import type { JoinField } from '#modules/Api/records.ts';
import { Checkbox } from '#ui-kit/components/Checkbox.tsx';
import { Toggle } from '#ui-kit/components/Toggle.tsx';
import type { EventSettingsFormValues } from '../eventSettings.ts';
import { EventType } from '../eventTypes.ts';
import { PanelView, type SectionProps } from './PanelView.tsx';
import styles from './sections.module.css';
import { Hint } from './Setting.tsx';

/** What people are asked for before they join. */
export const JoinFieldsSettings = ({ event, onClose }: SectionProps) => {
  const { t } = useTranslation();
  // Subscribes to the list, so the rows follow changes made to it in the form.
  const fields = useWatch<EventSettingsFormValues, 'joinSettings.fields'>({ name: 'joinSettings.fields' });
  return (
    <PanelView title={t('events.dialog.joinFields.title')} onClose={onClose}>
      {fields.map((field, index) =>
        knownTypes.has(field.type) ? (
          <GenericField key={field.slug} field={field} index={index} isWebinar={event === EventType.Webinar} />
        ) : (
          <p key={field.slug}>Unknown field: {field.type}</p>
        ),
      )}
    </PanelView>
  );
};

/**
 * Fields of other types get a line of text in place of controls. They stay in the form and are
 * sent back unchanged with the rest.
 */
const knownTypes = new Set(['text', 'email', 'phone']);

/**
 * Keyed by slug, while the check above goes by type. A new slug needs a title here and a hint text
 * whose key ends in its name plus FieldHint.
 */
const joinFieldTitleKeys = {
  userName: 'admin.classrooms.userName',
  email: 'admin.classrooms.email',
  phone: 'admin.classrooms.phone',
} as const;

interface GenericFieldProps {
  field: JoinField;
  /**
   * The position in the form's own array. It becomes part of the path, as in
   * joinSettings.fields.2.enabled, so filtering the list before numbering it would make rows edit
   * the wrong entries.
   */
  index: number;
  isWebinar: boolean;
}

const GenericField = ({ field: { slug }, index, isWebinar }: GenericFieldProps) => {
  const { t } = useTranslation();
  const { field: enabled } = useController<EventSettingsFormValues, `joinSettings.fields.${number}.enabled`>({
    name: `joinSettings.fields.${index}.enabled`,
  });
  const { field: required } = useController<EventSettingsFormValues, `joinSettings.fields.${number}.required`>({
    name: `joinSettings.fields.${index}.required`,
  });
  // Everybody has a name.
  const isFixed = slug === 'userName';
  // The name counts as asked whatever is stored, and its checkbox is locked. Its required switch
  // still works.
  const isAsked = isFixed || enabled.value;
  const stats = `ui_rooms_${isWebinar ? 'webinar' : 'conference'}_${slug}` as const;
  // Unticking a field disables its required switch but leaves that value alone, so ticking it
  // again brings the earlier choice back. A missing required value is shown as off.
  return (
    <div className={styles.setting}>
      <div className={styles.joinField}>
        <Checkbox
          id={slug}
          label={t(joinFieldTitleKeys[slug])}
          checked={isAsked}
          disabled={isFixed}
          onChange={enabled.onChange}
          onBlur={enabled.onBlur}
          data-stats={`${stats}_state`}
        />
        <Toggle
          id={`${slug}-required`}
          label={t('common.required')}
          labelPosition="left"
          checked={Boolean(required.value)}
          disabled={!isAsked}
          onChange={required.onChange}
          onBlur={required.onBlur}
          data-stats={`${stats}_required_state`}
        />
      </div>
      <Hint>{t(`events.dialog.joinFields.${slug}FieldHint`)}</Hint>
    </div>
  );
};
