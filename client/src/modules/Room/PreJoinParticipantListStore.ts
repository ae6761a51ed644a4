/*
 * Polls the list of people already in a call and derives from it what the page before joining
 * shows. The store hands its fetch function to a `Poller` and reads data, errors and running state
 * back from it, so it keeps only the collapsed groups itself. `getPreJoinParticipantListStore`
 * holds one current store and makes a new one when the room or the space changes.
 */
import { action, computed, observableRef } from 'mobx';
import type { PreJoinParticipants, RoomApi } from '../Api/families/RoomApi.ts';
import { pelQuintApiClient } from '../Api/PelQuintApiClient.ts';
import { RoomRole } from '#shared/roles.ts';
import { preJoinParticipantsSchema } from '../OutsideData/preJoinParticipants.ts';
import { rootStore } from '../Root/RootStore.ts';
import { readFromOthers } from '#shared/schemas.ts';
import { Poller } from '#shared/Poller.ts';

/** Who is in a room's call already, for those who stand at its door. */
export class PreJoinParticipantListStore {
  @observableRef accessor collapsedGroups: ReadonlySet<PreJoinParticipantGroup> = new Set();
  private readonly poller: Poller<PreJoinParticipants>;

  constructor(readonly params: PreJoinParticipantListParams) {
    const { spaceId, roomId, roomApi } = params;
    this.poller = new Poller({
      fetchCallback: () => roomApi.getPreJoinParticipantList(spaceId, roomId),
      intervalInMs: POLL_INTERVAL_MS,
    });
  }

  get isPollingRunning() {
    return this.poller.isRunning;
  }
  get isError() {
    return this.poller.error !== null;
  }
  get isDataLoaded() {
    // Data from an earlier poll does not count as loaded while the poller holds an error.
    return !this.isError && this.poller.data !== null;
  }
  /** At most 20 of them; the counts are of everybody. */
  @computed get participants() {
    // Before the first answer, or when the items cannot be read, the list is empty rather than
    // null.
    return (
      readFromOthers('participants before the call', preJoinParticipantsSchema, this.poller.data?.items ?? []) ?? []
    );
  }
  get countersByRoomRole() {
    return this.poller.data?.counters;
  }
  get participantsCount() {
    return this.poller.data?.total ?? 0;
  }
  /** The audience of a webinar is not shown. */
  @computed get shownParticipantsCount() {
    // Without counters the hidden roles could not be subtracted, so nothing is counted yet.
    if (!this.countersByRoomRole) return 0;
    const hiddenRoles = this.params.isWebinar() ? [RoomRole.User, RoomRole.Guest] : [];
    // In a webinar with 50 people, 30 of them users and 12 guests, 8 are left; in other rooms
    // nothing is subtracted and all 50 count.
    return this.participantsCount - this.getSumRoleCounters(hiddenRoles);
  }

  getSumRoleCounters(roles: readonly RoomRole[]): number {
    // A role missing from the counters adds 0.
    return roles.reduce((sum, role) => sum + (this.countersByRoomRole?.[role] ?? 0), 0);
  }

  fetchData(): Promise<void> {
    return this.poller.poll();
  }
  startPolling(): Promise<void> {
    return this.poller.start({ doPollAtStart: true });
  }
  stopPolling() {
    this.poller.stop();
  }
  dispose() {
    this.poller.dispose();
  }

  @action toggleCollapseGroup(group: PreJoinParticipantGroup) {
    const groups = new Set(this.collapsedGroups);
    // `delete` returns false when the group was not there, and then it is added. The work is done
    // on a copy, because only a new set is noticed by observers.
    if (!groups.delete(group)) groups.add(group);
    this.collapsedGroups = groups;
  }
}

export const PreJoinParticipantGroup = {
  Moderators: 'moderators',
  Speakers: 'speakers',
  Participants: 'participants',
} as const;
/**
 * Shares its name with the constant above, so one import serves as both value and type.
 */
export type PreJoinParticipantGroup = (typeof PreJoinParticipantGroup)[keyof typeof PreJoinParticipantGroup];

/** The list of the room that the page stands at. Another room gets a list of its own. */
export function getPreJoinParticipantListStore(): PreJoinParticipantListStore {
  const { roomStore } = rootStore;
  const { spaceId, id: roomId } = roomStore;
  if (!spaceId || !roomId) throw new Error('Room or space info is not available');
  if (current?.params.roomId !== roomId || current.params.spaceId !== spaceId) {
    // Passed as a function so that the room's type is read at the time of use, not fixed when the
    // store is made.
    const isWebinar = () => roomStore.isWebinar;
    current = new PreJoinParticipantListStore({ spaceId, roomId, roomApi: pelQuintApiClient.room, isWebinar });
  }
  return current;
}

interface PreJoinParticipantListParams {
  spaceId: string;
  roomId: string;
  roomApi: Pick<RoomApi, 'getPreJoinParticipantList'>;
  isWebinar(): boolean;
}

let current: PreJoinParticipantListStore | undefined;
const POLL_INTERVAL_MS = 10_000;
