import { action, observable } from 'mobx';
import { logger } from '../Telemetry/logger.ts';
import { AudioMeter } from './AudioMeter.ts';

export type LevelListener = (level: number, track: MediaStreamTrack) => void;

interface WatchedTrack {
  track: MediaStreamTrack;
  lastAudioLevel: number;
  audioMeter: AudioMeter;
}

/** How loud the microphones are that somebody wants to see, from 0 to 10. */
export class AudioLevelWatcherStore {
  /** By the ids of the platform's tracks. */
  readonly audioTracksLevelsData = observable.map<string, WatchedTrack>();

  /** Takes the place of an earlier watch of the same track. The listener hears every level, not only the changes. */
  @action watchAudioLevel(track: MediaStreamTrack, onLevel?: LevelListener) {
    try {
      this.deleteAudioMeter(track);
      const audioMeter = this.createAudioMeter(new MediaStream([track]), track, onLevel);
      this.audioTracksLevelsData.set(track.id, { track, lastAudioLevel: 0, audioMeter });
    } catch (error) {
      logger.error('AudioMeter: Failed to watch audio level', { error, audioTrack: describe(track) });
    }
  }

  stopWatchAudioLevel(track: MediaStreamTrack) {
    try {
      this.deleteAudioMeter(track);
    } catch (error) {
      logger.error('AudioMeter: Failed to unwatch audio level', { error, audioTrack: describe(track) });
    }
  }

  /** -1 for a track that is not watched. */
  getAudioLevel(track: MediaStreamTrack): number {
    return this.audioTracksLevelsData.get(track.id)?.lastAudioLevel ?? -1;
  }

  /** False when there was none. */
  @action deleteAudioMeter(track: MediaStreamTrack): boolean {
    this.audioTracksLevelsData.get(track.id)?.audioMeter.dispose();
    return this.audioTracksLevelsData.delete(track.id);
  }

  private createAudioMeter(stream: MediaStream, track: MediaStreamTrack, onLevel?: LevelListener) {
    return new AudioMeter(stream, (level) => {
      onLevel?.(level, track);
      this.updateAudioTrackCurrentLevel(track, level);
    });
  }

  @action private updateAudioTrackCurrentLevel(track: MediaStreamTrack, level: number) {
    const watched = this.audioTracksLevelsData.get(track.id);
    // The listener may have ended the watch.
    if (watched) watched.lastAudioLevel = level;
  }
}

function describe(track: MediaStreamTrack | undefined) {
  return { id: track?.id, label: track?.label, readyState: track?.readyState };
}
