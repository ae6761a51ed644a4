/*
 * Offers the actions of a room as buttons that look like icons on a card or like rows in a menu.
 * Each exported button observes the stores, works out whether the person and the plan allow its
 * action, and leaves the drawing to the shared RoomButton, which chooses the form by the compact
 * flag. The right to moderate the space is required by all of them; invites and statistics depend
 * on the plan as well. The caller supplies the click handler, so no button knows what its action
 * does.
 */
import ChartColumn from 'lucide-react/icons/chart-column';
import Clapperboard from 'lucide-react/icons/clapperboard';
import Settings from 'lucide-react/icons/settings';
import UserPlus from 'lucide-react/icons/user-plus';
import type { LucideIcon } from 'lucide-react';
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { MenuItem } from '#ui-kit/components/MenuItem.tsx';

/** What people do with a room besides joining it. */
export interface RoomActions {
  openAccessLinks(): void;
  openSettings(): void;
  openStatistics(): void;
  openRecords(): void;
}

interface RoomButtonProps {
  /** A row of the room's menu in place of an icon. */
  compact?: boolean;
  onClick(): void;
}

/**
 * The plan decides whether the button exists, the person's rights whether it can be pressed. With
 * no access and a plan still coming it is drawn disabled, which keeps its place in the row; once
 * access is known it stays enabled through later requests; with neither it is gone.
 */
export const AccessLinksButton = observer((props: RoomButtonProps) => {
  const { t } = useTranslation();
  const { participantStore, paymentStore } = useStores();
  const { isAccessLinksAvailable, isCurrentPlanComing } = paymentStore;
  if (!isAccessLinksAvailable && !isCurrentPlanComing) return null;
  return (
    <RoomButton
      {...props}
      id="room-access-links"
      menuItemId="access-links"
      icon={UserPlus}
      text={t('admin.invites.invites')}
      tooltip={t('usersRoles.invitesAndRoles')}
      disabled={!participantStore.canModerateSpace || !isAccessLinksAvailable}
      data-stats="ui_rooms_room_access_links"
    />
  );
});

export const RoomSettingsButton = observer((props: RoomButtonProps) => {
  const { t } = useTranslation();
  const { participantStore } = useStores();
  // Serves as the row's text in a menu and as the tooltip of the icon.
  const text = t('admin.classrooms.roomSettings');
  return (
    <RoomButton
      {...props}
      id="edit-room"
      menuItemId="room-settings"
      icon={Settings}
      text={text}
      tooltip={text}
      disabled={!participantStore.canModerateSpace}
      data-qa="settings-room"
      data-stats="ui_rooms_room_edit"
      data-goal="room_settings_space"
    />
  );
});

/**
 * Unlike invites, this one stays visible when the plan lacks the feature and is merely disabled. A
 * plan not yet loaded gives undefined here, which disables it too.
 */
export const RoomAnalyticsButton = observer((props: RoomButtonProps) => {
  const { t } = useTranslation();
  const { participantStore, paymentStore } = useStores();
  return (
    <RoomButton
      {...props}
      id="lesson-analytics"
      menuItemId="analytics"
      icon={ChartColumn}
      text={t('common.statistics')}
      tooltip={t('admin.classrooms.lessonAnalytic')}
      disabled={!participantStore.canModerateSpace || !paymentStore.currentPlan?.features.callsAnalytics}
      data-stats="ui_rooms_room_stats"
    />
  );
});

export const RecordsButton = observer((props: RoomButtonProps) => {
  const { t } = useTranslation();
  const { participantStore } = useStores();
  return (
    <RoomButton
      {...props}
      id="download-records"
      menuItemId="records"
      icon={Clapperboard}
      text={t('records.title')}
      tooltip={t('admin.classrooms.roomRecords')}
      disabled={!participantStore.canModerateSpace}
      data-qa="download-records"
      data-stats="ui_rooms_room_records"
    />
  );
});

interface RoomButtonLook extends RoomButtonProps {
  id: string;
  /**
   * Takes the place of id when the button is a row of a menu, so the two forms have different ids.
   */
  menuItemId: string;
  icon: LucideIcon;
  text: string;
  tooltip: string;
  disabled: boolean;
  /**
   * Lets each button add its own data attributes, which travel in the rest of the props to
   * whichever component is drawn.
   */
  [data: `data-${string}`]: string;
}

/**
 * The props named here are taken out so that they do not leak into the drawn component; the click
 * handler, disabled, id and data attributes pass through. In the menu form id follows the spread,
 * and this order is what lets menuItemId win. A row shows the text and drops the tooltip; an icon
 * does the reverse.
 */
const RoomButton = ({ compact = false, menuItemId, icon, text, tooltip, ...props }: RoomButtonLook) =>
  compact ? (
    <MenuItem {...props} id={menuItemId} icon={<Icon of={icon} />}>
      {text}
    </MenuItem>
  ) : (
    <IconButton {...props} size="small" icon={<Icon of={icon} />} tooltip={tooltip} />
  );
