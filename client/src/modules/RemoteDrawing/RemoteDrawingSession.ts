import type { DesktopRemoteDrawingApi } from '#bridge/types.ts';
import { readFromOthers, type Schema } from '#shared/schemas.ts';
import { eventBus } from '../Bus/eventBus.ts';
import {
  drawnPrimitiveSchema,
  erasureSchema,
  pointerSchema,
  RemoteDrawingEventType,
  strokesSchema,
} from '../OutsideData/remoteDrawing.ts';
import { PeerChannel, type PeerChannelParams } from '../Realtime/PeerChannel.ts';
import { logger } from '../Telemetry/logger.ts';

/** What a drawer sends. Positions and widths are fractions of the shared picture. */
export interface RemoteDrawingEvent {
  type: RemoteDrawingEventType;
  payload: { drawerId: string; demoId: string; [field: string]: unknown };
}

export interface RemoteDrawingSessionParams extends PeerChannelParams {
  /** This participant is the one who draws. */
  isDrawer: boolean;
  drawerId: string;
  demoId: string;
  /** The drawing belongs on a file that this page shows, not on the screen. */
  isCustomVideoTrackDrawing: boolean;
  onDrawerPaths(): void;
  onDrawerPathsDeleted(): void;
}

/** The channel on which a drawing comes to the one who shares. */
export class RemoteDrawingSession extends PeerChannel<RemoteDrawingEvent, RemoteDrawingSessionParams> {
  constructor(params: RemoteDrawingSessionParams) {
    super(params, 'Remote drawing', params.isDrawer);
  }

  postEvent(event: RemoteDrawingEvent) {
    if (!this.send(event)) logger.warn('Remote drawing: not in subscribed state', { case: 'postEvent' });
  }

  /** Only the drawer of this session is heard, and only about what the session is for. */
  handleEvent(event: Partial<RemoteDrawingEvent> | null | undefined) {
    const { drawerId, demoId, isCustomVideoTrackDrawing, onDrawerPaths, onDrawerPathsDeleted } = this.params;
    const { type, payload } = event ?? {};
    if (!payload || payload.drawerId !== drawerId || (payload.demoId && payload.demoId !== demoId)) return;
    if (!type || !Object.hasOwn(operations, type)) {
      logger.warn('RemoteDrawingStore: Unknown event', { case: 'handleEvent', type: String(type) });
      return;
    }
    const drawn = readFromOthers(`drawing: ${type}`, schemas[type], payload);
    if (!drawn) return;

    const isErasure = type === RemoteDrawingEventType.DeletePaths;
    if (isErasure) onDrawerPathsDeleted();
    else if (type === RemoteDrawingEventType.DrawPaths || type === RemoteDrawingEventType.Primitive) onDrawerPaths();

    // Nobody erases what others drew, whatever the message says.
    const passed = isErasure ? { drawerId, demoId, notThis: false } : drawn;
    if (isCustomVideoTrackDrawing) eventBus.post(type, passed as never);
    else void globalThis.desktopRemoteDrawingApi?.[operations[type]](passed as never);
  }
}

const schemas: Record<RemoteDrawingEventType, Schema<object>> = {
  [RemoteDrawingEventType.DrawPaths]: strokesSchema,
  [RemoteDrawingEventType.DrawTempPaths]: strokesSchema,
  [RemoteDrawingEventType.DeletePaths]: erasureSchema,
  [RemoteDrawingEventType.MouseMove]: pointerSchema,
  [RemoteDrawingEventType.Primitive]: drawnPrimitiveSchema,
};

/** What the desktop application does with each. */
const operations = {
  [RemoteDrawingEventType.DrawPaths]: 'drawPaths',
  [RemoteDrawingEventType.DrawTempPaths]: 'drawTempPaths',
  [RemoteDrawingEventType.DeletePaths]: 'deleteDrawerPaths',
  [RemoteDrawingEventType.MouseMove]: 'mouseMove',
  [RemoteDrawingEventType.Primitive]: 'drawPrimitive',
} as const satisfies Record<RemoteDrawingEventType, keyof DesktopRemoteDrawingApi>;
