/*
 * Offers editing and deleting for one link in a popup. Editing is left to the caller through
 * `onEdit`, while deleting goes to the shared links store and is followed by a new fetch of the
 * list. Both are held back while that store is busy.
 */
import Pencil from 'lucide-react/icons/pencil';
import Trash from 'lucide-react/icons/trash-2';
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { Menu } from '#ui-kit/components/Menu.tsx';
import { MenuItem } from '#ui-kit/components/MenuItem.tsx';
import { NewPopup, type NewPopupProps } from '#ui-kit/components/NewPopup.tsx';
import { useInvitesAndRoles } from '../../InvitesAndRolesContext.ts';

interface ExtraMenuProps extends NewPopupProps {
  name: string;
  linkId: string;
  onEdit(): void;
}

/**
 * The rest props are spread after `alignment` but before the others, so a caller can change the
 * alignment, while `isCompact`, the title and closing on click stay as set here.
 */
export const ExtraMenu = observer(({ name, linkId, onEdit, ...popupProps }: ExtraMenuProps) => {
  const { t } = useTranslation();
  const { isCompact } = useStores().uiStore;
  const { accessLinks } = useInvitesAndRoles();
  const { isBusy } = accessLinks;

  const deleteLink = async () => {
    await accessLinks.deleteAccessLink(linkId);
    // The fetch waits for the deletion, or the answer could still contain the link. It is skipped
    // if the dialog was closed in the meantime.
    if (accessLinks.isDialogOpen) await accessLinks.fetchAccessLinks();
  };

  return (
    <NewPopup
      alignment="left-bottom"
      {...popupProps}
      isCompact={isCompact}
      title={name}
      showSwipeIndicator
      closeOnClick
    >
      <Menu isCompact={isCompact}>
        <MenuItem
          id="edit-participant"
          icon={<Icon of={Pencil} />}
          disabled={isBusy}
          onClick={() => !isBusy && onEdit()}
        >
          {t('common.edit2')}
        </MenuItem>
        <MenuItem
          id="delete-link"
          icon={<Icon of={Trash} />}
          variant="red"
          disabled={isBusy}
          onClick={() => !isBusy && void deleteLink()}
        >
          {t('common.delete')}
        </MenuItem>
      </Menu>
    </NewPopup>
  );
});
