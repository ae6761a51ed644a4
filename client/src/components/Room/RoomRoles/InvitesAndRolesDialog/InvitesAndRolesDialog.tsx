/*
 * Switches between the list of a room's links and the form for one of them. `linkToEdit` decides:
 * null shows the list, a link shows the form, inside the same dialog on a wide screen and in a
 * sheet from the bottom on a compact one. The parts below get the links store and this state
 * through the context, and ask for a change of view by setting `linkToEdit`. Whether the whole
 * dialog is open is up to the links store.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useEffectEvent, useState } from 'react';
import { useObserved } from '#hooks/useObserved.ts';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { Dialog } from '#ui-kit/components/Dialog.tsx';
import { DialogFromBottom } from '#ui-kit/components/DialogFromBottom.tsx';
import { showErrorToast } from '#ui-kit/toasts.tsx';
import { EditParticipantRoleLink } from './EditParticipantRoleLink/EditParticipantRoleLink.tsx';
import styles from './InvitesAndRolesDialog.module.css';
import { InvitesAndRolesProvider, type LinkToEdit } from './InvitesAndRolesContext.ts';
import { ParticipantRoleLinks } from './ParticipantRoleLinks/ParticipantRoleLinks.tsx';

/** The links by which people enter a room under a name and with a role; of a room in the list of the space, or of this one. */
export const InvitesAndRolesDialog = observer(({ inSpace = false }: { inSpace?: boolean }) => {
  const { t } = useTranslation();
  const { roomStore, spaceStore, uiStore } = useStores();
  const { isCompact } = uiStore;
  // Everything below, the context included, uses the one store picked here, so the parts needn't
  // know whose room they show.
  const { accessLinks } = inSpace ? spaceStore : roomStore;
  const [linkToEdit, setLinkToEdit] = useState<LinkToEdit | null>(null);
  const [isListShown, setListShown] = useState(true);

  // As an effect event it reads the current `accessLinks` without being a dependency, so the
  // effect can keep an empty list and fetch on mount only. `void` drops the promise, which React
  // would otherwise get as the effect's cleanup.
  const fetchLinks = useEffectEvent(() => void accessLinks.fetchAccessLinks());
  useEffect(() => fetchLinks(), []);
  useObserved(
    () => accessLinks.error,
    (error) => {
      // The observed value may also change to no error, as when `resetError` below clears it;
      // there is nothing to show then.
      if (!error) return;
      showErrorToast(t(error.errorTextKey), { toastId: 'accessLinksError' });
      accessLinks.resetError();
    },
    { atOnce: true },
  );

  const title = t(linkToEdit ? titles[isNewLink(linkToEdit) ? 'creating' : 'editing'] : titles.list);
  // Closing goes back one level: from the form to the list, and from the list out of the dialog.
  const close = () => (linkToEdit ? setLinkToEdit(null) : accessLinks.closeDialog());
  const form = linkToEdit && <EditParticipantRoleLink link={linkToEdit} />;
  // On a wide screen the form takes the place of the list, which is hidden but stays mounted. On a
  // compact one this is false, so the list stays visible and the form goes to the sheet.
  const isFormInDialog = Boolean(form) && !isCompact;
  return (
    <InvitesAndRolesProvider
      value={{
        accessLinks,
        linkToEdit,
        setLinkToEdit,
        copyLinkToClipboard: (linkId) => accessLinks.copyLinkToClipboard(linkId),
        isListShown,
        toggleListVisibility: () => setListShown(!isListShown),
      }}
    >
      <Dialog
        title={title}
        onClose={close}
        isCompact={isCompact}
        withNewHeader
        hasBackButton={false}
        isUseClickOutsideDisabled
        className={isCompact ? styles.page : ''}
      >
        {/* It stays beside the form: with what is searched for, and where it was scrolled to. */}
        <div className={`${styles.content} ${styles.list}`} hidden={isFormInDialog}>
          <ParticipantRoleLinks />
        </div>
        {isFormInDialog && <div className={styles.content}>{form}</div>}
      </Dialog>
      {isCompact && (
        <DialogFromBottom
          title={title}
          isVisible={Boolean(form)}
          showSwipeIndicator
          topOffset={32}
          onClose={() => setLinkToEdit(null)}
        >
          {form}
        </DialogFromBottom>
      )}
    </InvitesAndRolesProvider>
  );
});

/**
 * Keys for `t`, not finished texts. `as const` keeps them as literal types instead of plain
 * strings.
 */
const titles = {
  list: 'usersRoles.invitesAndRoles',
  creating: 'usersRoles.participantLinkWithRoleCreating',
  editing: 'usersRoles.participantLinkWithRoleEditing',
} as const;

/** Every link that was ever saved has a name. */
const isNewLink = ({ name }: LinkToEdit) => !name;
