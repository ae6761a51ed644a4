import { action, compareShallow, computed, observable, reaction, when } from 'mobx';
import type { MediaClientEvents } from '#media-client/types.ts';
import { t } from '#locales/i18n.ts';
import { getErrorText } from '../Api/apiErrors.ts';
import { lock } from '../Api/lock.ts';
import type { ParticipantStore } from '../Participant/ParticipantStore.ts';
import { settings } from '../../settings.ts';
import { EFFECTS_SDK_VERSION } from '#shared/constants.ts';
import { showErrorNotice } from '#ui-kit/toasts.tsx';
import { tryLoadScript } from '../Chunks/loadScript.ts';
import { featureFlags } from '../Telemetry/featureFlags.ts';
import { logger } from '../Telemetry/logger.ts';
import { TelemetryCollector, TelemetryEvent } from '../Telemetry/TelemetryCollector.ts';

export const EffectsSDKLoadState = { Failed: -1, Unknown: 0, Loaded: 1 } as const;
export type EffectsSDKLoadState = (typeof EffectsSDKLoadState)[keyof typeof EffectsSDKLoadState];

/** The camera waits so long for a kit that is being loaded: it is large, and without it the others see the room. */
const KIT_TIMEOUT_MS = 30_000;

/** A failure that goes on is reported once in this time. */
const FAIL_DEDUP_WINDOW_MS = 15_000;

/** Whether video effects can be had, and whether the participant wants noise suppression. */
export class EffectsSDKStore {
  /** The key of the text that tells why there are no effects. */
  @observable accessor error: 'errors.effectsSdkNotLoaded' | null = null;
  @observable accessor isBusy = false;
  @observable accessor isDenoiserInitializing = false;
  @observable accessor state: EffectsSDKLoadState = EffectsSDKLoadState.Unknown;
  /** For those who have not chosen. */
  @observable private accessor isDenoiserOnByDefault = true;
  private readonly recentFailTimestamps = new Map<string, number>();

  constructor(readonly participantStore: ParticipantStore) {
    this.followKits();
    // Not only the switch decides: the plan, the stored choice and the flag may arrive when the microphone is on, which
    // on an iPhone was opened for the level meter.
    reaction(
      () => [participantStore.isNoiseSuppressionAvailable && this.isDenosierEnabled, participantStore.microphoneTrack],
      ([isOn]) =>
        void (isOn ? participantStore.enableMicNoiseSuppression() : participantStore.disableMicNoiseSuppression()),
      { equals: compareShallow, name: 'Noise suppression' },
    );
  }

  @computed get isDenosierEnabled(): boolean {
    return this.participantStore.userSettings.isDenoiserEnabled ?? this.isDenoiserOnByDefault;
  }

  @computed get isLoaded() {
    return this.state === EffectsSDKLoadState.Loaded;
  }

  /** Starts the effects kit, where there is one, and shows the effects that the person had the last time. */
  @lock() async init() {
    await Promise.all([this.startKit(), this.loadDenoiserDefaultState()]);
  }

  /** Resolves when it is known whether effects can be had, or when nobody needs them any more. */
  async waitForKit(isCalledOff: () => boolean) {
    const isKnown = () => this.state !== EffectsSDKLoadState.Unknown || this.error !== null;
    await when(() => isKnown() || isCalledOff(), { timeout: KIT_TIMEOUT_MS }).catch(() => {});
  }

  private async startKit() {
    if (!isKitInPage() && !(await loadKit())) {
      this.setError('errors.effectsSdkNotLoaded');
      return;
    }
    const { participantStore } = this;
    try {
      const isStarted = await participantStore.client.initEffectsSDK();
      const { effects } = participantStore.userSettings;
      if (isStarted && effects) {
        await participantStore.cameraPreviewTrack?.applyEffects(effects);
        await participantStore.cameraTrack?.applyEffects(effects);
      }
      this.setState(isStarted ? EffectsSDKLoadState.Loaded : EffectsSDKLoadState.Failed);
    } catch (error) {
      this.setError('errors.effectsSdkNotLoaded');
      logger.error('ESDK: initialization of EffectsSDK failed', { error, case: 'EffectsSDK.init()' });
    }
  }

