import { observer } from 'mobx-react-lite';
import { useEffect, useRef } from 'react';
import { useObserved } from '#hooks/useObserved.ts';
import type { RoomDemonstration } from '#modules/Demonstrations/RoomDemonstration.ts';
import type { Demonstration } from '#modules/OutsideData/activeCall.ts';
import type { Slot } from '#modules/Grid/Slot.ts';
import { getKeepAliveElement, getSoundElement, playSound, prefetchSounds, Sounds } from '#modules/PeersMedia/sounds.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { isMobileSafari } from '#shared/clientInfo.ts';
import { throttle } from '#shared/timing.ts';

/** Lets the person hear who comes, who shows something and who wants to speak. */
export const SoundNotifications = observer(() => {
  useSoundNotifications();
  return null;
});

/** However many come at once, each of these is heard twice within this time at most. */
const REST_MS = 5000;
/** Somebody has come or asks to. `isNews` is asked again when the sound had to wait. */
const playJoin = throttle((output?: string, isNews: () => boolean = () => true) => {
  if (isNews()) void playSound(Sounds.JoinRequest, output);
}, REST_MS);
const playDemo = throttle(playSound, REST_MS);
const playHand = throttle(playSound, REST_MS);

export function useSoundNotifications() {
  const { participantStore, roomStore, uiStore } = useStores();
  const { broadcast, demoBoard, embeddedContent, waitingRoomManagement } = roomStore;
  const output = () => participantStore.deviceStore.usedAudioOutputDeviceId;
  const isWanted = (kind: 'joinRequest' | 'userJoined' | 'demoStarted' | 'raiseHand') =>
    Boolean(roomStore.notificationSettings?.[kind]);
  /** What is there when the person comes is no news. */
  const isSettled = () => roomStore.isRoomJoined && roomStore.isPeersAndParticipantsLoaded;
  /** The call data tell of these, and may come later than the peers. */
  const ranBeforeJoin = ({ slot, demonstrationId }: Pick<RoomDemonstration<string>, 'slot' | 'demonstrationId'>) => {
    const found = roomStore.calls.callData?.demonstrations as Demonstration[] | undefined;
    return slot && found?.some(({ id }) => id === demonstrationId);
  };

  useEffect(() => unlockSoundsOnTouch(), []);

  useObserved(
    () => ({ alias: roomStore.roomAlias, canModerate: participantStore.canModerateRoom }),
    ({ alias, canModerate }) => {
      if (alias) prefetchSounds(canModerate ? Sounds.JoinRequest : null, Sounds.RaiseHand, Sounds.DemoStarted);
    },
    { atOnce: true },
  );

  // On a page that isn't in use no notice fades away, and the next one waits for that: people are heard without them.
  const isNoticeSeen = () => document.hasFocus() && !uiStore.isDesktopAppSharingActive;
  /** What it tells was heard already: it comes when the page is in use again. */
  const isNoticeLate = useRef(false);

  const knownWaitIds = useRef<string[]>([]);

  useObserved(
    () => waitingRoomManagement.waitingUsersIds,
    (waitIds) => {
      isNoticeLate.current = !isNoticeSeen();
      // On the way into the call the list may be empty, but nobody has gone.
      if (!waitIds.length && !roomStore.roomCall?.isJoinedCall) return;
      const isSomebodyNew = waitIds.some((id) => !knownWaitIds.current.includes(id));
      knownWaitIds.current = waitIds;
      if (!isSomebodyNew || !isNoticeLate.current || !isWanted('joinRequest')) return;
      playJoin(output(), () => waitingRoomManagement.waitingUsersIds.length > 0 && !isNoticeSeen());
    },
  );

  useObserved(
    () => waitingRoomManagement.waitingSnackbarState,
    (state) => {
      const isSomebodyWaiting = state === 'one-waiting-snackbar' || state === 'crowd-waiting-snackbar';
      if (isSomebodyWaiting && !isNoticeLate.current && isWanted('joinRequest')) playJoin(output());
    },
    { atOnce: true },
  );

  useObserved(
    () => (isSettled() ? roomStore.usersPeers.length : 0),
    (count, before) => {
      if (before && count > before && isWanted('userJoined')) playJoin(output());
    },
  );

  useObserved(
    () => {
      const { demo } = roomStore.grid.slots;
      return {
        isSettled: isSettled(),
        count: demo.length - [broadcast, demoBoard, embeddedContent].filter(ranBeforeJoin).length,
        hasMyScreen: demo.some(isMyScreen),
        hasMyDemo: broadcast.isStartedByMe || demoBoard.isStartedByMe || embeddedContent.isStartedByMe,
      };
    },
    (now, before) => {
      if (!before?.isSettled || !now.isSettled || now.count <= before.count) return;
      const isMine = (now.hasMyScreen && !before.hasMyScreen) || (now.hasMyDemo && !before.hasMyDemo);
      if (!isMine && isWanted('demoStarted')) playDemo(Sounds.DemoStarted, output());
    },
  );

  useObserved(
    () => (roomStore.isRoomJoined ? roomStore.usersWithRaisedHandAfterMyJoin.length : 0),
    (count, before = 0) => {
      if (count > before && isWanted('raiseHand')) playHand(Sounds.RaiseHand, output());
    },
  );
}

const isMyScreen = (slot: Slot) => slot.isPeerSlot() && slot.peer.isMe;

/** Phones with Safari play later only what was once started by a touch. */
function unlockSoundsOnTouch() {
  if (!isMobileSafari()) return undefined;
  const events = ['touchend', 'click'] as const;
  for (const event of events) document.addEventListener(event, unlockSounds, { once: true });
  return () => {
    for (const event of events) document.removeEventListener(event, unlockSounds);
  };
}

function unlockSounds() {
  for (const element of [getSoundElement(), getKeepAliveElement()]) {
    const rest = () => {
      element.pause();
      element.currentTime = 0;
    };
    element.play().then(rest, () => {});
  }
}
