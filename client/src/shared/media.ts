/** What a media track carries; every local and remote track has one. */
export const TrackLabel = {
  Board: 'board',
  Broadcast: 'broadcast',
  Camera: 'camera',
  CameraPreview: 'camera-preview',
  Microphone: 'microphone',
  MicrophonePreview: 'microphone-preview',
  ScreenVideo: 'screen-video',
  ScreenAudio: 'screen-audio',
  CustomVideo: 'custom-video',
  CustomAudio: 'custom-audio',
  Unknown: 'unknown',
} as const;
export type TrackLabel = (typeof TrackLabel)[keyof typeof TrackLabel];

/** Devices that a moderator can switch off for others. */
export const MediaKind = {
  Camera: 'camera',
  Microphone: 'microphone',
  SharedScreenMedia: 'sharedScreenMedia',
} as const;
export type MediaKind = (typeof MediaKind)[keyof typeof MediaKind];

/** Why screen sharing is switched off. */
export const TrackStopReason = {
  /** No usable video track was obtained. */
  MissingTrack: 'missing_track',
  /** The captured window or screen is gone, or the browser stopped the capture. */
  ScreenVideoEnded: 'screen_video_ended',
  SwitchOffDevices: 'switch_off_devices',
  FailedToScreenshare: 'failed_to_screenshare',
  CloseScreenSharing: 'close_screen_sharing',
  /** The sharing mode of the desktop application was left. */
  DesktopCloseScreenSharing: 'desktop_close_screen_sharing',
} as const;
export type TrackStopReason = (typeof TrackStopReason)[keyof typeof TrackStopReason];

/** Who turned a device on or off. */
export const TrackToggleSource = {
  JoinAuto: 'joinAuto',
  Button: 'button',
  Hotkey: 'hotkey',
  Pip: 'pip',
  IframeApi: 'iframeApi',
  DeviceChange: 'deviceChange',
  PermissionLost: 'permissionLost',
} as const;
export type TrackToggleSource = (typeof TrackToggleSource)[keyof typeof TrackToggleSource];

/** Why the microphone flag changed. */
export const TrackStateReason = {
  Publish: 'publish',
  Resume: 'resume',
  Pause: 'pause',
  Deleted: 'deleted',
  DeleteNoTrack: 'deleteNoTrack',
  EnableFailed: 'enableFailed',
  DisableFailed: 'disableFailed',
  TrackForceClosed: 'trackForceClosed',
  MediaStreamTrackEnded: 'mediaStreamTrackEnded',
  StoreReset: 'storeReset',
  JoinFormPersist: 'joinFormPersist',
  DevicesSettingsMount: 'devicesSettingsMount',
} as const;
export type TrackStateReason = (typeof TrackStateReason)[keyof typeof TrackStateReason];

/** The scale of the microphone level: the measured level times 100, rounded and capped at `MAX`. */
export const AudioLevel = {
  MIN: 0,
  TALK_WHILE_MUTED: 9,
  MAX: 10,
} as const;
export type AudioLevel = (typeof AudioLevel)[keyof typeof AudioLevel];

/** The platform that a participant's client reports to the others in a call. */
export const ClientPlatform = {
  Web: 'web',
  Desktop: 'desktop',
  Mobile: 'mobile',
  iOS: 'ios',
  Android: 'android',
} as const;
export type ClientPlatform = (typeof ClientPlatform)[keyof typeof ClientPlatform];

/** The kind of a demonstration in `StartDemo` and `StopDemo`. */
export const DemoType = {
  Board: 'board',
  Pdf: 'pdf',
  Broadcast: 'broadcast',
  ScreenSharing: 'screenSharing',
  EmbeddedContent: 'embeddedContent',
} as const;
export type DemoType = (typeof DemoType)[keyof typeof DemoType];

/** What the network notices say; also the keys of their texts. */
export const NetworkNoticeScenario = {
  NetworkIssue: 'networkIssue',
  NetworkIssueUnactionable: 'networkIssueUnactionable',
  DeviceOverload: 'deviceOverload',
  DeviceOverloadUnactionable: 'deviceOverloadUnactionable',
  QualityReduced: 'qualityReduced',
  QualityReducedHideOffered: 'qualityReducedHideOffered',
  QualityRestoring: 'qualityRestoring',
  SeverelyDegraded: 'severelyDegraded',
  Recovered: 'recovered',
} as const;
export type NetworkNoticeScenario = (typeof NetworkNoticeScenario)[keyof typeof NetworkNoticeScenario];

/** What the client does to received video while the network is bad. */
export const VideoRestriction = {
  LayersLowered: 'layers-lowered',
  PeersVideoHidden: 'peers-video-hidden',
} as const;
export type VideoRestriction = (typeof VideoRestriction)[keyof typeof VideoRestriction];
