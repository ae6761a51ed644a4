import { SYSTEM_DEVICE_ID } from '../Devices/Device.ts';
import { logger } from '../Telemetry/logger.ts';
import { MediaPool, type PoolEntry } from './MediaPool.ts';

export class AudioElementPool extends MediaPool<HTMLAudioElement> {
  protected addElement(id: string) {
    if (this.elements.length >= this.maxSize) {
      logger.error('MediaPool: max audio elements reached', { case: 'addElement', maxSize: this.maxSize });
      throw new Error('Audio pool error: max elements reached');
    }
    return this.keep(id, createElement());
  }

  protected resetElement(entry: PoolEntry<HTMLAudioElement>) {
    const { domElement, mediaStream } = entry;
    if (!domElement || !mediaStream) return;
    for (const track of mediaStream.getTracks()) mediaStream.removeTrack(track);
    domElement.pause();
    const emptyStream = new MediaStream();
    Object.assign(entry, { id: '', refCount: 0, trackId: null, mediaStream: emptyStream });
    if (!hasOwnSpeaker(domElement)) {
      Object.assign(domElement, audible, { srcObject: emptyStream });
      return;
    }
    domElement.srcObject = null;
    domElement.remove();
    entry.domElement = Object.assign(createElement(), { srcObject: emptyStream });
  }
}

const audible = { muted: false, defaultMuted: false, volume: 1 };

function createElement(): HTMLAudioElement {
  const element = document.createElement('audio');
  element.className = 'peer-view-audio';
  element.setAttribute('autoplay', '1');
  return Object.assign(element, { autoplay: true, ...audible });
}

/** Once that speaker is unplugged, such an element never plays again, on no other one either. */
const hasOwnSpeaker = ({ sinkId }: HTMLAudioElement) => Boolean(sinkId) && sinkId !== SYSTEM_DEVICE_ID;

/** Plays the voices of the call. */
export const audioElementPool = new AudioElementPool();
