import { TrackLabel } from '#shared/media.ts';
import type { PeersMedia } from './PeersMedia.ts';
import { playSound, Sounds } from './sounds.ts';
import { TaskQueue } from './TaskQueue.ts';

/** Subscribes to everybody's sound. */
export class AudioPlayback {
  private readonly subscriptions = new TaskQueue({ concurrency: 10, isPaused: true });

  constructor(private readonly peersMedia: PeersMedia) {}

  /** Voices come first. What is published later is subscribed by its peer. */
  subscribePublishers() {
    for (const publisher of this.peersMedia.audioPublishers) {
      this.subscriptions.add(() => publisher.subscribe(), urgentLabels.has(publisher.label) ? 1 : 0);
    }
    this.subscriptions.start();
  }

  resetPublishersQueue() {
    this.subscriptions.clear();
    this.subscriptions.pause();
  }

  /** Plays silence while the click that joins the room still counts, so that the browser lets later sounds play. */
  whiteListAudio(outputDeviceId?: string): Promise<void> {
    return playSound(Sounds.Silence, outputDeviceId);
  }
}

const urgentLabels = new Set<TrackLabel>([TrackLabel.Microphone, TrackLabel.ScreenAudio]);
