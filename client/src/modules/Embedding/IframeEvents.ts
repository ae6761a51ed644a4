/*
 * Carries out the commands of the framing page and posts the outcome back to it. A window message
 * is checked for its sender, its command name and a joined call, in that order, and then goes to
 * its entry in the command table, which works on the participant or the room. Device commands are
 * asynchronous and answer when the device has settled. Apart from that, changes of the app state
 * arrive over the event bus and become the start and finish of a call.
 */
import { when } from 'mobx';
import { type BusEvent, eventBus, subscribe } from '../Bus/eventBus.ts';
import type { ParticipantStore } from '../Participant/ParticipantStore.ts';
import { RoomRole } from '#shared/roles.ts';
import type { RoomStore } from '../Room/RoomStore.ts';
import { AppEvent, AppState } from '#shared/busEvents.ts';
import { TrackLabel, TrackToggleSource } from '#shared/media.ts';
import { isFromEmbeddingPage, postToEmbeddingPage as post } from './embeddingPage.ts';
import {
  IframeApiCommand,
  IframeApiError,
  IframeApiEvent,
  type IframeDevice,
  type IframeDeviceAction,
} from './iframeApi.ts';

interface IframeEventsParams {
  participant: Pick<
    ParticipantStore,
    | 'isVideoDisabled'
    | 'isAudioDisabled'
    | 'enableVideo'
    | 'disableVideo'
    | 'enableAudio'
    | 'disableAudio'
    | 'deviceStore'
  >;
  room: Pick<RoomStore, 'roomCall' | 'grid' | 'myPeer'>;
}

/**
 * Lets the page that frames the client work this person's devices and choose the tile that fills the window, and tells
 * it when a call starts and ends. It listens as long as the client runs.
 */
export class IframeEvents {
  private readonly participant: IframeEventsParams['participant'];
  private readonly room: IframeEventsParams['room'];

  constructor({ participant, room }: IframeEventsParams) {
    this.participant = participant;
    this.room = room;
    eventBus.register(this);
    this.init();
  }

  init() {
    globalThis.window?.addEventListener('message', this.handleWindowMessage);
  }

  /**
   * Takes back both registrations of the constructor: the window listener and the place on the
   * event bus.
   */
  dispose() {
    globalThis.window?.removeEventListener('message', this.handleWindowMessage);
    eventBus.unregister(this);
  }

  /**
   * A field with an arrow function keeps `this` and is the same function each time, which
   * removeEventListener needs to find it.
   */
  readonly handleWindowMessage = (message: MessageEvent) => {
    if (!isFromEmbeddingPage(message)) return;
    // Data of null or undefined becomes an empty record, and a bare text has no `event`, so
    // neither throws here and both fail the next check.
    const { event, participantId } = (message.data ?? {}) as { event?: unknown; participantId?: unknown };
    if (!this.isValidCommand(event)) return;
    // A message from elsewhere or with an unknown name gets no answer at all, but a proper command
    // outside a call is told not_in_call.
    if (!this.room.roomCall?.isJoinedCall) {
      post({ event: IframeApiEvent.RoomError, code: IframeApiError.NotInCall });
      return;
    }
    // Nobody waits for the result, so another command can begin while this one is still busy with
    // its device.
    void this.commands[event](participantId);
  };

  @subscribe(AppEvent.ChangeAppState)
  handleChangeAppState({ payload }: BusEvent<typeof AppEvent.ChangeAppState>) {
    // Other states send nothing. No state is remembered, so two joins in a row are two starts.
    if (payload === AppState.RoomJoined) post(IframeApiEvent.StartCall);
    if (payload === AppState.RoomLeft) post(IframeApiEvent.FinishCall);
  }

  isValidCommand(name: unknown): name is IframeApiCommand {
    // Compares with the wire texts, not the keys: 'zk_enable_camera' passes, 'EnableCamera' does
    // not. This also guards the lookup in the command table, where an unknown name would give
    // nothing to call.
    return (Object.values(IframeApiCommand) as unknown[]).includes(name);
  }

  handleDevicesStateCommand() {
    const { isVideoDisabled, isAudioDisabled, deviceStore } = this.participant;
    post({
      event: IframeApiEvent.DevicesState,
      camera: stateOf(deviceStore.cameraError, isVideoDisabled),
      microphone: stateOf(deviceStore.microphoneError, isAudioDisabled),
    });
  }

  handleGetParticipantsCommand() {
    // If the call has gone, the page gets an empty list rather than no answer.
    const peers = this.room.roomCall?.peers.all ?? [];
    const participants = peers.map(({ peerId: id, name, appData }) => ({
      id,
      name: name || '',
      role: appData.roleInRoom || RoomRole.Guest,
    }));
    post({ event: IframeApiEvent.ParticipantsList, participants });
  }

