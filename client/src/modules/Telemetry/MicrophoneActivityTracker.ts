/*
 * Turns volume events into reports that the microphone is in use or has fallen silent.
 */
import { type BusEvent, eventBus, subscribe } from '../Bus/eventBus.ts';
import { CallEvent } from '#shared/busEvents.ts';
import type { Metrics } from './Metrics.ts';

/** Whether the person speaks. Short pauses belong to speaking. */
export class MicrophoneActivityTracker {
  readonly SPEACH_PAUSES_THRESHOLD = 5000;
  private silenceTimer: ReturnType<typeof setTimeout> | undefined;

  constructor(private readonly metrics: Pick<Metrics, 'trackMicrophoneInUse'>) {
    eventBus.register(this);
  }

  @subscribe(CallEvent.MyPeerAudioVolumeChanged)
  handleLastActiveSpeakerChanged({ payload: { volume } }: BusEvent<typeof CallEvent.MyPeerAudioVolumeChanged>) {
    // A waiting timer means that silence was not reported yet, so sound within the five seconds
    // only cancels it and needs no new `true`.
    const wasPausing = this.silenceTimer !== undefined;
    clearTimeout(this.silenceTimer);
    this.silenceTimer = undefined;
    if (volume > 0) {
      if (!wasPausing) this.metrics.trackMicrophoneInUse(true);
      return;
    }
    // Each event of zero volume starts the five seconds anew.
    this.silenceTimer = setTimeout(() => {
      this.silenceTimer = undefined;
      this.metrics.trackMicrophoneInUse(false);
    }, this.SPEACH_PAUSES_THRESHOLD);
  }
}
