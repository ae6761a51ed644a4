/*
 * Draws the sort button and its menu for the list of rooms. Neither keeps a choice of its own: the
 * current sort and order come in as props, and a click goes back through one of two callbacks. The
 * owner then passes the new values down, which moves the check mark and the button's text.
 */
import ArrowDownUp from 'lucide-react/icons/arrow-down-up';
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import type { RoomsListQuery } from '#modules/Api/families/RoomApi.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { DropDownButton, type MenuElementProps } from '#ui-kit/components/DropDownButton.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { Menu } from '#ui-kit/components/Menu.tsx';
import { MenuItem } from '#ui-kit/components/MenuItem.tsx';
import { NewPopup } from '#ui-kit/components/NewPopup.tsx';

type Order = RoomsListQuery['order'];

interface SortButtonProps {
  sort?: string;
  sortOrder: Order;
  onSortChange(sort: string): void;
  onSortOrderChange(order: Order): void;
}

/** Chooses by what the rooms are sorted. The same choice again turns the order round. */
export const SortButton = observer(({ sort, sortOrder, onSortChange, onSortOrderChange }: SortButtonProps) => {
  const { t } = useTranslation();
  const { uiStore } = useStores();
  // With 'createdAt' and 'desc', choosing 'createdAt' again reports 'asc', while choosing
  // 'lastCallAt' reports only the new field and the order stays 'desc'. One click calls just one
  // of the callbacks.
  const select = (value: string) => {
    if (value === sort) onSortOrderChange(sortOrder === 'asc' ? 'desc' : 'asc');
    else onSortChange(value);
  };

  const menu = <SortMenu selected={sort} onSelect={select} />;
  if (uiStore.isCompact) {
    const label = t('common.sort');
    return <DropDownButton id="sort-by" size="small" icon={<Icon of={ArrowDownUp} />} aria-label={label} menu={menu} />;
  }
  // An absent or unknown sort shows the first option, so the button is not left without text. The
  // menu compares with sort itself and then marks nothing.
  const current = sortOptions.find(({ value }) => value === sort) ?? sortOptions[0];
  return <DropDownButton id="sort-by" subVariant="link" showIndicator text={t(current.text)} menu={menu} />;
});

/**
 * The value is what the callbacks report and what sort is compared with, so it has to match the
 * field names in the query.
 */
const sortOptions = [
  { id: 'sort-created', value: 'createdAt', text: 'admin.classrooms.lastCreated' },
  { id: 'sort-call', value: 'lastCallAt', text: 'admin.classrooms.lastCall' },
] as const;

interface SortMenuProps extends MenuElementProps {
  selected?: string;
  onSelect(value: string): void;
}

const SortMenu = observer(({ selected, onSelect, ...popupProps }: SortMenuProps) => {
  const { t } = useTranslation();
  // The popup follows isCompactWidth, while the button follows isCompact.
  const { isCompactWidth } = useStores().uiStore;
  return (
    <NewPopup {...popupProps} isCompact={isCompactWidth} title={t('common.sort')} alignment="bottom-right">
      <Menu isCompact={isCompactWidth}>
        {sortOptions.map(({ id, value, text }) => (
          <MenuItem key={id} id={id} isSelected={value === selected} checkMark onClick={() => onSelect(value)}>
            {t(text)}
          </MenuItem>
        ))}
      </Menu>
    </NewPopup>
  );
});
