/*
 * Shows a button that hands a blank room of the right type to the rooms store, to be edited there;
 * nothing is created by the click itself. The store is fetched from its holder at the click, and
 * the size follows `uiStore.isCompact`, which the observer watches.
 */
import Plus from 'lucide-react/icons/plus';
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { RoomType } from '#shared/rooms.ts';
import { roomsModuleHolder } from '#modules/Space/roomsModuleHolder.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { MediaQuery } from '#ui-kit/constants.ts';

interface CreateRoomButtonProps {
  /** The new room is of the kind that the person looks at. */
  currentTab: string;
  disabled?: boolean;
}

export const CreateRoomButton = observer(({ currentTab, disabled }: CreateRoomButtonProps) => {
  const { t } = useTranslation();
  const { uiStore } = useStores();
  // A value other than the webinar type gives a lesson, so a tab that isn't a room type works too.
  const type = currentTab === RoomType.Webinar ? RoomType.Webinar : RoomType.Lesson;
  return (
    <IconButton
      id="create-room"
      variant="primary"
      size={uiStore.isCompact ? 'small' : 'large'}
      icon={<Icon of={Plus} />}
      text={t('admin.classrooms.createVirtualClassroom')}
      hideTextBreakPoint={MediaQuery.WIDTH_640}
      disabled={disabled}
      onClick={() => roomsModuleHolder.getInstance().store.setBlankRoomToEdit(type)}
      data-stats="ui_rooms_add_room"
    />
  );
});
