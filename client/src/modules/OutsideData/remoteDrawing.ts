import * as v from 'valibot';
import { listOf, maybe, oneOf, orElse, record, text } from '#shared/schemas.ts';
import { DraftDirection, LineBoxArrowheads } from '../Sketch/drawingModel.ts';
import { personName } from './peerAppData.ts';

/** What a drawer sends to the one who shares, and the topics under which it reaches the canvas of a shared file. */
export const RemoteDrawingEventType = {
  DrawPaths: 'drawPaths',
  DrawTempPaths: 'drawTempPaths',
  DeletePaths: 'deletePaths',
  MouseMove: 'mouseMove',
  Primitive: 'primitive',
} as const;
export type RemoteDrawingEventType = (typeof RemoteDrawingEventType)[keyof typeof RemoteDrawingEventType];

// What a drawer sends while the overlay and the canvases of this page draw it, many times a second.

const drawer = { drawerId: v.string(), demoId: maybe(v.string()), name: orElse(personName, '') };
const colour = text(100);
/** A fraction of the shared picture. */
const measure = v.pipe(v.number(), v.finite());

const strokeSchema = record({
  // Clients send a longer one in pieces.
  paths: v.pipe(v.array(v.unknown()), v.maxLength(1000), v.array(v.object({ x: measure, y: measure }))),
  strokeWidth: measure,
  strokeColor: colour,
  /** False for an eraser stroke. */
  drawMode: orElse(v.boolean(), true),
  startTimestamp: v.fallback(v.number(), () => Date.now()),
  endTimestamp: v.fallback(v.number(), () => Date.now()),
});

const box = { x: measure, y: measure, width: measure, height: measure };

const primitiveSchema = v.union([
  record({
    type: v.literal('line'),
    data: record({
      ...box,
      color: colour,
      strokeWidth: measure,
      direction: oneOf(DraftDirection),
      arrowheads: oneOf(LineBoxArrowheads),
    }),
  }),
  record({
    type: v.literal('figureBox'),
    data: record({
      ...box,
      figureType: v.picklist(['rectangle', 'ellipse', 'rhombus']),
      strokeColor: colour,
      strokeWidth: measure,
      fillColor: maybe(colour),
    }),
  }),
  record({
    type: v.literal('textBox'),
    data: record({
      ...box,
      // More can't be read in any note, and would stop the page while it is fitted in.
      lines: listOf('line of a note', text(500), 200),
      fontSize: measure,
      lineHeight: measure,
      color: colour,
      bgColor: colour,
      rotation: measure,
    }),
  }),
]);

export const strokesSchema = record({ ...drawer, paths: listOf('stroke', strokeSchema, 10) });
export const pointerSchema = record({ ...drawer, x: measure, y: measure });
export const drawnPrimitiveSchema = record({ ...drawer, primitive: primitiveSchema });
export const erasureSchema = record({ drawerId: v.string() });
