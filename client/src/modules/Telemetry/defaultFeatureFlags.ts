import type { IgnoreErrorsConfig } from './TelemetryCollector.ts';

/** Every flag that the service may switch, with the type of its value. */
export interface FeatureFlagValues {
  afterRegisterPopup: boolean;
  offMicSpeechNotification: boolean;
  /** Overrides of the media configuration. */
  mediaConfig: Record<string, unknown>;
  autoJoinWithoutJoinForm: boolean;
  kinescopeHLS: boolean;
  microboard: boolean;
  preferredVideoCodec: string;
  afterRegistrationOnboarding: boolean;
  preferRelayForForeignParticipants: boolean;
  logLevel: string;
  vqFirstVisitNewPath: boolean;
  denoiserEnabledByDefaultForNewUsers: boolean;
  ignoreErrorsFaro: IgnoreErrorsConfig;
  vqReEntryFromLandingNoGroups: boolean;
  chatImagesPreview: { enabled?: boolean; maxImageSizeB?: number };
  vqTariffPageUpgrade: boolean;
  preferredDC: string | undefined;
  vq45MinutesLimitReEntryRestriction: boolean;
  chatExcludedLinkPatterns: readonly string[];
  encodedScreenSharing: boolean;
  encodedPdfSharing: boolean;
  hideParticipantsCounter: boolean;
  networkQualityEnabled: boolean;
}

export type FeatureFlag = keyof FeatureFlagValues;

/** What readers of a value get until the service has one. Whether a flag is on is the service's word alone. */
export const defaultFeatureFlags: Readonly<FeatureFlagValues> = Object.freeze({
  afterRegisterPopup: false,
  offMicSpeechNotification: false,
  mediaConfig: {},
  autoJoinWithoutJoinForm: false,
  kinescopeHLS: false,
  microboard: false,
  preferredVideoCodec: 'vp9',
  afterRegistrationOnboarding: true,
  preferRelayForForeignParticipants: false,
  logLevel: 'debug',
  vqFirstVisitNewPath: false,
  denoiserEnabledByDefaultForNewUsers: true,
  ignoreErrorsFaro: { errors: [] },
  vqReEntryFromLandingNoGroups: false,
  chatImagesPreview: {},
  vqTariffPageUpgrade: false,
  preferredDC: undefined,
  vq45MinutesLimitReEntryRestriction: false,
  chatExcludedLinkPatterns: [],
  encodedScreenSharing: false,
  encodedPdfSharing: false,
  hideParticipantsCounter: false,
  networkQualityEnabled: false,
});
