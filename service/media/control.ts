/*
 * Lets a test cause media events on demand. Most commands look a participant up across all
 * channels and act on the `Member`, which sends the notices itself. Refusals work the other way
 * round: a command stores a count, and whoever handles a request uses it up through `take`.
 */
import type { NetworkQualityReport, TrackLabel, TransportTimeoutReason } from '#media-client/types.ts';
import type { Channel, Member } from './Channel.ts';

type Refusable = 'join' | 'subscribe' | 'layer';

/** How many of the next requests are refused, for everybody or for one participant. */
export class Refusals {
  /**
   * Keys look like 'join/olga' for one participant and 'join/' for everybody.
   */
  private readonly left = new Map<string, number>();

  /**
   * Replaces an earlier count rather than adding to it, so 0 lifts the refusal.
   */
  refuse(what: Refusable, count: number, participantId = '') {
    this.left.set(`${what}/${participantId}`, count);
  }

  /**
   * A participant's own count goes first. After 'join' is refused twice for everybody and once for
   * Olga, her first try uses up 'join/olga' and her second lowers 'join/' from 2 to 1.
   */
  take(what: Refusable, participantId: string): boolean {
    const key = [`${what}/${participantId}`, `${what}/`].find((key) => this.left.get(key));
    if (!key) return false;
    this.left.set(key, this.left.get(key)! - 1);
    return true;
  }
}

interface Target {
  participantId: string;
}

/** Commands that bring about in a test what a real media server does on its own. */
export function createMediaControl(
  channels: ReadonlyMap<string, Channel>,
  channelOf: (id: string) => Channel,
  refusals: Refusals,
) {
  const find = ({ participantId }: Target): Member => {
    // Those who have left are not found, as only `members` is searched.
    const members = [...channels.values()].flatMap((channel) => channel.members.get(participantId) ?? []);
    if (!members[0]) throw new Error(`no participant ${participantId} in any call`);
    return members[0];
  };

  return {
    mediaPeers: ({ channelId }: { channelId: string }) => channels.get(channelId)?.state().peers ?? [],
    timeOutTransport: ({ reason, ...target }: Target & { reason: TransportTimeoutReason }) =>
      find(target).tell({ type: 'transport-timeout', reason }),
    requireRejoin: (target: Target) => find(target).tell({ type: 'rejoin-required' }),
    refuseMedia: ({ what, count, participantId }: { what: Refusable; count: number; participantId?: string }) =>
      refusals.refuse(what, count, participantId),
    // The permission stays, so the participant may publish the track again.
    closeTrack: ({ label, ...target }: Target & { label: TrackLabel }) => find(target).closeTracks([label]),
    // Unlike a lost socket this is final for the visit: resuming it is refused with 'sent_out'.
    disconnectParticipant: (target: Target) => find(target).disconnect(),
    /** Breaks the socket as a lost network does; the client finds its way back. */
    loseMedia: (target: Target) => find(target).socket?.terminate(),
    askForActivity: ({ time, ...target }: Target & { time: number }) => find(target).askForActivity(time),
    expireActivity: (target: Target) => find(target).expireActivity(),
    /** Holds in the client until another report is sent, or none. */
    reportQuality: ({ report, ...target }: Target & { report: NetworkQualityReport | null }) =>
      find(target).tell({ type: 'quality', report }),
    hideProducer({ label, isHidden = true, ...target }: Target & { label: TrackLabel; isHidden?: boolean }) {
      const member = find(target);
      for (const producer of member.producers.values()) {
        // Replaces the entry under its existing key, so the loop over the same map doesn't meet it
        // again.
        if (producer.label === label) member.changeProducer(producer.id, { isHidden });
      }
    },
    /** People without media, up to a full room; answers their ids. */
    addSimulatedPeople({ channelId, count, appData = {} }: { channelId: string; count: number; appData?: object }) {
      const channel = channelOf(channelId);
      // Read before anybody is added, since each join changes the size. With 3 people present, a
      // count of 2 gives 'simulated-004' and 'simulated-005'.
      const taken = channel.members.size;
      return Array.from({ length: count }, (_, index) => {
        const number = taken + index + 1;
        const participantId = `simulated-${String(number).padStart(3, '0')}`;
        // Without a socket, notices to them are dropped. Fields in `appData` win over these
        // defaults.
        channel.join(
          { participantId, role: 'host', producePermissions: ['camera', 'microphone'], isModerator: false },
          { name: `Person ${number}`, roleInRoom: 'role_room_user', isNoCam: true, isNoMic: true, ...appData },
        );
        return participantId;
      });
    },
    removeSimulatedPeople({ channelId }: { channelId: string }) {
      for (const [id, member] of channels.get(channelId)?.members ?? []) {
        if (id.startsWith('simulated-')) member.leave();
      }
    },
  };
}
