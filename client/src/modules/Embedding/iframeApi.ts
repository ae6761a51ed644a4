/*
 * Spells out the messages between the framing page and the client: commands coming in, events
 * going out, and the codes of errors. Each constant object has a type of the same name made from
 * its values, so one import serves both as value and as type. Keys can be renamed within the
 * client, but a changed value breaks the pages that use it.
 */
import type { RoomRole } from '#shared/roles.ts';

// What a page that frames the client and the client say to each other. The values go over the wire.

export const IframeApiCommand = {
  EnableMicrophone: 'zk_enable_microphone',
  DisableMicrophone: 'zk_disable_microphone',
  EnableCamera: 'zk_enable_camera',
  DisableCamera: 'zk_disable_camera',
  DevicesState: 'zk_report_devices_state',
  GetParticipants: 'zk_get_participants',
  /** Comes with the `participantId`. */
  ParticipantEnterFullscreen: 'zk_participant_enter_fullscreen',
  ParticipantLeaveFullscreen: 'zk_participant_leave_fullscreen',
} as const;
/**
 * The union of the texts themselves, such as 'zk_enable_camera', not of the keys.
 */
export type IframeApiCommand = (typeof IframeApiCommand)[keyof typeof IframeApiCommand];

export const IframeApiEvent = {
  StartCall: 'zk_start_call',
  FinishCall: 'zk_finish_call',
  DevicesState: 'zk_devices_state',
  MicrophoneEnabled: 'zk_microphone_enabled',
  MicrophoneDisabled: 'zk_microphone_disabled',
  CameraEnabled: 'zk_camera_enabled',
  CameraDisabled: 'zk_camera_disabled',
  DeviceError: 'zk_device_error',
  RoomError: 'zk_room_error',
  ParticipantsList: 'zk_participants_list',
  ParticipantFullscreenChanged: 'zk_participant_fullscreen_changed',
} as const;
export type IframeApiEvent = (typeof IframeApiEvent)[keyof typeof IframeApiEvent];

/**
 * Sent as the `code` of a RoomError.
 */
export const IframeApiError = {
  NotInCall: 'not_in_call',
  ParticipantNotFound: 'participant_not_found',
  ParticipanHasNoCamera: 'participant_has_no_camera',
} as const;
export type IframeApiError = (typeof IframeApiError)[keyof typeof IframeApiError];

export type IframeDevice = 'camera' | 'microphone';
export type IframeDeviceAction = 'enable' | 'disable';
/**
 * What a device report says of each device; 'error' takes the place of the other two.
 */
type DeviceState = 'enabled' | 'disabled' | 'error';

/**
 * Hides the DOM's global Event type within this module.
 */
type Event = typeof IframeApiEvent;

/** Start and end of a call are bare texts, everything else is a record. */
export type IframeApiMessage =
  | Event['StartCall']
  | Event['FinishCall']
  | { event: Event['DevicesState']; camera: DeviceState; microphone: DeviceState }
  | {
      /**
       * One shape for success and failure: a DeviceError with action 'enable' means that the
       * device did not go on.
       */
      event: Event['MicrophoneEnabled' | 'MicrophoneDisabled' | 'CameraEnabled' | 'CameraDisabled' | 'DeviceError'];
      device: IframeDevice;
      action: IframeDeviceAction;
    }
  | { event: Event['RoomError']; code: IframeApiError }
  | { event: Event['ParticipantsList']; participants: { id: string; name: string; role: RoomRole }[] }
  | {
      event: Event['ParticipantFullscreenChanged'];
      view: 'enter_fullscreen' | 'leave_fullscreen';
      /**
       * Empty when fullscreen is left and no participant's tile was open.
       */
      participantId: string;
    };
