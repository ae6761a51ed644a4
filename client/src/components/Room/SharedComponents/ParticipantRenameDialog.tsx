/*
 * Shows one form for a new name, in a sheet from below on compact screens and in an ordinary
 * dialog elsewhere. The peer and both reference names are fixed when the component mounts, and
 * only the typed text and the busy flag change after that. Submitting sends the trimmed name
 * through the call's moderation, waits for it, and then closes by clearing the peer id in the UI
 * store.
 */
import RotateCcw from 'lucide-react/icons/rotate-ccw';
import { observer } from 'mobx-react-lite';
import { type FormEvent, useState } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { Dialog } from '#ui-kit/components/Dialog.tsx';
import { DialogFromBottom } from '#ui-kit/components/DialogFromBottom.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { NewInput } from '#ui-kit/components/NewInput.tsx';
import styles from './ParticipantRenameDialog.module.css';

/**
 * Both limits are inclusive and hold for the name without the spaces around it.
 */
const MIN_LENGTH = 2;
const MAX_LENGTH = 100;

/** Lets a moderator give somebody another name for this meeting. */
export const ParticipantRenameDialog = observer(({ peerId }: { peerId: string }) => {
  const { t } = useTranslation();
  const { roomStore, uiStore } = useStores();
  // State with no setter keeps the peer found at first, even if the list changes while somebody
  // types. Another peer therefore needs a new mount, which the key set by SharedComponents brings
  // about.
  const [peer] = useState(() => roomStore.participantPeers.find((other) => other.peerId === peerId));
  const [currentName] = useState(peer?.name ?? '');
  // Without an original name the current one stands in, so the reset button appears only once the
  // text differs from it.
  const [originalName] = useState(peer?.appData.originalName ?? currentName);
  const [name, setName] = useState(currentName);
  const [isBusy, setBusy] = useState(false);

  const close = () => uiStore.resetParticipantRenameDialogPeerId();
  const isValid = isNewName(name, currentName);

  const rename = async (event: FormEvent) => {
    // Keeps the browser from submitting the form itself, which would load the page anew.
    event.preventDefault();
    // The disabled button is not the only guard: a peer that wasn't found, an unfit name or a
    // second submit during the request ends here.
    if (!peer || !isValid || isBusy) return;
    setBusy(true);
    // Trimmed again because Enter submits while the field still has the focus, before onBlur has
    // trimmed the text.
    await roomStore.roomCall?.moderation.renamePeer(peer, name.trim());
    setBusy(false);
    close();
  };

  const form = (
    <form className={uiStore.isCompact ? styles.sheet : styles.form} onSubmit={(event) => void rename(event)}>
      <NewInput
        id="participant-rename"
        label={t('participantRename.name')}
        placeholder={t('participantRename.placeholder')}
        hint={t('participantRename.hint')}
        autoComplete="off"
        // oxlint-disable-next-line jsx-a11y/no-autofocus -- the person has opened it to type
        autoFocus
        fullWidth
        showClearButton
        disabled={isBusy}
        value={name}
        onChange={({ target }) => setName(target.value)}
        onClear={() => setName('')}
        onBlur={() => setName(name.trim())}
        asideControls={
          name !== originalName && (
            <IconButton
              id="participant-rename-reset"
              size="small"
              icon={<Icon of={RotateCcw} />}
              tooltip={t('participantRename.resetNameHint')}
              disabled={isBusy}
              onClick={() => setName(originalName)}
            />
          )
        }
      />
      <div className={styles.buttons}>
        <IconButton id="participant-rename-cancel" text={t('common.cancel')} disabled={isBusy} onClick={close} />
        <IconButton
          id="participant-rename-submit"
          type="submit"
          variant="primary"
          text={t('common.rename')}
          disabled={isBusy || !isValid}
        />
      </div>
    </form>
  );

  const title = t('participantRename.title');
  return uiStore.isCompact ? (
    <DialogFromBottom title={title} isVisible onClose={close}>
      {form}
    </DialogFromBottom>
  ) : (
    <Dialog title={title} onClose={close}>
      {form}
    </Dialog>
  );
});

/** Spaces around a name don't count. */
function isNewName(text: string, currentName: string): boolean {
  // If the current name is "Anna", then " Anna " is not new, "A" is too short and "Anna B" is
  // fine.
  const name = text.trim();
  return name !== currentName && name.length >= MIN_LENGTH && name.length <= MAX_LENGTH;
}
