import { compareShallow, reaction } from 'mobx';
import type { RoomStore } from '#modules/Room/RoomStore.ts';
import { WaitingRoomAudience } from '#shared/rooms.ts';
import type { UiStore } from '#modules/Ui/UiStore.ts';
import { WaitingSnackbarState } from '#modules/WaitingRoom/WaitingRoomManagement.ts';
import { dismissWaitingSnackbars, showWaitingSnackbar, WaitingToast } from '../../Toasts/WaitingSnackbars.tsx';

/**
 * Tells a moderator who waits: with a notice on the page, or with a box of the desktop application while its sharing panel
 * stands in for the page. Returns what ends it.
 */
export function announceWaitingUsers(roomStore: RoomStore, uiStore: UiStore) {
  const { waitingRoomManagement } = roomStore;
  const hostWindows = new HostWindows();

  const withdraw = () => {
    dismissWaitingSnackbars(WaitingToast.User, WaitingToast.Crowd);
    hostWindows.close();
    waitingRoomManagement.setWaitingSnackbarState(WaitingSnackbarState.Initial);
  };

  const announce = () => {
    const { waitingUsers, waitingSnackbarState: state } = waitingRoomManagement;
    const { isWebinar } = roomStore;
    const [first, second] = waitingUsers;
    // Whoever has the list of requests before them needs no notice.
    if (!first || uiStore.isWaitingRoomsOpen) {
      withdraw();
      return;
    }
    if (state === WaitingSnackbarState.CrowdWaiting || (!second && state !== WaitingSnackbarState.Initial)) return;

    if (uiStore.isDesktopAppSharingActive) {
      if (second) dismissWaitingSnackbars(WaitingToast.User);
      if (second) hostWindows.showCrowd(isWebinar);
      else hostWindows.showUser(first.waitId, first.name);
      return;
    }
    hostWindows.close();
    dismissWaitingSnackbars(...(second ? [WaitingToast.User] : [WaitingToast.User, WaitingToast.Crowd]));
    showWaitingSnackbar(uiStore.isCompact, second || isWebinar ? undefined : first);
  };

  const stop = reaction(
    () => [
      roomStore.isRoomJoined,
      roomStore.myPeer?.isModerator,
      uiStore.isDesktopAppSharingActive,
      ...waitingRoomManagement.waitingUsersIds,
    ],
    () => {
      const { isRoomJoined, myPeer, waitingRoomAudience } = roomStore;
      const isAsked = isRoomJoined && myPeer?.isModerator && waitingRoomAudience !== WaitingRoomAudience.Everybody;
      if (isAsked) announce();
      else withdraw();
    },
    { name: 'Waiting people', equals: compareShallow, fireImmediately: true },
  );
  return () => {
    stop();
    withdraw();
  };
}

/** The boxes of the desktop application. In a browser there are none. */
class HostWindows {
  private shownFor: string | null = null;

  /** Once for the same wait, however the person answers. */
  showUser(waitId: string, name: string) {
    if (!waitId || !name || this.shownFor === waitId) return;
    this.close();
    this.shownFor = waitId;
    void globalThis.desktopWaitingRoomApi?.showJoinRequest(waitId, name);
  }

  showCrowd(isWebinar: boolean) {
    this.close();
    this.shownFor = 'crowd';
    void globalThis.desktopWaitingRoomApi?.showCrowdJoinRequest(isWebinar);
  }

  close() {
    if (!this.shownFor) return;
    this.shownFor = null;
    void globalThis.desktopWaitingRoomApi?.hideCrowdJoinRequest();
    void globalThis.desktopWaitingRoomApi?.hideJoinRequest();
  }
}
