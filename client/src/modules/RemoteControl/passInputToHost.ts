/*
 * Turns one message of unknown shape into at most one call on the desktop API that the global
 * object carries. The type picks an entry of a table, the payload passes through the shared
 * schema, and the entry checks the fields it needs before it calls the host. An entry that makes
 * no call answers `false`, and a warning then names the event without its content.
 */
import type { DesktopRemoteControlApi } from '#bridge/types.ts';
import { readFromOthers } from '#shared/schemas.ts';
import { remoteInputSchema } from '../OutsideData/remoteInput.ts';
import { logger } from '../Telemetry/logger.ts';
import { type RemoteControlEvent, RemoteControlEventType } from './remoteInput.ts';

/** Has the desktop application do here what the controller did there. Messages that say too little are dropped. */
export function passInputToHost(event: unknown) {
  const host = globalThis.desktopRemoteControlApi;
  // A message that is `null` or `undefined` counts as an empty object. Its type is then
  // `undefined`, which is dropped further down as unknown instead of throwing here.
  const { type, payload } = (event ?? {}) as { type?: unknown; payload?: unknown };
  if (!host) {
    // What was typed belongs in no log.
    const context = { case: 'handleEvent', event: { type } };
    logger.warn('Remote control: DesktopRemoteControlApi is not defined', context);
    return;
  }
  if (!isInputType(type)) {
    logger.warn('Remote control: Unknown event type', { case: 'handleEvent', event: { type } });
    return;
  }
  const { name, pass } = inputs[type] as Input;
  // A promise is truthy even while it is pending, so a falsy answer means that the host was not
  // called at all. The warning tells nothing about how a call went.
  const call = pass(host, readFromOthers('remote input', remoteInputSchema, payload) as Fields);
  if (!call) logger.warn(`Remote control: ${name} event missing required fields`, { case: 'handleEvent' });
}

type Host = DesktopRemoteControlApi;
type PayloadOf<Type> = Extract<RemoteControlEvent, { type: Type }>['payload'];
/** It comes from another client: any field may be absent. */
type Received<Payload> = Payload extends object ? { [Field in keyof Payload]?: Payload[Field] } : Fields;
type Fields = Record<string, never>;

interface Input<Payload = Fields> {
  name: string;
  /** Answers nothing when a field is missing. */
  pass(host: Host, payload: Payload): Promise<void> | false;
}

/**
 * The mapped type asks for an entry for each event type, so a new member of the enum doesn't
 * compile until it is handled here.
 */
const inputs: { [Type in RemoteControlEventType]: Input<Received<PayloadOf<Type>>> } = {
  [RemoteControlEventType.MouseMove]: {
    name: 'MouseMove',
    pass: (host, { x, y }) => isGiven(x) && isGiven(y) && host.mouseMove(x, y),
  },
  [RemoteControlEventType.MouseDown]: {
    name: 'MouseDown',
    pass: (host, { button }) => Boolean(button) && host.mouseDown(button!),
  },
  [RemoteControlEventType.MouseUp]: {
    name: 'MouseUp',
    pass: (host, { button }) => Boolean(button) && host.mouseUp(button!),
  },
  [RemoteControlEventType.MouseClick]: {
    name: 'MouseClick',
    pass: (host, { button, location, isDblClick = false }) => {
      // Coordinates are compared with `undefined` and `null` only, because 0 is the left or upper
      // edge and must get through: `{ x: 0, y: 1 }` is a click, a missing `location` is not.
      if (!button || !isGiven(location?.x) || !isGiven(location.y)) return false;
      return host.mouseClick({ button, location: { x: location.x, y: location.y }, isDblClick });
    },
  },
  [RemoteControlEventType.DoubleClick]: { name: 'DoubleClick', pass: (host) => host.mouseDoubleClick() },
  [RemoteControlEventType.KeyDown]: {
    name: 'KeyDown',
    // One of `key` and `char` is enough. An empty `key` counts as missing, a `char` of 0 doesn't.
    pass: (host, { key, char, modifiers = [] }) =>
      (Boolean(key) || isGiven(char)) && host.keyDown({ key, char, modifiers }),
  },
  [RemoteControlEventType.KeyUp]: {
    name: 'KeyUp',
    pass: (host, { key, modifiers = [] }) => Boolean(key) && host.keyUp({ key, modifiers }),
  },
  [RemoteControlEventType.KeyTap]: {
    name: 'KeyTap',
    pass: (host, { key, char, modifiers = [] }) =>
      (Boolean(key) || isGiven(char)) && host.keyTap({ key, char, modifiers }),
  },
  [RemoteControlEventType.TypeText]: {
    name: 'TypeText',
    pass: (host, { text }) => Boolean(text) && host.typeText(text!),
  },
  [RemoteControlEventType.Wheel]: {
    name: 'Wheel',
    pass: (host, { deltaX, deltaY }) => isGiven(deltaX) && isGiven(deltaY) && host.mouseWheel(deltaX, deltaY),
  },
};

/**
 * Only the table's own keys count. With `in`, a type such as "constructor" would find what objects
 * inherit, and `pass` would not be a function.
 */
const isInputType = (type: unknown): type is RemoteControlEventType =>
  typeof type === 'string' && Object.hasOwn(inputs, type);

const isGiven = <Value>(value: Value | null | undefined): value is Value => value !== undefined && value !== null;
