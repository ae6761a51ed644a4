/*
 * Runs three effects side by side: one takes the answers given in the desktop boxes, one announces
 * who waits, and one keeps the list of waiting people up to date. They meet in the room's
 * waitingRoomManagement and do not call each other. The last follows the list only while mayManage
 * holds, and starts or ends that whenever its result changes.
 */
import { reaction } from 'mobx';
import { useEffect } from 'react';
import { hotkeysManager } from '#modules/Hotkeys/HotkeysManager.ts';
import type { RoomStore } from '#modules/Room/RoomStore.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { AppState } from '#shared/busEvents.ts';
import { WaitingRoomAudience } from '#shared/rooms.ts';
import { Hotkey } from '#shared/ui.ts';
import { logger } from '#modules/Telemetry/logger.ts';
import { announceWaitingUsers } from './announceWaitingUsers.ts';

/** While the person may let others in: follows who waits, and tells of it. */
export function useWaitingRoomManagement() {
  const { roomStore, uiStore } = useStores();
  useEffect(() => answerHostWindows(roomStore), [roomStore]);
  useEffect(() => announceWaitingUsers(roomStore, uiStore), [roomStore, uiStore]);
  useEffect(() => {
    let stop: (() => void) | undefined;
    const endWatching = reaction(
      () => mayManage(roomStore),
      (isAllowed) => {
        // The former following ends before another begins, so two timers or hotkeys never run
        // together. It also means that the log below reads isSubscribed after the unsubscribing.
        stop?.();
        stop = isAllowed ? followWaitingUsers(roomStore) : undefined;
        if (isAllowed) return;
        const { waitingRoomManagement, rootStore } = roomStore;
        logger.info('Not allowed to subscribe to waiting room management. Skipping', {
          ...LOG_SCOPE,
          canUseWaitingRoomManagement: rootStore.participantStore.roomPermissions?.canUseWaitingRoomManagement,
          isSubscribed: waitingRoomManagement.isSubscribed,
        });
      },
      { name: 'Waiting room management', fireImmediately: true },
    );
    // The reaction goes first, so that it cannot start a new following after the last one was
    // stopped.
    return () => {
      endWatching();
      stop?.();
    };
  }, [roomStore]);
}

/** Also while the waiting room is switched off: it may be switched on at any moment. */
function mayManage({ rootStore, roomCall, isBreakoutRoom, waitingRoomAudience }: RoomStore): boolean {
  // Permissions may not be there yet, which counts as no. The reaction looks again once they
  // arrive.
  const isAllowed = rootStore.participantStore.roomPermissions?.canUseWaitingRoomManagement;
  return Boolean(
    isAllowed && roomCall?.isJoinedCall && !isBreakoutRoom && waitingRoomAudience !== WaitingRoomAudience.Everybody,
  );
}

function followWaitingUsers({ waitingRoomManagement }: RoomStore) {
  logger.debug('Going to execute webhook actions to subscribe for waiting room management events', LOG_SCOPE);
  // A failed subscription is only logged: the first fetch, the timer and the hotkey below still
  // bring in the list.
  waitingRoomManagement.subscribeToWaitingRoomLeaveJoinEvent().catch((error: unknown) => {
    const message = 'WaitingRoom: Failed to perform subscribeToWaitingRoomLeaveJoinEvent';
    logger.error(message, { ...LOG_SCOPE, error });
  });
  void waitingRoomManagement.fetchUsersList('initial-load');
  const timer = setInterval(() => void waitingRoomManagement.fetchUsersList('interval-timer'), POLL_INTERVAL_MS);
  const fetchByHand = () => void waitingRoomManagement.fetchUsersList('hot-key');
  hotkeysManager.registerHotkey(fetchByHand, { key: Hotkey.DataUpdate }, AppState.RoomJoined);

  return () => {
    logger.info('useWaitingRoomManagement hook destructor called', LOG_SCOPE);
    hotkeysManager.unregisterHotkey(fetchByHand);
    clearInterval(timer);
    waitingRoomManagement.unsubscribe();
    // Or the next room would begin with the people of this one.
    waitingRoomManagement.setWaitingUsers([]);
  };
}

/** The desktop application's boxes answer for as long as the page lives; what is refused there simply goes on waiting. */
function answerHostWindows({ waitingRoomManagement }: RoomStore) {
  // The callback stays registered after the cleanup, so this flag is what silences it. Otherwise
  // an answer given later would still let people into the former room.
  let isListening = true;
  globalThis.desktopWaitingRoomApi?.joinRequestCallback((waitId, isAllowed, isCrowd) => {
    if (!isListening || !isAllowed) return;
    // An answer to the crowd box admits everybody at once, and its waitId is not looked at.
    if (isCrowd) void waitingRoomManagement.allowEverybodyEnterRoom();
    else void waitingRoomManagement.allowParticipantEnterRoom(waitId);
  });
  return () => void (isListening = false);
}

/**
 * Four fetches a minute, in addition to the subscription.
 */
const POLL_INTERVAL_MS = 15_000;
const LOG_SCOPE = { case: 'waiting-room-management' };
