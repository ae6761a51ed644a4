/*
 * Turns a fixed table of roles into the groups on display. Each row gets its number from the
 * store's role counters and its people from the loaded list, and then the groups without people
 * are dropped.
 */
import { useTranslation } from '#locales/useTranslation.ts';
import { getPreJoinParticipantListStore, PreJoinParticipantGroup } from '#modules/Room/PreJoinParticipantListStore.ts';
import { RoomRole } from '#shared/roles.ts';

/**
 * The order of the rows is the order on the screen, and a role that no row names does not appear.
 */
const groups = [
  {
    type: PreJoinParticipantGroup.Moderators,
    nameKey: 'common.moderators',
    roles: [RoomRole.Moderator, RoomRole.CoModerator],
  },
  { type: PreJoinParticipantGroup.Speakers, nameKey: 'common.speakers', roles: [RoomRole.Speaker] },
  {
    type: PreJoinParticipantGroup.Participants,
    nameKey: 'common.participants',
    roles: [RoomRole.Guest, RoomRole.User],
  },
] as const;

/** The groups that have somebody to show. For components that observe. */
export function usePreJoinParticipantGroups() {
  const { t } = useTranslation();
  const list = getPreJoinParticipantListStore();
  return groups
    .map(({ type, nameKey, roles }: (typeof groups)[number]) => ({
      type,
      name: t(nameKey),
      count: list.getSumRoleCounters(roles),
      participants: list.participants.filter(({ roomRole }) => (roles as readonly RoomRole[]).includes(roomRole)),
    }))
    .filter(({ type, participants }) => {
      const isAudience = type === PreJoinParticipantGroup.Participants && list.params.isWebinar();
      // The names decide, not the counter: a group with a count of 5 but no loaded names is left
      // out.
      return participants.length > 0 && !isAudience;
    });
}
