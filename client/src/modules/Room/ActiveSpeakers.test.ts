/*
 * Drives `ActiveSpeakers` with hand-made peers and a fake clock, through its two inputs: the list
 * of audio tracks and the bus event that names the dominant speaker. The bus is shared by the
 * tests, so each one disposes of its instance at the end, or that instance would go on hearing the
 * events of the next.
 */
import { observable, runInAction } from 'mobx';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { eventBus } from '../Bus/eventBus.ts';
import type { MediaTrack } from '../Peers/MediaTrack.ts';
import type { Peer } from '../Peers/Peer.ts';
import { CallEvent } from '#shared/busEvents.ts';
import { ActiveSpeakers } from './ActiveSpeakers.ts';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const makePeer = (peerId: string, isAllowed = true) =>
  ({
    peerId,
    isMe: false,
    hasActiveMicTrack: true,
    hasAudioStreamingPermission: isAllowed,
    slots: { all: [] },
  }) as unknown as Peer;
const trackOf = (peerStore: Peer, volume: number) => ({ peerStore, volume, label: 'microphone' }) as MediaTrack;

/**
 * The third peer lacks the streaming permission and is not in the room's map either.
 */
const [anna, boris, muted] = [makePeer('anna'), makePeer('boris'), makePeer('muted', false)];
const makeSpeakers = () => new ActiveSpeakers({ peers: new Map([anna, boris].map((peer) => [peer.peerId, peer])) });
const dominate = ({ peerId }: Peer) => eventBus.post(CallEvent.ActiveSpeakerChanged, { peer: { id: peerId } });

test('whoever is heard speaks, and the loudest one is the first speaker', () => {
  const speakers = makeSpeakers();
  // The loudest track, 9, belongs to the peer without permission and is dropped; of the remaining
  // 1 and 2 the latter wins.
  runInAction(() => speakers.setAudioTracks([trackOf(muted, 9), trackOf(anna, 1), trackOf(boris, 2)]));
  expect(speakers.peerIds).toEqual(['anna', 'boris']);
  expect(speakers.lastActiveSpeaker).toBe(boris);
  speakers.dispose();
});

test('another speaker takes over after a second, unless the first one goes on', () => {
  const speakers = makeSpeakers();
  dominate(anna);
  expect(speakers.lastActiveSpeaker).toBe(anna);
  dominate(boris);
  // Her return cancels the switch to Boris that was due after 1000 ms, so 1500 ms later nothing
  // has changed.
  dominate(anna);
  vi.advanceTimersByTime(1500);
  expect(speakers.lastActiveSpeaker).toBe(anna);
  dominate(boris);
  vi.advanceTimersByTime(1500);
  expect(speakers.lastActiveSpeaker).toBe(boris);
  speakers.dispose();
});

test('who left speaks no more: the one before does, or nobody', () => {
  // It has to be observable for a departure to be noticed, and shallow so that the peers stay the
  // very objects that are compared by identity.
  const peers = observable.map(
    [anna, boris].map((peer) => [peer.peerId, peer] as const),
    { deep: false },
  );
  const speakers = new ActiveSpeakers({ peers });
  dominate(anna);
  dominate(boris);
  vi.advanceTimersByTime(1000);
  peers.delete('boris');
  expect(speakers.lastActiveSpeaker).toBe(anna);
  peers.delete('anna');
  expect(speakers.lastActiveSpeaker).toBeNull();

  // Same id but a new object. With nobody left as last speaker, he takes over without the delay.
  const back = makePeer('boris');
  peers.set('boris', back);
  dominate(boris);
  expect(speakers.lastActiveSpeaker).toBe(back);
  speakers.dispose();
});
