/*
 * Draws the button that opens GroupExtraMenu for one group. The right to see it isn't checked
 * here: getGroupControls adds it for moderators only. The menu gets the group and reads everything
 * else from the stores.
 */
import EllipsisVertical from 'lucide-react/icons/ellipsis-vertical';
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { DropDownButton } from '#ui-kit/components/DropDownButton.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import type { ParticipantsGroupType } from '../participantsGroups.ts';
import { GroupExtraMenu } from './GroupExtraMenu.tsx';

/** The rights of the group. A breakout room has none of its own. */
export const GroupExtraMenuButton = observer(({ groupType }: { groupType: ParticipantsGroupType }) => {
  const { t } = useTranslation();
  // The hook inside the condition still runs on every render, and no hook follows the early
  // return, so the order of hooks stays the same when isBreakoutRoom changes.
  if (useStores().roomStore.isBreakoutRoom) return null;
  return (
    <DropDownButton
      id="group-extra-menu"
      size="small"
      subVariant="clear"
      icon={<Icon of={EllipsisVertical} />}
      tooltip={t('userList.extraMenuTitle')}
      menu={<GroupExtraMenu groupType={groupType} />}
    />
  );
});
