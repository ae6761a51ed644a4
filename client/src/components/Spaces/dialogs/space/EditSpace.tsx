/*
 * Shows the settings dialog of a space and keeps what is entered in a local copy until the form is
 * submitted. The fields and the logo uploader both write into that copy, and the save hook
 * compares it with the space as it was given. Deleting goes through a confirmation and a hook of
 * its own. The dialog can be hidden by a style while it stays mounted, which keeps the copy and a
 * running upload alive.
 */
import Trash2 from 'lucide-react/icons/trash-2';
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import type { SpaceInfo } from '#modules/Api/records.ts';
import { SpaceRole } from '#shared/roles.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { spacesListStore } from '#modules/Space/SpacesListStore.ts';
import { useConfirmation } from '#ui-kit/components/ConfirmDialog.tsx';
import { Dialog, DialogCloseReason } from '#ui-kit/components/Dialog.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { NewInput } from '#ui-kit/components/NewInput.tsx';
import { Tab, Tabs } from '#ui-kit/components/Tabs.tsx';
import { TextArea } from '#ui-kit/components/TextArea.tsx';
import styles from './EditSpace.module.css';
import { SpaceImageWithUploader } from './SpaceImageWithUploader.tsx';
import { useDeleteSpace } from './useDeleteSpace.ts';
import { useSaveSpace } from './useSaveSpace.ts';

interface EditSpaceProps {
  /**
   * An empty id means a space that is still to be made. It changes the labels and the statistics
   * names, and removes the delete button.
   */
  space: SpaceInfo;
  /** What the list of spaces behind the dialog is searched for. */
  filter?: string;
}

/** Makes a space, or changes its name, description and logo. Its owner deletes it here. */
export const EditSpace = observer(({ space, filter }: EditSpaceProps) => {
  const { t } = useTranslation();
  const { uiStore } = useStores();
  const { getConfirmation } = useConfirmation();
  // The initial value is read on the first render only, so a different space needs a fresh mount
  // to fill the form. The untouched prop stays at hand as the state to compare with.
  const [edited, setEdited] = useState(space);
  // Set by the logo uploader. The save button stays disabled while it is true, since the copy does
  // not hold the new address yet and a save would send the previous logo.
  const [isLogoUploading, setLogoUploading] = useState(false);
  // Both hooks get the filter because they fetch the list again afterwards, and it should still
  // match the search behind the dialog.
  const { isSaving, save } = useSaveSpace(space, filter);
  const { isDeleting, deleteSpace } = useDeleteSpace(space.id, filter);

  // Merges into the latest copy and not into the one of this render. A logo address that arrives
  // after an upload would otherwise bring back the name as it was when the upload began.
  const change = (fields: Partial<SpaceInfo>) => setEdited((previous) => ({ ...previous, ...fields }));
  const isNew = !space.id;
  // Nothing is deleted at this point: the request starts when the person accepts the warning.
  const askToDelete = () =>
    getConfirmation({
      type: 'warn',
      title: t('admin.spaces.deleteTitle'),
      body: t('admin.spaces.deleteMessage'),
      acceptText: t('common.delete'),
      declineText: t('common.no'),
      onAccept: deleteSpace,
    });

  // Only the close button gives up the editing. Other reasons to close are ignored and clicks
  // outside are switched off, so that entered text is not lost by accident.
  return (
    <Dialog
      title={t('common.settings')}
      // Not taken away: a logo that was chosen in it is on its way.
      className={uiStore.isSpaceEditDialogShown ? '' : styles.hidden}
      isUseClickOutsideDisabled
      contentClassName={styles.dialog}
      onClose={(reason) => reason === DialogCloseReason.CloseButton && spacesListStore.setSpaceToEdit(null)}
    >
      <Tabs
        controls={
          !isNew &&
          space.roleInSpace === SpaceRole.Owner && (
            <IconButton
              id="delete-space"
              variant="red"
              subVariant="clear"
              size="small"
              icon={<Icon of={Trash2} strokeWidth={1.25} />}
              text={t('admin.spaces.deleteButtonLabel')}
              loading={isDeleting}
              disabled={isDeleting}
              onClick={askToDelete}
              data-stats="ui_spaces_space_delete"
            />
          )
        }
      >
        <Tab id="general" header={t('common.general')}>
          <form
            className={styles.form}
            onSubmit={(event) => {
              // Without this the browser would submit the form itself and load the page anew, and
              // the copy would be lost.
              event.preventDefault();
              // The save hook trims the name and the description first. If the name was "Team" and
              // " Team " is all that was entered, nothing differs and the dialog closes without a
              // request.
              void save(edited);
            }}
          >
            <div className={styles.fields}>
              <NewInput
                id="space-name"
                fullWidth
                label={t('common.name')}
                placeholder={t('common.enterName')}
                maxLength={128}
                value={edited.name}
                disabled={isSaving}
                onChange={(event) => change({ name: event.target.value })}
              />
              <TextArea
                id="space-description"
                label={t('common.description')}
                placeholder={t('common.enterText')}
                maxLength={255}
                clearable
                value={edited.description ?? ''}
                disabled={isSaving}
                onChange={(event) => change({ description: event.target.value })}
                onReset={() => change({ description: '' })}
              />
            </div>
            <SpaceImageWithUploader
              space={edited}
              setLogo={(logo) => change({ logo })}
              onUpload={setLogoUploading}
              isSaving={isSaving}
            />
            <IconButton
              id="create-or-save-space"
              type="submit"
              variant="primary"
              className={styles.save}
              text={t(isNew ? 'common.create' : 'common.refresh')}
              loading={isSaving}
              disabled={isSaving || isLogoUploading || !edited.name.trim()}
              data-stats={isNew ? 'ui_spaces_space_create' : 'ui_spaces_space_save'}
              data-goal={isNew ? 'create_group' : 'change_group'}
            />
          </form>
        </Tab>
      </Tabs>
    </Dialog>
  );
});
