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
      const { id: trackId, label: trackLabel } = track;
      const watched = this.audioTracksLevelsData.get(trackId);
      if (!watched)
        logger.error('AudioMeter: Could not find audio level meter for track', { trackId, level, trackLabel });
      else if (level !== watched.lastAudioLevel) this.updateAudioTrackCurrentLevel(trackId, level);
    });
  }

  @action private updateAudioTrackCurrentLevel(trackId: string, currentLevel: number) {
    const watched = this.audioTracksLevelsData.get(trackId);
    if (watched) watched.lastAudioLevel = currentLevel;
    else logger.warn('Could not find audio track level data', { trackId, currentLevel });
  }
}

function describe(track: MediaStreamTrack | undefined) {
  return { id: track?.id, label: track?.label, readyState: track?.readyState };
}
