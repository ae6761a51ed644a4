import { action, autorun, observable, when } from 'mobx';
import { NoticeLevel } from '#shared/ui.ts';
import { Absence } from './Absence.ts';
import type { RoomCall } from './RoomCall.ts';

/** What the participant was doing when the connection was lost, and goes on with once the call is joined again. */
export class Comeback {
  /** The call was lost, and it is not decided yet what goes on in the one that is joined next. */
  private isUnderWay = false;
  /** Until the person is on the stage of the webinar again, or it is known that they won't be. */
  @observable accessor isReturningToStage = false;
  /** Until the person knows that it has ended. */
  private wasScreenShared = false;
  /** Camera and microphone that were on, and stay off until it is known which meeting this is. */
  private heldBack = { camera: false, microphone: false };
  /** The meeting in which everything was on last. */
  private callId: string | undefined;
  readonly absence = new Absence();
  /** Fires when the connection of the latest join is given up. */
  private visit = new AbortController();
  /** The visit for which the meeting is being asked for, or was. */
  private askedVisit: AbortController | undefined;
  /** Whether the service has told of the running call since that connection was opened. */
  private isCallKnown = () => false;

  constructor(private readonly call: RoomCall) {}

  /** The line is lost. It may still come back without a new join. */
  loseLine() {
    this.absence.begin();
  }

  /** Whether only the person may bring themselves back: it may be the turn of somebody else by now. */
  get isUpToPerson(): boolean {
    const { participant, room } = this.call;
    // Nobody sits at its page.
    if (participant.isRecorder) return false;
    const hadTurn = room.isWebinar ? participant.isWebinarHost : room.waitingRoom.hasLetIn;
    return hadTurn && this.absence.isPastTurn;
  }

  /** Before the own peer and what is shared go. Who is lost again on the way back keeps what they had. */
  interrupt() {
    this.stop();
    this.absence.begin();
    this.isUnderWay = true;
    const { participant, peers, room } = this.call;
    this.wasScreenShared ||= !participant.screenTrackSharing.isDisabled;
    if (!peers.myPeer) return;
    if (room.isWebinar && !peers.myPeer.appData.isOutOfScreen) this.setIsReturningToStage(true);
  }

  /** Before the realtime connection is opened, which brings the state of the running call. */
  prepare() {
    const { room } = this.call;
    // That may be the call before.
    const { activeCall } = room.calls;
    this.isCallKnown = () => room.calls.activeCall !== activeCall;
    this.visit = new AbortController();
  }

  /** The call is joined. */
  arrive() {
    this.absence.watch();
    if (!this.isUnderWay) void this.noteMeeting(this.visit.signal);
  }

  /** The connection is given up: nothing goes on by itself any more. */
  stop() {
    this.visit.abort();
    this.absence.stop();
  }

  /** Once everybody is here: the stage has few places, and so has the room for what is shown. */
  async resume(startDevices: () => Promise<void>) {
    const { isUnderWay, visit } = this;
    const { signal } = visit;
    // The line was lost for a moment while the meeting is being asked for: that goes on.
    if (isUnderWay && this.askedVisit === visit) return;
    const isOtherMeeting = isUnderWay && this.absence.isLong && !(await this.isSameMeeting(signal));
    if (signal.aborted) return;
    this.isUnderWay = false;

    const { participant, room } = this.call;
    // What was meant for the people of one meeting is not for those of the next, viewers included.
    const isAmongOthers = isOtherMeeting && participant.client.peers.length > 1;
    if (isUnderWay && !isAmongOthers) await this.returnToStage();
    if (signal.aborted) return;
    await Promise.all([this.resumeSharing(isAmongOthers), startDevices()]);

    // Who is lost again before everything is on has been away since the first time.
    if (signal.aborted || room.isConnectionLost) return;
    this.setIsReturningToStage(false);
    this.absence.end();
    await this.noteMeeting(signal);
  }

  /** After a long absence nobody is seen or heard in another meeting before they ask for it. */
  private async isSameMeeting(signal: AbortSignal): Promise<boolean> {
    const { participant, peers, room } = this.call;
    const { deviceStore } = participant;
    const { heldBack } = this;
    heldBack.camera ||= deviceStore.shouldEnableCameraAfterJoin;
    heldBack.microphone ||= deviceStore.shouldEnableMicrophoneAfterJoin;
    deviceStore.joinWithDevicesOff();
    // What the person switches meanwhile stays so.
    const stopFollowing = autorun(() => {
      if (deviceStore.shouldEnableCameraAfterJoin) heldBack.camera = false;
      if (deviceStore.shouldEnableMicrophoneAfterJoin) heldBack.microphone = false;
      if (peers.myPeer?.appData.isOutOfScreen === false) this.setIsReturningToStage(false);
    });
    this.askedVisit = this.visit;
    const isKnown = await when(this.isCallKnown, { timeout: WAIT_FOR_CALL_MS, signal }).then(
      () => true,
      () => false,
    );
    stopFollowing();
    // Lost once more: then they wait on.
    if (signal.aborted) return false;

    this.heldBack = { camera: false, microphone: false };
    const isSame = isKnown && this.callId !== undefined && this.callId === room.calls.callId;
    if (isSame && heldBack.camera) deviceStore.setShouldEnableCameraAfterJoin(true);
    if (isSame && heldBack.microphone) deviceStore.setShouldEnableMicrophoneAfterJoin(true);
    return isSame;
  }

  private async noteMeeting(signal: AbortSignal) {
    await when(this.isCallKnown, { signal }).catch(() => {});
    // A computer that was asleep may hear of the next meeting before it notices that it has lost this one.
    if (!signal.aborted && !this.absence.isLong) this.callId = this.call.room.calls.callId;
  }

  @action private setIsReturningToStage(value: boolean) {
    this.isReturningToStage = value;
  }

  private async returnToStage() {
    const { moderation, participant, peers, room } = this.call;
    // Without the role nobody has a place there.
    if (!this.isReturningToStage || !peers.myPeer || !participant.isWebinarHost) return;
    if (room.usersPeerOnScreenInWebinarReachedLimit) {
      participant.deviceStore.setShouldEnableCameraAfterJoin(false);
      this.warn('warnings.stageIsFull');
    } else if (await moderation.setIsPeerOutOfScreen(peers.myPeer, false)) {
      // Everybody is told of it by another line than that of the answer.
      const isBack = () => peers.myPeer?.appData.isOutOfScreen === false;
      await when(isBack, { timeout: WAIT_FOR_STAGE_MS, signal: this.visit.signal }).catch(() => {});
    }
  }

  /** The shared file, with what is drawn on it. A screen stays ended: something else may be open there by now. */
  private async resumeSharing(isAmongOthers: boolean) {
    const { pdfTrackSharing: file, screenTrackSharing: screen } = this.call.participant;
    if (this.wasScreenShared && screen.isDisabled) this.warn('warnings.screenNoLongerShared');
    this.wasScreenShared = false;
    if (!file.isInterrupted || (!isAmongOthers && (await file.resume()))) return;
    await file.disable();
    this.warn('warnings.fileNoLongerShared');
  }

  private warn(message: string) {
    this.call.room.rootStore.uiStore.setCommonToast({ message, type: NoticeLevel.Warn });
  }
}

const WAIT_FOR_CALL_MS = 15_000;
const WAIT_FOR_STAGE_MS = 1000;
