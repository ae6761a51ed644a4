/*
 * Tests `PdfSharing` on a made-up room that `createSharing` hands to it through `getRoomStore`.
 * The cases cover room settings that arrive over the event bus, a demo limit, a call that changes
 * while the file dialog is open, and the reset of what was shared. `enable` and `disable` are
 * replaced by spies where just the call to them matters.
 */
import { expect, test, vi } from 'vitest';
import { eventBus } from '../Bus/eventBus.ts';
import { RoomEvent } from '../Realtime/roomEvents.ts';
import { PdfFilePicker } from './PdfFilePicker.ts';
import { PdfSharing } from './PdfSharing.ts';

test.each([
  ['ends when the room forbids it', { isCustomMediaPublishingAllowed: false }, false, true],
  ['goes on for who moderates the room', { isCustomMediaPublishingAllowed: false }, true, false],
  ['goes on when something else changes', { name: 'Other' }, false, false],
])('a shared file %s', (_, room, canModerateRoom, isEnded) => {
  const sharing = createSharing({ canModerateRoom });
  sharing.pdfFile = new File([], 'Plan.pdf');
  const disable = vi.spyOn(sharing, 'disable').mockResolvedValue();
  eventBus.post(RoomEvent.UpdateRoomSettings, { room });
  expect(disable).toHaveBeenCalledTimes(isEnded ? 1 : 0);
  // The bus outlives the case; a sharing left on it would hear the posts of the next ones.
  eventBus.unregister(sharing);
});

test('who finds all places taken can choose a file again, and is told nothing', async () => {
  const sharing = createSharing({ canModerateRoom: true }, { isDemoCountLimitExceed: true });
  await sharing.enable(new File([], 'Plan.pdf'));
  expect([sharing.errorMessage, sharing.pdfFile]).toEqual(['', null]);
});

test.each([
  ['in the room where they looked for it', 'main room', 1],
  ['in no other one', 'breakout room', 0],
])('a file that somebody chooses is shown %s', (_, nextCall, times) => {
  const call = { roomCall: 'main room' };
  const sharing = createSharing({ canModerateRoom: false }, call);
  const enable = vi.spyOn(sharing, 'enable').mockResolvedValue();
  vi.spyOn(PdfFilePicker.prototype, 'open').mockImplementation((choose) => {
    // The call changes before the file is chosen. It is set on the room, because `createSharing`
    // copied the fields of `call` into a new object.
    sharing.getRoomStore().roomCall = nextCall as never;
    choose(new File([], 'Plan.pdf'));
  });
  sharing.openFileForSharing();
  expect(enable).toHaveBeenCalledTimes(times);
});

test('what was shared in a call is forgotten with the call', () => {
  const sharing = createSharing({ canModerateRoom: false });
  const heard = vi.fn();
  sharing.addListener(heard);
  sharing.pdfFile = new File([], 'Plan.pdf');
  sharing.setCurrentPage(3);
  sharing.rotateClockwise();
  sharing.reset();
  expect([sharing.pdfFile, sharing.currentPage, sharing.rotate, sharing.isDisabled]).toEqual([null, 0, 0, true]);
  // One call over all the steps: turning to a page and rotating do not add calls of their own.
  expect(heard).toHaveBeenCalledExactlyOnceWith(null);
});

function createSharing(permissions: { canModerateRoom: boolean }, more = {}) {
  // `more` is spread first, so it can add fields but not replace the ones below.
  const room = {
    ...more,
    myPeer: { permissions, slots: {} },
    isScreenMediaPublishingAllowed: true,
    isCustomMediaPublishingAllowed: true,
  };
  return new PdfSharing({ getId: () => 'me', client: {}, getRoomStore: () => room, videoConfigStore: {} } as never);
}
