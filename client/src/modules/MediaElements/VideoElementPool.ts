/*
 * Makes muted inline video elements and readies them for the next track once their last user has
 * let go. The base class calls addElement from acquireMedia when no entry is free, and
 * resetElement from releaseMedia when the count falls to 0.
 */
import { logger } from '../Telemetry/logger.ts';
import { MediaPool, type PoolEntry } from './MediaPool.ts';

export class VideoElementPool extends MediaPool<HTMLVideoElement> {
  protected addElement(id: string) {
    if (this.elements.length >= this.maxSize) {
      logger.error('MediaPool: max video elements reached', { case: 'addElement', maxSize: this.maxSize });
      throw new Error('Video pool error: max elements reached');
    }
    const element = document.createElement('video');
    element.className = 'peer-view-video';
    for (const name of ['autoplay', 'muted', 'playsInline']) element.setAttribute(name, '1');
    return this.keep(id, Object.assign(element, silentInline));
  }

  protected resetElement(entry: PoolEntry<HTMLVideoElement>) {
    const { domElement, mediaStream } = entry;
    if (!domElement || !mediaStream) return;
    domElement.pause();
    Object.assign(domElement, silentInline);
    for (const track of mediaStream.getTracks()) mediaStream.removeTrack(track);
    // The element keeps its emptied stream, so useElement only has to add a track. With refCount
    // at 0, getAvailableElement finds the entry again.
    Object.assign(entry, { id: '', refCount: 0, trackId: null });
    // Drops the last picture.
    domElement.load();
  }
}

const silentInline = { muted: true, defaultMuted: true, playsInline: true };

/** Shows the videos of the grid's tiles. */
export const videoElementPool = new VideoElementPool();
