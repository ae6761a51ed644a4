export interface PoolEntry<Element extends HTMLMediaElement> {
  /** The key of whoever uses the element; empty while it is free. */
  id: string;
  domElement: Element | null;
  refCount: number;
  trackId: string | null;
  mediaStream: MediaStream | null;
}

/** Media elements that are used again instead of being made for every track. */
export abstract class MediaPool<Element extends HTMLMediaElement> {
  protected readonly elements: PoolEntry<Element>[] = [];

  constructor(
    readonly maxSize = Number.POSITIVE_INFINITY,
    initialSize = 0,
  ) {
    for (let index = 0; index < initialSize; index += 1) this.addElement(`pool-${index}`);
  }

  /** An element that plays the track. Asked twice with the same id, it answers the same element and counts one user. */
  acquireMedia(id: string, track: MediaStreamTrack): Element {
    const known = this.findElement(id);
    if (known && known.refCount > 0) return known.domElement!;

    const entry = this.getAvailableElement() ?? this.addElement(id);
    this.useElement(entry, track);
    entry.id = id;
    return entry.domElement!;
  }

  releaseMedia(id: string) {
    const entry = this.findElement(id);
    if (!entry || entry.refCount === 0) return;
    entry.refCount -= 1;
    if (entry.refCount === 0) this.resetElement(entry);
  }

  useElement(entry: PoolEntry<Element>, track: MediaStreamTrack) {
    if (entry.refCount > 0 && entry.trackId !== track.id) throw new Error('Media element already in use');
    entry.domElement!.id = track.id;
    entry.trackId = track.id;
    entry.refCount += 1;
    if (!entry.mediaStream!.getTrackById(track.id)) entry.mediaStream!.addTrack(track);
  }

  has(id: string): boolean {
    return this.findElement(id) !== undefined;
  }

  findElement(id: string): PoolEntry<Element> | undefined {
    return this.elements.find((entry) => entry.id === id);
  }

  getAvailableElement(): PoolEntry<Element> | undefined {
    return this.elements.find(({ refCount }) => refCount === 0);
  }

  dump() {
    const used = this.elements.filter(({ refCount }) => refCount > 0).length;
    return { elements: this.elements, total: this.elements.length, used };
  }

  dispose() {
    for (const entry of this.elements) {
      this.resetElement(entry);
      if (entry.domElement) entry.domElement.srcObject = null;
      entry.domElement = null;
      entry.mediaStream = null;
    }
    this.elements.length = 0;
  }

  protected abstract addElement(id: string): PoolEntry<Element>;
  /** Frees the element. The tracks go on: they belong to whoever receives them and may play elsewhere next. */
  protected abstract resetElement(entry: PoolEntry<Element>): void;

  protected keep(id: string, domElement: Element): PoolEntry<Element> {
    const mediaStream = new MediaStream();
    domElement.id = id;
    domElement.srcObject = mediaStream;
    const entry = { id, domElement, refCount: 0, trackId: null, mediaStream };
    this.elements.push(entry);
    return entry;
  }
}
