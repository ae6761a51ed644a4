import { getNormalizedVideoPoint } from '../RemoteControl/getNormalizedVideoPoint.ts';
import type { RoomStore } from '../Room/RoomStore.ts';
import { throttle } from '#shared/timing.ts';
import { RemoteDrawingEventType } from '../OutsideData/remoteDrawing.ts';
import { measureShownVideo } from '../Sketch/canvas/measureShownCanvas.ts';
import type { DrawPath, Point, Primitive } from '../Sketch/drawingModel.ts';
import type { DrawingParties, RemoteDrawingState } from './RemoteDrawingState.ts';

/** The most points of a stroke that go out at once. */
const DRAW_PATHS_CHUNK_SIZE = 1000;
const SEND_INTERVAL_MS = 333;
/** Points closer than this to the last one, in CSS pixels, are left out. */
const THINNING_DISTANCE = 2;

/** Sends what this participant draws on a shared video to the one who shares it, in fractions of its picture. */
export class RemoteDrawingInput {
  /** How many points of each open stroke have gone out, by its start. */
  private sentCounts = new Map<number, number>();

  constructor(
    private readonly room: Pick<RoomStore, 'myPeer' | 'remoteDrawing'>,
    private readonly demonstration: { hostId: string; demoId: string | undefined },
    private readonly getVideo: () => HTMLVideoElement | null | undefined,
  ) {}

  /** Where the picture lies in the box of the video. */
  readonly measurePicture = () => measureShownVideo(this.getVideo());

  /** Finished strokes. */
  drawPaths(strokes: readonly DrawPath[]) {
    for (const stroke of strokes) {
      for (let start = 0; start < stroke.paths.length; start += DRAW_PATHS_CHUNK_SIZE) {
        const paths = this.toWire(stroke.paths.slice(start, start + DRAW_PATHS_CHUNK_SIZE));
        this.post(RemoteDrawingEventType.DrawPaths, { paths: [{ ...stroke, paths }] });
      }
    }
  }

  /** Strokes that are being drawn, all of their points each time; only the new ones go out. */
  readonly drawTempPaths = throttle((strokes: readonly DrawPath[]) => {
    const counts = new Map(strokes.map(({ startTimestamp, paths }) => [startTimestamp, paths.length]));
    const grown = strokes.flatMap((stroke) => {
      const sent = this.sentCounts.get(stroke.startTimestamp) ?? 0;
      if (stroke.paths.length <= sent) return [];
      // With the last one of before, so that the pieces join.
      const added = stroke.paths.slice(Math.max(0, sent - 1)).slice(-DRAW_PATHS_CHUNK_SIZE);
      return { ...stroke, paths: this.toWire(added) };
    });
    this.sentCounts = counts;
    if (grown.length > 0) this.post(RemoteDrawingEventType.DrawTempPaths, { paths: grown });
  }, SEND_INTERVAL_MS);

  /** Others no longer see what has gone out of this open stroke. */
  readonly takeBack = ({ startTimestamp }: DrawPath) => {
    this.drawTempPaths.cancel();
    if (this.sentCounts.has(startTimestamp)) this.post(RemoteDrawingEventType.DrawPaths, { paths: [] });
  };

  readonly movePointer = throttle((clientX: number, clientY: number) => {
    const video = this.getVideo();
    if (video) this.post(RemoteDrawingEventType.MouseMove, getNormalizedVideoPoint(clientX, clientY, video));
  }, SEND_INTERVAL_MS);

  drawPrimitive(primitive: Primitive) {
    this.post(RemoteDrawingEventType.Primitive, { primitive });
  }

  deletePaths() {
    this.post(RemoteDrawingEventType.DeletePaths, {});
  }

  private toWire(points: readonly Point[]): Point[] {
    // The tile may have gone since. All points go out then.
    const { imageWidth, imageHeight } = this.measurePicture() ?? { imageWidth: Infinity, imageHeight: Infinity };
    const thinned = thin(points, THINNING_DISTANCE / imageWidth, THINNING_DISTANCE / imageHeight);
    return thinned.map(({ x, y }) => ({ x: toFourPlaces(x), y: toFourPlaces(y) }));
  }

  private post(type: RemoteDrawingEventType, content: object) {
    const { myPeer, remoteDrawing } = this.room;
    const { hostId, demoId } = this.demonstration;
    if (!myPeer || !demoId) return;
    const { peerId: drawerId, name = '' } = myPeer;
    const session = findRemoteDrawingState(remoteDrawing.sessions, { hostId, drawerId, demoId });
    session?.remoteDrawingSession?.postEvent({ type, payload: { drawerId, name, demoId, ...content } });
  }
}

function findRemoteDrawingState(sessions: readonly RemoteDrawingState[], parties: DrawingParties) {
  return sessions.find((session) => session.isBetween(parties));
}

function thin(points: readonly Point[], distanceX: number, distanceY: number): Point[] {
  const kept: Point[] = [];
  for (const point of points) {
    const last = kept.at(-1);
    const isFar = !last || Math.abs(point.x - last.x) > distanceX || Math.abs(point.y - last.y) > distanceY;
    if (isFar) kept.push(point);
  }
  return kept;
}

const toFourPlaces = (fraction: number) => Math.round(fraction * 10_000) / 10_000;
