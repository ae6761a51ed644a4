/*
 * Offers the two ways to erase drawings as a popup menu of two red items. Both report through the
 * one handler, and its flag tells them apart: false for the item that deletes all, true for the
 * one that deletes the person's own. The popup is not closed here; that is left to the handler or
 * the popup's own props.
 */
import Eraser from 'lucide-react/icons/eraser';
import { useTranslation } from '#locales/useTranslation.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { Menu } from '#ui-kit/components/Menu.tsx';
import { MenuItem } from '#ui-kit/components/MenuItem.tsx';
import { Popup, type PopupProps } from '#ui-kit/components/Popup.tsx';

interface TrashMenuProps extends PopupProps {
  /** With true for the own drawing, with false for everybody else's. */
  handleTrashTool(isMine: boolean): void;
}

/**
 * The caller's popup props come after the alignment, so an alignment among them replaces this one.
 */
export const TrashMenu = ({ handleTrashTool, ...popupProps }: TrashMenuProps) => {
  const { t } = useTranslation();
  const icon = <Icon of={Eraser} />;
  return (
    <Popup alignment="left-bottom-button" {...popupProps}>
      <Menu>
        <MenuItem id="delete" variant="red" icon={icon} onClick={() => handleTrashTool(false)}>
          {t('desktop.trashMenu.deleteAll')}
        </MenuItem>
        <MenuItem id="clear" variant="red" icon={icon} onClick={() => handleTrashTool(true)}>
          {t('desktop.trashMenu.deleteMy')}
        </MenuItem>
      </Menu>
    </Popup>
  );
};
