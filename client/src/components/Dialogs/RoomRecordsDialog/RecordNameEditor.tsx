/*
 * Lets a person rename a record in a small form. The form exists just while the editor is open and
 * is made anew for another record, so each opening starts from the current name. Several saves may
 * be under way at once: each sends the trimmed text to the RoomRecordsStore and, once it has
 * succeeded, shows its name unless a later one is already shown. Closing is decided apart from
 * that, so a name can be shown after the form has gone.
 */
import Check from 'lucide-react/icons/check';
import X from 'lucide-react/icons/x';
import { type FormEvent, useRef, useState } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import type { RoomRecord, RoomRecordsStore } from '#modules/Record/RoomRecordsStore.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { NewInput } from '#ui-kit/components/NewInput.tsx';
import { showErrorToast } from '#ui-kit/toasts.tsx';
import styles from './RightPanel.module.css';

interface RecordNameEditorProps {
  record: RoomRecord;
  cloudRecords: RoomRecordsStore;
  isEditorOpen: boolean;
  inputWidth: number;
  onSave(): void;
  onCancel(): void;
}

/** Lies over the name that it changes. */
export const RecordNameEditor = ({ isEditorOpen, ...props }: RecordNameEditorProps) =>
  isEditorOpen && <OpenEditor key={props.record.id} {...props} />;

const OpenEditor = ({
  record,
  cloudRecords,
  inputWidth,
  onSave,
  onCancel,
}: Omit<RecordNameEditorProps, 'isEditorOpen'>) => {
  const { t } = useTranslation();
  // Taken from the record at mounting only; a new name from outside does not disturb the typing.
  const [typed, setTyped] = useState(record.name);
  // This is what is sent and must not be empty, while typed stays as it stands in the field and
  // serves for the comparison after the answer.
  const name = typed.trim();
  // A ref, since overlapping saves must see the same counts and no redraw depends on them. If save
  // 2 is answered first, lastShown becomes 2 and save 1 stops at 1 < 2. If save 2 fails, lastShown
  // stays 0 and save 1 is still shown.
  const saves = useRef({ sent: 0, lastShown: 0 });

  const save = async (event: FormEvent<HTMLFormElement>) => {
    // Without this the browser would submit the form itself and load a page.
    event.preventDefault();
    if (!name) return;
    // Fetched before the await, because currentTarget is set just while the event is handled. The
    // element also gives the text of the moment of the answer, whereas typed is the text at the
    // time of saving.
    const field = event.currentTarget.querySelector('input')!;
    const turn = (saves.current.sent += 1);
    // A falsy answer leaves the form open for another try and does not touch lastShown.
    if (!(await cloudRecords.updateRecordName(record, name))) {
      showErrorToast(t('records.renameError'));
      return;
    }
    // The person may be correcting it, or another name by now.
    if (field.isConnected && field.value === typed) onSave();
    // The answer to a later save may have come first.
    if (turn < saves.current.lastShown) return;
    saves.current.lastShown = turn;
    cloudRecords.showRecordName(record.id, name);
  };
  return (
    <form className={styles.editor} onSubmit={(event) => void save(event)}>
      <NewInput
        id="rename"
        label={t('records.renameRecord')}
        maxLength={100}
        // oxlint-disable-next-line jsx-a11y/no-autofocus -- the person has opened it to type
        autoFocus
        value={typed}
        onChange={({ target }) => setTyped(target.value)}
        inputContainerProps={{ style: { width: inputWidth } }}
      />
      <IconButton
        id="save"
        type="submit"
        size="small"
        icon={<Icon of={Check} />}
        aria-label={t('common.save')}
        disabled={!name}
      />
      <IconButton
        id="cancel"
        size="small"
        variant="red"
        icon={<Icon of={X} />}
        aria-label={t('common.cancel2')}
        onClick={onCancel}
      />
    </form>
  );
};
