/*
 * Checks that ReceivedVideoRestrictions merges quick changes of hiding and locks the layers of
 * peers that join late. start builds it on an observable state and a fake playback whose hide and
 * show stay open until settle resolves them, so a test decides when a change is done.
 */
import { observable, runInAction } from 'mobx';
import { expect, test, vi } from 'vitest';
import { logger } from '../Telemetry/logger.ts';
import { ReceivedVideoRestrictions } from './ReceivedVideoRestrictions.ts';

vi.spyOn(logger, 'info').mockImplementation(() => {});

const camera = () => ({ videoLayerController: { lockToLowestLayer: vi.fn(), unlock: vi.fn() } });
const peerWith = (track: ReturnType<typeof camera>) => ({ isMe: false, mediaTracks: new Map([['camera', track]]) });

function start() {
  const done: string[] = [];
  let finish: (() => void) | undefined;
  // One resolver is enough, because the class under test runs its changes one at a time.
  const take = (name: string) => () => {
    done.push(name);
    return new Promise<void>((resolve) => (finish = resolve));
  };
  const videoPlayback = {
    setIsParticipantsVideoAutoDisabled: vi.fn(),
    disallowCameraVideosOnCurrentPage: take('hide'),
    allowCameraVideosOnCurrentPage: take('show'),
    actualizePublishersOnPage: async () => {},
  };
  // With deep off only a replaced property is noticed, so the tests assign whole new arrays.
  const state = observable(
    { isRoomJoined: true, restrictions: [] as string[], allPeers: [] as object[], peersMedia: { videoPlayback } },
    {},
    { deep: false },
  );
  const uiStore = { setIsParticipantsVideoDisabled: vi.fn() };
  const params = { networkQualityStore: state, roomStore: state, uiStore };
  const restrictions = new ReceivedVideoRestrictions(params as never);
  const restrict = (...values: string[]) => runInAction(() => (state.restrictions = values));
  const settle = async () => {
    finish?.();
    // Lets the waiting promise callbacks run, including the sync that follows a finished change.
    await new Promise(setImmediate);
  };
  return { done, state, uiStore, restrictions, restrict, settle };
}

test('changes that come while videos are being hidden end in the latest one', async () => {
  const { done, restrict, settle, state, uiStore } = start();
  restrict('peers-video-hidden');
  restrict();
  restrict('peers-video-hidden');
  await settle();
  expect(done).toEqual(['hide']);
  // The first of these three starts a show. The last wish equals it, so nothing more follows.
  restrict();
  restrict('peers-video-hidden');
  restrict();
  await settle();
  expect(done).toEqual(['hide', 'show']);
  await settle();

  restrict('peers-video-hidden');
  await settle();
  // Leaving the room lifts the flags without a call to show the videos.
  runInAction(() => (state.isRoomJoined = false));
  expect(done).toEqual(['hide', 'show', 'hide']);
  expect(uiStore.setIsParticipantsVideoDisabled).toHaveBeenLastCalledWith(false);
});

test('whoever comes while layers are lowered is lowered too, until the end', () => {
  const { restrict, state, restrictions } = start();
  restrict('layers-lowered');
  const late = camera();
  runInAction(() => (state.allPeers = [peerWith(late)]));
  expect(late.videoLayerController.lockToLowestLayer).toHaveBeenCalled();
  expect(late.videoLayerController.unlock).not.toHaveBeenCalled();
  restrictions.dispose();
  expect(late.videoLayerController.unlock).toHaveBeenCalled();
});