  /**
   * The id comes from the page unchecked, its type merely asserted; one that finds no peer ends in
   * participant_not_found.
   */
  handleParticipantEnterFullscreenCommand(participantId: string) {
    const peer = this.room.roomCall?.peers.getPeer(participantId);
    if (!peer) {
      post({ event: IframeApiEvent.RoomError, code: IframeApiError.ParticipantNotFound });
      return;
    }
    // A peer may have slots for other tracks; without one labelled as the camera there is nothing
    // to open, and the page gets an error instead of a change of view.
    const slot = peer.slots.all.find(({ videoTrackLabel }) => videoTrackLabel === TrackLabel.Camera);
    if (!slot) {
      post({ event: IframeApiEvent.RoomError, code: IframeApiError.ParticipanHasNoCamera });
      return;
    }
    this.room.grid.slots.fullScreen.open(slot.slotId);
    post({ event: IframeApiEvent.ParticipantFullscreenChanged, view: 'enter_fullscreen', participantId });
  }

  handleParticipantLeaveFullscreenCommand() {
    const { fullScreen } = this.room.grid.slots;
    const { slot } = fullScreen;
    // Read before closing, so that the answer can still name whose tile it was. It is empty when
    // no slot was open or the slot was not a peer's, and the page is answered even then.
    const participantId = slot?.isPeerSlot() ? slot.peer.peerId : '';
    fullScreen.close();
    post({ event: IframeApiEvent.ParticipantFullscreenChanged, view: 'leave_fullscreen', participantId });
  }

  postDeviceOpResultEvent(device: IframeDevice, action: IframeDeviceAction, succeeded: boolean) {
    // Success has an event for each device and action, failure has one for all of them, so device
    // and action are sent along to tell which attempt failed.
    post({ event: succeeded ? done[device][action] : IframeApiEvent.DeviceError, device, action });
  }

  /** The page may ask for a device as soon as it hears of the call, a moment before what is permitted is known. */
  private waitForOwnPeer() {
    // Leaving the call ends the wait as well. After 5 seconds `when` rejects, which is swallowed:
    // the command then goes on and reports whatever the device call returns.
    const isKnown = () => Boolean(this.room.myPeer) || !this.room.roomCall?.isJoinedCall;
    return when(isKnown, { timeout: 5000 }).catch(() => {});
  }

  /**
   * The Record type makes the compiler ask for an entry for each command, so a new one cannot be
   * forgotten here.
   */
  private readonly commands: Record<IframeApiCommand, (participantId: unknown) => unknown> = {
    [IframeApiCommand.EnableCamera]: async () => {
      const { participant } = this;
      // The state of the camera is read after this wait, since it may change meanwhile. A camera
      // that is on by then is reported as enabled without a further call.
      await this.waitForOwnPeer();
      this.postDeviceOpResultEvent(
        'camera',
        'enable',
        !participant.isVideoDisabled || (await participant.enableVideo()),
      );
    },
    // A device that is only just going on, as at the start of a call, is not off yet.
    [IframeApiCommand.DisableCamera]: async () => {
      const { participant } = this;
      const isOffForGood = participant.isVideoDisabled && !participant.deviceStore.shouldEnableCameraAfterJoin;
      this.postDeviceOpResultEvent('camera', 'disable', isOffForGood || (await participant.disableVideo()));
    },
    [IframeApiCommand.EnableMicrophone]: async () => {
      const { participant } = this;
      await this.waitForOwnPeer();
      const isOn = !participant.isAudioDisabled || (await participant.enableAudio(TrackToggleSource.IframeApi));
      this.postDeviceOpResultEvent('microphone', 'enable', isOn);
    },
    [IframeApiCommand.DisableMicrophone]: async () => {
      const { participant } = this;
      // Disabled with the flag still set gives false, so disableAudio runs; disabled without the
      // flag gives true, and the answer goes out at once.
      const isOffForGood = participant.isAudioDisabled && !participant.deviceStore.shouldEnableMicrophoneAfterJoin;
      const isOff = isOffForGood || (await participant.disableAudio(TrackToggleSource.IframeApi));
      this.postDeviceOpResultEvent('microphone', 'disable', isOff);
    },
    [IframeApiCommand.DevicesState]: () => this.handleDevicesStateCommand(),
    [IframeApiCommand.GetParticipants]: () => this.handleGetParticipantsCommand(),
    [IframeApiCommand.ParticipantEnterFullscreen]: (id) => this.handleParticipantEnterFullscreenCommand(id as string),
    [IframeApiCommand.ParticipantLeaveFullscreen]: () => this.handleParticipantLeaveFullscreenCommand(),
  };
}

/**
 * An error outweighs the switch: 'NotAllowedError' on a device that is off gives 'error', while an
 * empty text counts as no error.
 */
const stateOf = (error: unknown, isOff: boolean) => (error ? 'error' : isOff ? 'disabled' : 'enabled');

/**
 * Stands below the class that uses it, which works because it is read when a command runs, long
 * after the module has loaded.
 */
const done = {
  camera: { enable: IframeApiEvent.CameraEnabled, disable: IframeApiEvent.CameraDisabled },
  microphone: { enable: IframeApiEvent.MicrophoneEnabled, disable: IframeApiEvent.MicrophoneDisabled },
} as const;
