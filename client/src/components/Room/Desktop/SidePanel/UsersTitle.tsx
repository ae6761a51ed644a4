/*
 * Builds the title of the users panel as a switch with one or two options. Counts come from
 * roomStore and the selected option from uiStore. A pick goes to uiStore.setBreakoutRoomsOpen and
 * the selection is read back from isBreakoutRoomsOpen, so the title keeps no state of its own.
 */
import Network from 'lucide-react/icons/network';
import Users from 'lucide-react/icons/users';
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import { breakoutRoomsStore } from '#modules/Breakout/breakoutRoomsHolder.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { ButtonSelect, type ButtonSelectOption } from '#ui-kit/components/ButtonSelect.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import styles from './UsersTitle.module.css';

/** Leads from the people of the call to its breakout rooms and back, and counts who wants something. */
export const UsersTitle = observer(({ usersOnly = false }: { usersOnly?: boolean }) => {
  const { t } = useTranslation();
  const { roomStore, uiStore } = useStores();
  const { isBreakoutRoom, usersPeers, usersWithRaisedHand, waitingRoomManagement } = roomStore;
  const { isBreakoutRoomsEnabled, isBreakoutRoomsOpen } = uiStore;
  const hasChoice = isBreakoutRoomsEnabled && !usersOnly;
  const hands = usersWithRaisedHand.length;
  const waiting = waitingRoomManagement.waitingUsers.length;

  // A count of zero gives false in place of its badge, except for the people, whose number is
  // always there: 5 people, 2 hands and nobody waiting give 5, 2 and false. In a breakout room the
  // option is a mere label, disabled and with its text written out; elsewhere the text is a
  // tooltip.
  const people: ButtonSelectOption = {
    id: 'users',
    icon: <Icon of={Users} />,
    badges: [
      { id: 'people', badgeText: usersPeers.length, badgeVariant: 'secondary' },
      hands > 0 && { id: 'hands', badgeText: hands, badgeVariant: 'yellow' },
      waiting > 0 && { id: 'waiting', badgeText: waiting, badgeVariant: 'purple' },
    ],
    selected: !isBreakoutRoomsOpen,
    dataStats: 'ui_room_sessions_panel_open',
    ...(isBreakoutRoom ? { text: t('common.participants'), disabled: true } : { tooltip: t('common.participants') }),
  };
  // Without a choice the && keeps getInstance from being called. The badge text worked out below
  // then goes unused, as breakoutRooms is left out of the options.
  const isStarted = hasChoice && breakoutRoomsStore.getInstance().isSessionRunning();
  const breakoutRooms: ButtonSelectOption = {
    id: 'breakout-rooms',
    icon: <Icon of={Network} />,
    badgeText: t(isStarted ? 'breakoutRooms.badgeStarted' : 'breakoutRooms.badgeNotStarted'),
    badgeVariant: 'secondary',
    tooltip: t('common.breakoutRooms'),
    selected: isBreakoutRoomsOpen,
    dataStats: 'ui_room_sessions_panel_open',
  };

  return (
    <ButtonSelect
      size="small"
      className={isBreakoutRoom ? styles.onlyPeople : styles.choice}
      options={hasChoice ? [people, breakoutRooms] : [people]}
      onChange={({ id }) => uiStore.setBreakoutRoomsOpen(id === breakoutRooms.id)}
    />
  );
});
