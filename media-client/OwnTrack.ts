/*
 * Gives an own captured source the shape of a received track, so that both can be handled alike.
 * Label, kind and platform track are copied once; pause state and scores are read from the source
 * each time, and pausing and resuming are passed on to it.
 */
import type { CapturedTrack } from './CapturedTrack.ts';
import { Emitter } from './Emitter.ts';
import type { Consumer, ReceivedTrack, ReceivedTrackEvents } from './types.ts';

/** An own published track as the own peer reports it. It keeps one platform track; a new one brings a new object. */
export class OwnTrack implements ReceivedTrack {
  readonly observer = new Emitter<ReceivedTrackEvents>();
  readonly isRemote = false;
  readonly isMuted = false;
  readonly label: ReceivedTrack['label'];
  readonly kind: ReceivedTrack['kind'];
  readonly mediaStreamTrack: MediaStreamTrack;
  readonly consumer: Consumer;

  constructor(
    private readonly source: CapturedTrack,
    readonly producerId: string,
  ) {
    this.label = source.label;
    this.kind = source.kind;
    this.mediaStreamTrack = source.mediaStreamTrack;
    // The id is derived from the producer's: "abc" gives "own-abc".
    this.consumer = { id: `own-${producerId}`, producerId, paused: false, availableSpatialLayers: [] };
  }

  get isPaused() {
    return this.source.isPaused;
  }

  get connectionScores() {
    return this.source.connectionScores;
  }

  /**
   * These four have nothing to do for an own track, but callers can still await them.
   */
  async mute() {}
  async unmute() {}
  async requestKeyFrame() {}
  async requestVideoPreferredLayers() {}

  pause() {
    return this.source.pause();
  }

  resume() {
    return this.source.resume();
  }
}
