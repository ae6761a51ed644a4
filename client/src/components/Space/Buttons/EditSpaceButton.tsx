/*
 * Shows a button that passes the current space to `spacesListStore` as the one to edit. The space
 * is read at the click, so it is the one open at that moment and not the one of the last render.
 */
import Settings from 'lucide-react/icons/settings';
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { spacesListStore } from '#modules/Space/SpacesListStore.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';

export const EditSpaceButton = observer(() => {
  const { t } = useTranslation();
  const { spaceStore, uiStore } = useStores();
  return (
    <IconButton
      id="rooms-edit-space"
      size={uiStore.isCompact ? 'small' : 'large'}
      icon={<Icon of={Settings} />}
      tooltip={t('common.spaceSettings')}
      onClick={() => spacesListStore.setSpaceToEdit(spaceStore.space)}
      data-stats="ui_rooms_settings"
    />
  );
});
