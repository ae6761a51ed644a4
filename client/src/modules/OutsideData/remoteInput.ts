import * as v from 'valibot';
import { listOf, maybe, orElse, record } from '#shared/schemas.ts';

const coordinate = maybe(v.pipe(v.number(), v.finite()));

/** What a controller's mouse and keyboard send. Each kind of input needs some of it. */
export const remoteInputSchema = orElse(
  record({
    x: coordinate,
    y: coordinate,
    button: maybe(v.picklist(['left', 'middle', 'right'])),
    location: maybe(record({ x: coordinate, y: coordinate })),
    isDblClick: maybe(v.boolean()),
    key: maybe(v.pipe(v.string(), v.maxLength(50))),
    char: maybe(v.pipe(v.number(), v.integer(), v.minValue(0), v.maxValue(0xff_ff))),
    modifiers: maybe(listOf('key modifier', v.picklist(['shift', 'control', 'alt', 'command']))),
    text: maybe(v.string()),
    deltaX: coordinate,
    deltaY: coordinate,
  }),
  {},
);
