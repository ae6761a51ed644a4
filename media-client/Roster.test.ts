/*
 * Checks how Roster turns notices and whole channel states into events, and above all in which
 * order. Listener calls and peer events go into one shared list of strings, which the tests
 * compare with the expected sequence, so a missing, extra or misplaced entry fails them. Peers are
 * watched as soon as a notice lets them join or, for the initial ones, once the roster is open.
 */
import { expect, test } from 'vitest';
import type { PeerState, ProducerState } from './protocol.ts';
import { Roster } from './Roster.ts';

const microphone: ProducerState = {
  id: 'm',
  kind: 'audio',
  label: 'microphone',
  publishedAt: 0,
  paused: false,
  layers: [],
};
const peer = (id: string, fields: Partial<PeerState> = {}): PeerState => ({
  id,
  visit: `visit of ${id}`,
  role: 'host',
  appData: { name: id },
  permissions: ['microphone'],
  producers: [],
  ...fields,
});

/**
 * Rejects only when called, so a roster that sends no requests never meets it.
 */
const refuse = () => Promise.reject(new Error('no requests here'));

function createRoster(...peers: PeerState[]) {
  const told: string[] = [];
  const roster: Roster = new Roster(
    { subscribe: refuse, unsubscribe: refuse, setPermission: refuse },
    {
      peerJoined: (joined) => {
        // The count is read during the call, before any publication is added; watching from here
        // on catches those that follow.
        told.push(`joined ${joined.id} with ${joined.publishedMedia.length} publications`);
        watch(joined.id);
      },
      peerLeft: ({ id }) => told.push(`left ${id}`),
      producerChanged: () => {},
      producerGone: (_, producerId) => told.push(`gone ${producerId}`),
      permissionsChanged: () => {},
      strangerNoticed: (type, id) => told.push(`stranger ${id}: ${type}`),
    },
  );
  const watch = (id: string) => {
    const { observer } = roster.find(id)!;
    observer.on('media-published', ({ label }) => told.push(`${id} published ${label}`));
    observer.on('media-unpublished', ({ label }) => told.push(`${id} unpublished ${label}`));
    observer.on('publisher-paused', ({ label }) => told.push(`${id} paused ${label}`));
    observer.on('app-data-updated', ({ name }) => told.push(`${id} is ${name}`));
  };
  roster.open({ peers }, 'me');
  // Only after open, since find returns undefined for a peer that isn't in the roster yet.
  for (const { id } of peers) watch(id);
  return { roster, told };
}

test('a newcomer is told before each of its publications', () => {
  const { roster, told } = createRoster(peer('me'));
  roster.apply({ type: 'peer-joined', peer: peer('anna', { producers: [microphone] }) });
  expect(told).toEqual(['joined anna with 0 publications', 'anna published microphone']);
});

test('a sync tells everything that was missed, but adds newcomers without a word', () => {
  const { roster, told } = createRoster(
    peer('me'),
    peer('gone'),
    peer('anna', { producers: [microphone] }),
    peer('same'),
  );
  const camera: ProducerState = { ...microphone, id: 'c', kind: 'video', label: 'camera' };
  roster.sync({
    peers: [
      peer('me'),
      peer('anna', { appData: { name: 'Anna B.' }, producers: [{ ...microphone, paused: true }, camera] }),
      peer('same'),
      peer('new', { producers: [{ ...microphone, id: 'n' }] }),
    ],
  });
  // Whoever left comes first, then the remaining peers in the order of the new state, each with
  // its app data before its producers. Nothing is told of "same", whose state is equal, nor of
  // "new".
  expect(told).toEqual(['left gone', 'anna is Anna B.', 'anna paused microphone', 'anna published camera']);
  expect(roster.all.map(({ id }) => id)).toEqual(['me', 'anna', 'same', 'new']);
  expect(roster.find('new')?.publishedMedia).toHaveLength(1);
  expect(roster.me?.id).toBe('me');
});

test('a hidden producer exists but is not on offer', () => {
  const { roster, told } = createRoster(peer('anna', { producers: [microphone] }));
  // Anna's id isn't "me", so hiding her producer leads to producerGone instead of producerChanged,
  // while the record itself stays with the peer.
  roster.apply({ type: 'producer-changed', peerId: 'anna', producer: { ...microphone, isHidden: true } });
  const anna = roster.find('anna')!;
  expect([anna.producers.length, anna.publishedMedia.length, told]).toEqual([1, 0, ['gone m']]);
});

test('news of somebody unknown are reported, not swallowed', () => {
  const { roster, told } = createRoster();
  roster.apply({ type: 'app-data', peerId: 'ghost', appData: {} });
  expect(told).toEqual(['stranger ghost: app-data']);
});
