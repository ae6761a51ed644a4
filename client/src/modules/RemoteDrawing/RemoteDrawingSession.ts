import type { PublicationContext, Subscription } from 'centrifuge';
import type { DesktopRemoteDrawingApi } from '#bridge/types.ts';
import { readFromOthers, type Schema } from '#shared/schemas.ts';
import { eventBus } from '../Bus/eventBus.ts';
import { drawnPrimitiveSchema, erasureSchema, pointerSchema, strokesSchema } from '../OutsideData/remoteDrawing.ts';
import type { CentrifugeConnection } from '../Realtime/CentrifugeConnection.ts';
import { RemoteDrawingEventType } from '../Sketch/canvas/SketchRemoteController.ts';
import { logger } from '../Telemetry/logger.ts';

/** What a drawer sends. Positions and widths are fractions of the shared picture. */
export interface RemoteDrawingEvent {
  type: RemoteDrawingEventType;
  payload: { drawerId: string; demoId: string; [field: string]: unknown };
}

export interface RemoteDrawingSessionParams {
  /** Only the two of an accepted session may use it. */
  channel: string;
  /** This participant is the one who draws. */
  isDrawer: boolean;
  drawerId: string;
  demoId: string;
  centrifuge: Pick<CentrifugeConnection, 'createSubscription' | 'getSubscription' | 'removeSubscription'>;
  /** The drawing belongs on a file that this page shows, not on the screen. */
  isCustomVideoTrackDrawing: boolean;
  onDrawerPaths(): void;
  onDrawerPathsDeleted(): void;
}

/** The channel on which a drawing comes to the one who shares. */
export class RemoteDrawingSession {
  readonly channelSubscription: Subscription;

  constructor(readonly params: RemoteDrawingSessionParams) {
    const { channel, centrifuge, isDrawer } = params;
    this.channelSubscription =
      centrifuge.getSubscription(channel) ?? centrifuge.createSubscription({ channel, subscribe: true });
    if (!isDrawer) this.channelSubscription.on('publication', this.handlePublication);
  }

  /** Whatever the connection says: nothing more is heard from the channel. */
  dispose() {
    const { channelSubscription, params } = this;
    channelSubscription.removeAllListeners();
    channelSubscription.unsubscribe();
    try {
      params.centrifuge.removeSubscription(channelSubscription);
    } catch (error) {
      // With the connection its subscriptions are gone too.
      logger.info('Remote drawing: the connection of the session has closed before it', { case: 'dispose', error });
    }
  }

  /** What can't be sent at once is dropped. */
  postEvent(event: RemoteDrawingEvent) {
    if (this.channelSubscription.state !== 'subscribed') {
      logger.warn('Remote drawing: not in subscribed state', { case: 'postEvent' });
      return;
    }
    this.channelSubscription.publish(event).catch((error: unknown) => {
      logger.warn('Remote drawing: Failed to send an event', { case: 'postEvent', type: event.type, error });
    });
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

  private readonly handlePublication = ({ data }: PublicationContext) => this.handleEvent(data);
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
