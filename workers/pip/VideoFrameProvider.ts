/*
 * Reads video tracks in background loops, one for each started track, and holds on to the newest
 * frame of each. startTrack makes an entry and starts its loop. The loop and the other methods
 * share that entry, and stopTrack ends the loop through its `active` flag. Asking for a track or
 * its frame renews `lastUsed`, by which cleanup finds the tracks that nobody wants any more.
 */
import type { PipLogger } from './pipFrame.ts';
import type { PipVideoTrack } from './PipFrameSource.ts';

/** Reads the newest picture of each track from the track itself, so that no video element is needed. */
export class VideoFrameProvider {
  private readonly tracks = new Map<string, TrackEntry>();

  constructor(private readonly logger: PipLogger) {
    if (!frameApi.MediaStreamTrackProcessor) throw new Error('VideoFrameProvider is not supported in this browser');
  }

  /** Asked for again, a track stays read. */
  startTrack(videoTrack: PipVideoTrack | null) {
    if (!videoTrack || videoTrack.isMuted) return;
    const { track } = videoTrack;
    if (track.kind !== 'video' || track.readyState === 'ended') return;

    const known = this.tracks.get(track.id);
    if (known) {
      known.lastUsed = Date.now();
      return;
    }
    const { readable } = new frameApi.MediaStreamTrackProcessor!({ track });
    const entry: TrackEntry = { reader: readable.getReader(), latestFrame: null, active: true, lastUsed: Date.now() };
    this.tracks.set(track.id, entry);
    // Not awaited, since the loop runs for as long as the track is read. It catches its own
    // errors, so no rejection is left unhandled.
    void this.read(track.id, entry);
  }

  /** It stays the provider's: callers draw a clone. */
  getLatestFrame(trackId: string | undefined): VideoFrame | null {
    const entry = trackId === undefined ? undefined : this.tracks.get(trackId);
    if (!entry) return null;
    entry.lastUsed = Date.now();
    // The loop closes this frame as soon as a newer one arrives, so a clone has to be made before
    // the caller awaits anything.
    return entry.latestFrame;
  }

  cleanup(ttl: number) {
    const now = Date.now();
    // A Map allows entries to be deleted while it is iterated, so stopTrack can be called from
    // inside the loop.
    for (const [id, { lastUsed }] of this.tracks) if (now - lastUsed > ttl) this.stopTrack(id);
  }

  stopTrack(trackId: string) {
    const entry = this.tracks.get(trackId);
    if (!entry) return;
    this.tracks.delete(trackId);
    // Set before the cancel, which ends a pending read with `done`. The loop then finds the entry
    // inactive and leaves it alone.
    entry.active = false;
    entry.reader.cancel().catch(() => undefined);
    // A VideoFrame holds its memory until it is closed. Waiting for garbage collection could
    // starve the source of new frames.
    entry.latestFrame?.close();
    entry.latestFrame = null;
  }

  destroy() {
    for (const id of this.tracks.keys()) this.stopTrack(id);
  }

  private async read(trackId: string, entry: TrackEntry) {
    try {
      while (entry.active) {
        const { done, value: frame } = await entry.reader.read();
        // The entry may have been stopped during the await. A frame that still arrives then has no
        // other owner and is closed here. A track that ended by itself is removed through
        // stopTrack, which also closes its last frame.
        if (!entry.active) frame?.close();
        else if (done) this.stopTrack(trackId);
        if (done || !entry.active) return;
        entry.latestFrame?.close();
        entry.latestFrame = frame;
      }
    } catch (error) {
      this.logger.error('PIP: VideoFrameProvider read error', { error });
    }
  }
}

interface TrackEntry {
  readonly reader: ReadableStreamDefaultReader<VideoFrame>;
  latestFrame: VideoFrame | null;
  active: boolean;
  lastUsed: number;
}

// Not every browser has it, and the type library of the web has it in none.
const frameApi = globalThis as {
  MediaStreamTrackProcessor?: new (source: { track: MediaStreamTrack }) => { readable: ReadableStream<VideoFrame> };
};
