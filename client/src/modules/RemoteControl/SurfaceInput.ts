import { throttle } from '#shared/timing.ts';
import { getNormalizedVideoPoint } from './getNormalizedVideoPoint.ts';
import {
  getKeyModifiers,
  getMouseButtonName,
  getRemoteKeyName,
  isImeCompositionKey,
  type RemoteControlEvent,
  RemoteControlEventType,
} from './remoteInput.ts';

type KeyEvent = Pick<
  KeyboardEvent,
  'key' | 'keyCode' | 'shiftKey' | 'ctrlKey' | 'altKey' | 'metaKey' | 'preventDefault' | 'stopPropagation'
>;

interface SurfaceInputParams {
  send(event: RemoteControlEvent): void;
  /** The picture of the other computer. */
  getVideo(): HTMLVideoElement | null | undefined;
  isMobile: boolean;
}

/** Turns what a person does over the picture of another computer into input for that computer. */
export class SurfaceInput {
  /** Keys held whose character was typed. It travels in one piece: their release says nothing new. */
  private readonly typedKeys = new Set<number>();
  private swipeStart: { x: number; y: number } | undefined;

  constructor(private readonly params: SurfaceInputParams) {}

  listen(surface: HTMLElement): () => void {
    const listening = new AbortController();
    const { signal } = listening;
    const on = <Name extends keyof HTMLElementEventMap>(
      name: Name,
      handle: (event: HTMLElementEventMap[Name]) => void,
    ) => surface.addEventListener(name, handle, { signal, passive: false });

    on('click', consume);
    on('dblclick', this.handleDoubleClick);
    on('mousedown', this.handleMouseDown);
    on('mouseup', this.handleMouseUp);
    on('mousemove', this.handleMouseMove);
    on('wheel', this.handleWheel);
    if (this.params.isMobile) {
      on('touchstart', this.handleTouchStart);
      on('touchmove', this.handleTouchMove);
    } else {
      on('keydown', this.handleKeyDown);
      on('keyup', this.handleKeyUp);
    }
    return () => {
      listening.abort();
      for (const send of [this.sendMove, this.sendWheel, this.sendSwipe]) send.cancel();
    };
  }

  readonly handleKeyDown = (event: KeyEvent) => {
    if (isImeCompositionKey(event)) return;
    // Tab and the browser's own shortcuts are meant for the other computer too.
    consume(event);
    const modifiers = getKeyModifiers(event);
    const name = getRemoteKeyName(event.keyCode);
    const isCharacter = !name && event.key.length === 1 && modifiers.every((modifier) => modifier === 'shift');
    if (isCharacter) this.typedKeys.add(event.keyCode);
    else this.typedKeys.delete(event.keyCode);
    const payload = isCharacter
      ? { char: event.key.charCodeAt(0), modifiers }
      : { key: name ?? event.key.toLocaleLowerCase(), modifiers };
    this.params.send({ type: RemoteControlEventType.KeyDown, payload });
  };

  readonly handleKeyUp = (event: KeyEvent) => {
    if (this.typedKeys.delete(event.keyCode) || isImeCompositionKey(event)) return;
    const key = getRemoteKeyName(event.keyCode) ?? String.fromCharCode(event.keyCode).toLocaleLowerCase();
    this.params.send({ type: RemoteControlEventType.KeyUp, payload: { key, modifiers: getKeyModifiers(event) } });
  };

  private readonly handleDoubleClick = (event: MouseEvent) => {
    consume(event);
    this.params.send({ type: RemoteControlEventType.DoubleClick });
  };

  private readonly handleMouseDown = ({ button }: MouseEvent) => {
    // A button acts where the pointer is. A move that came after the press would drag something along.
    this.sendMove.flush();
    this.params.send({ type: RemoteControlEventType.MouseDown, payload: { button: getMouseButtonName(button) } });
  };

  private readonly handleMouseUp = ({ button }: MouseEvent) => {
    this.sendMove.flush();
    const { isMobile, send } = this.params;
    const event = { type: RemoteControlEventType.MouseUp, payload: { button: getMouseButtonName(button) } } as const;
    // A finger's press and release come at once, which is too short for some programs.
    if (isMobile) setTimeout(() => send(event), INTERVAL_MS);
    else send(event);
  };

  private readonly handleMouseMove = ({ clientX, clientY }: MouseEvent) => this.sendMove(clientX, clientY);

  private readonly handleWheel = (event: WheelEvent) => {
    consume(event);
    this.sendWheel(event.deltaX, event.deltaY);
  };

  private readonly handleTouchStart = ({ touches }: TouchEvent) => {
    const [finger, another] = touches;
    this.swipeStart = finger && !another ? { x: finger.clientX, y: finger.clientY } : undefined;
  };

  private readonly handleTouchMove = (event: TouchEvent) => {
    const [finger] = event.touches;
    if (!this.swipeStart || !finger) return;
    event.preventDefault();
    this.sendSwipe(finger.clientX - this.swipeStart.x, finger.clientY - this.swipeStart.y);
  };

  private readonly sendMove = throttle((clientX: number, clientY: number) => {
    const video = this.params.getVideo();
    // Before its first frame nothing can be pointed at.
    if (!video?.videoWidth || !video.videoHeight) return;
    const payload = getNormalizedVideoPoint(clientX, clientY, true, video);
    this.params.send({ type: RemoteControlEventType.MouseMove, payload });
  }, INTERVAL_MS);

  private readonly sendWheel = throttle((deltaX: number, deltaY: number) => this.scroll(deltaX, deltaY), INTERVAL_MS);
  private readonly sendSwipe = throttle((deltaX: number, deltaY: number) => this.scroll(deltaX, deltaY), INTERVAL_MS);

  private scroll(deltaX: number, deltaY: number) {
    this.params.send({ type: RemoteControlEventType.Wheel, payload: { deltaX, deltaY } });
  }
}

const INTERVAL_MS = 100;

function consume(event: Pick<Event, 'preventDefault' | 'stopPropagation'>) {
  event.preventDefault();
  event.stopPropagation();
}
