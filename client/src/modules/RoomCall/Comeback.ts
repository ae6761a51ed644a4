import { when } from 'mobx';
import type { PeerAppData } from '../Peers/peerAppData.ts';
import { TrackStopReason } from '#shared/media.ts';
import { NoticeLevel } from '#shared/ui.ts';
import type { RoomCall } from './RoomCall.ts';

/** What the participant was doing when the connection was lost, and goes on with once the call is joined again. */
export class Comeback {
  private isUnderWay = false;
  private callId: string | undefined;
  /** The meeting that the participant was in is over, and the room has another one. */
  private isOtherMeeting = false;
  private wasOnStage = false;
  private lastHand: RaisedHand = {};

  constructor(private readonly call: RoomCall) {}

  /** Before the own peer goes. Who is lost again on the way back keeps what they had. */
  interrupt() {
    this.isUnderWay = true;
    const { peers, room } = this.call;
    if (!peers.myPeer) return;
    const { isOutOfScreen, isHandRaised, handRaisedAt } = peers.myPeer.appData;
    this.wasOnStage ||= room.isWebinar && !isOutOfScreen;
    this.lastHand = { isHandRaised, handRaisedAt };
  }

  /** Before the call is joined: what holds in the room by now decides what the participant may go on with. */
  async prepare() {
    const isMeetingKnown = this.identifyMeeting();
    if (this.isUnderWay) await Promise.all([isMeetingKnown, this.call.room.catchUpWithSettings()]);
  }

  /** As it was raised, for the others to know from the first moment on. */
  get raisedHand(): RaisedHand {
    const isKept = this.lastHand.isHandRaised && !this.isOtherMeeting && this.call.room.isHandRaisingAllowed;
    return isKept ? this.lastHand : {};
  }

  /** Once everybody is here: the stage has few places, and so has the room for what is shown. */
  async resume(startDevices: () => Promise<void>) {
    // What was meant for the people of one meeting is not for those of the next, viewers included.
    const isAmongOthers = this.isOtherMeeting && this.call.participant.client.peers.length > 1;
    this.isOtherMeeting = false;
    this.isUnderWay = false;
    await this.returnToStage(isAmongOthers);
    void this.resumeSharing(isAmongOthers);
    await startDevices();
  }

  /** In another meeting than the one that was lost nobody is seen or heard before they ask for it. */
  private async identifyMeeting() {
    const { participant, room } = this.call;
    await when(() => room.roomStateSync.isSynced || this.call.hasLeft);
    const { callId } = room.calls;
    if (this.callId && this.callId !== callId) {
      this.isOtherMeeting = true;
      participant.deviceStore.joinWithDevicesOff();
    }
    this.callId = callId;
  }

  private async returnToStage(isAmongOthers: boolean) {
    const { moderation, participant, peers, room } = this.call;
    const { wasOnStage } = this;
    this.wasOnStage = false;
    // Without the role nobody has a place there.
    if (!wasOnStage || isAmongOthers || !peers.myPeer || !participant.isWebinarHost) return;
    if (room.usersPeerOnScreenInWebinarReachedLimit) {
      participant.deviceStore.setShouldEnableCameraAfterJoin(false);
      this.warn('warnings.stageIsFull');
    } else await moderation.setIsPeerOutOfScreen(peers.myPeer, false);
  }

  private async resumeSharing(isAmongOthers: boolean) {
    const { screenTrackSharing, pdfTrackSharing } = this.call.participant;
    for (const [sharing, notice] of [
      [screenTrackSharing, 'warnings.screenNoLongerShared'],
      [pdfTrackSharing, 'warnings.fileNoLongerShared'],
    ] as const) {
      if (!sharing.isInterrupted || (!isAmongOthers && (await sharing.resume()))) continue;
      await sharing.disable(TrackStopReason.FailedToScreenshare);
      this.warn(notice);
    }
  }

  private warn(message: string) {
    this.call.room.rootStore.uiStore.setCommonToast({ message, type: NoticeLevel.Warn });
  }
}

type RaisedHand = Pick<PeerAppData, 'isHandRaised' | 'handRaisedAt'>;
