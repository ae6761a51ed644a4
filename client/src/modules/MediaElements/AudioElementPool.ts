import { logger } from '../Telemetry/logger.ts';
import { MediaPool, type PoolEntry } from './MediaPool.ts';

export class AudioElementPool extends MediaPool<HTMLAudioElement> {
  protected addElement(id: string) {
    if (this.elements.length >= this.maxSize) {
      logger.error('MediaPool: max audio elements reached', { case: 'addElement', maxSize: this.maxSize });
      throw new Error('Audio pool error: max elements reached');
    }
    const element = document.createElement('audio');
    element.className = 'peer-view-audio';
    element.setAttribute('autoplay', '1');
    return this.keep(id, Object.assign(element, { autoplay: true, ...audible }));
  }

  protected resetElement(entry: PoolEntry<HTMLAudioElement>) {
    const { domElement, mediaStream } = entry;
    if (!domElement || !mediaStream) return;
    for (const track of mediaStream.getTracks()) mediaStream.removeTrack(track);
    domElement.pause();
    Object.assign(domElement, audible);
    const emptyStream = new MediaStream();
    domElement.srcObject = emptyStream;
    Object.assign(entry, { id: '', refCount: 0, trackId: null, mediaStream: emptyStream });
  }
}

const audible = { muted: false, defaultMuted: false, volume: 1 };

/** Plays the voices of the call. */
export const audioElementPool = new AudioElementPool();
