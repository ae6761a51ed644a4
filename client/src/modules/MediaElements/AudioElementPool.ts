import { isAndroid, isWebKit } from '#shared/clientInfo.ts';
import { SYSTEM_DEVICE_ID } from '../Devices/Device.ts';
import { logger } from '../Telemetry/logger.ts';
import { MediaPool, type PoolEntry } from './MediaPool.ts';

export class AudioElementPool extends MediaPool<HTMLAudioElement> {
  /** Started, and free for voices that the browser would let no new element play. */
  private readonly spares: HTMLAudioElement[] = [];

  /**
   * To be called right at a press. Safari begins no sound on a page that isn't seen, and the browsers inside Android's
   * applications none without a press, but both let an element go on that a press has started.
   */
  startSpares() {
    if (!isWebKit() && !isAndroid) return;
    while (this.spares.length < MAX_SPARES) {
      // Safari must have begun to load something, while on Android a page may have few elements that did.
      const srcObject = isAndroid ? null : new MediaStream();
      this.spares.push(Object.assign(createElement(), { srcObject }));
    }
    for (const spare of this.spares) spare.play().catch(() => {});
  }

  protected addElement(id: string) {
    if (this.elements.length >= this.maxSize) {
      logger.error('MediaPool: max audio elements reached', { case: 'addElement', maxSize: this.maxSize });
      throw new Error('Audio pool error: max elements reached');
    }
    const spare = isAndroid || document.hidden ? this.spares.shift() : undefined;
    return this.keep(id, spare ?? createElement());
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

const MAX_SPARES = 20;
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