  /** The choice of the person, who finds it again the next time. */
  @action setDenoiserState(isEnabled: boolean) {
    this.participantStore.userSettings.setDenoiserEnabled(isEnabled);
  }
  /** A choice that nobody made. */
  @action setEnabled(isEnabled: boolean) {
    this.isDenoiserOnByDefault = isEnabled;
  }
  @action setDenoiserInitializing(isInitializing: boolean) {
    this.isDenoiserInitializing = isInitializing;
  }
  @action private setState(state: EffectsSDKLoadState) {
    this.state = state;
  }
  @action private setError(error: typeof this.error) {
    this.error = error;
  }

  private async loadDenoiserDefaultState() {
    await featureFlags.waitForInit();
    this.setEnabled(featureFlags.getFlagValue('denoiserEnabledByDefaultForNewUsers'));
  }

  /** For the life of the page, as the media client. */
  private followKits() {
    const { observer } = this.participantStore.client;
    observer.on('denoiser-initializing', (isInitializing) => this.setDenoiserInitializing(isInitializing));
    observer.on('denoiser-enabled', () => {
      this.setDenoiserState(true);
      count(TelemetryEvent.DenoiserEnabled);
    });
    observer.on('denoiser-fallback', () => count(TelemetryEvent.DenoiserFallback));
    observer.on('denoiser-failed', (failure) => this.handleDenoiserFailure(failure));
    observer.on('effects-enabled', () => count(TelemetryEvent.EffectsEnabled));
    observer.on('effects-disabled', () => count(TelemetryEvent.EffectsDisabled));
    observer.on('effects-failed', (failure) => this.handleEffectsFailure(failure));
  }

  private handleDenoiserFailure({ cause, error }: MediaClientEvents['denoiser-failed']) {
    showErrorNotice(t('room.microphone.noiseSuppressionError'), { toastId: 'audio-effects-error' });
    this.setDenoiserState(false);
    if (this.isRecentError(error ? getErrorText(error) : (cause ?? 'denoiser-failed'))) return;
    TelemetryCollector.pushEvent(TelemetryEvent.DenoiserFailed, { success: 'false' });
  }

  private handleEffectsFailure({ cause, operation, error }: MediaClientEvents['effects-failed']) {
    if (operation === 'enable' || /session initialization/i.test(cause ?? '')) {
      showErrorNotice(t('room.camera.videoEffectsError'), { toastId: 'video-effects-failed' });
    }
    const context = { cause, operation, error, case: 'watchESDKEvents' };
    if (this.isRecentError(error ? getErrorText(error) : (cause ?? 'effects-failed'))) {
      logger.debug('ESDK: video effects error', context);
      return;
    }
    logger.error('ESDK: video effects error', context);
    TelemetryCollector.pushEvent(TelemetryEvent.EffectsFailed, operation ? { operation } : {});
  }

  private isRecentError(key: string): boolean {
    const reportedAt = this.recentFailTimestamps.get(key);
    if (reportedAt !== undefined && Date.now() - reportedAt < FAIL_DEDUP_WINDOW_MS) return true;
    this.recentFailTimestamps.set(key, Date.now());
    return false;
  }
}

/** The installation's own copy of the script, else the maker's, which must be the very same file. */
async function loadKit(): Promise<boolean> {
  const load = (url: string, integrity = '') => tryLoadScript(url, undefined, undefined, { type: 'module', integrity });
  // Where it is missing, a server may answer with a page.
  if ((await load(`/esdk/${EFFECTS_SDK_VERSION}/tsvb-web.js`)) && isKitInPage()) return true;
  const { effectsKitOrigin, effectsKitHash } = settings;
  if (!effectsKitOrigin || !effectsKitHash) return false;
  return load(`${effectsKitOrigin}/sdk/web/${EFFECTS_SDK_VERSION}/tsvb-web.js`, effectsKitHash);
}

const isKitInPage = () => 'tsvb' in globalThis;

function count(event: TelemetryEvent) {
  TelemetryCollector.pushEvent(event, { success: 'true' });
}
