import type { ServerPublicationContext } from 'centrifuge';
import { readFromOthers, type Schema } from '#shared/schemas.ts';
import { eventBus } from '../Bus/eventBus.ts';
import { type RoomEventPayloads, roomEventSchemas } from '../OutsideData/roomEventPayloads.ts';
import type { ParticipantStore } from '../Participant/ParticipantStore.ts';
import type { RoomStore } from '../Room/RoomStore.ts';
import { logger } from '../Telemetry/logger.ts';
import { CentrifugeConnection } from './CentrifugeConnection.ts';
import { isRoomEvent, RoomEvent } from './roomEvents.ts';

/** Passes the realtime events of the room on to the event bus. */
export class RoomEventBroker {
  /** Others make subscriptions of their own on it. */
  readonly centrifuge = new CentrifugeConnection(logger, 'room');
  private hasRealtimeEvents = false;
  private hasSignallingEvents = false;
  private watchdogTimer: ReturnType<typeof setTimeout> | undefined;
  private returnTimer: ReturnType<typeof setTimeout> | undefined;

  constructor(
    readonly room: RoomStore,
    readonly participant: ParticipantStore,
  ) {}

  /** Takes the place of an earlier connection. Resolves once connected. */
  async start(token: string, getToken: () => Promise<string>) {
    this.stop();
    await this.connect(token, getToken);
  }

  stop() {
    clearTimeout(this.watchdogTimer);
    clearTimeout(this.returnTimer);
    this.returnTimer = undefined;
    this.centrifuge.disconnect();
  }

  dispose() {
    this.stop();
  }

  createSubscription(options: Parameters<CentrifugeConnection['createSubscription']>[0]) {
    return this.centrifuge.createSubscription(options);
  }

  private async connect(token: string, getToken: () => Promise<string>) {
    let isConnected = false;
    await this.centrifuge.connect({
      token,
      getToken,
      publicationEventsHandler: this.handleMessageFromCentrifuge,
      // Also when the line was lost and is back: events may have been missed meanwhile.
      connectedEventsHandler: () => eventBus.post(RoomEvent.RoomCentrifugeConnected, {}),
      disconnectedEventsHandler: () => isConnected && this.returnLater(getToken),
    });
    isConnected = true;
    clearTimeout(this.watchdogTimer);
    this.watchdogTimer = setTimeout(() => {
      if (!this.hasRealtimeEvents && !this.hasSignallingEvents) {
        logger.warn('RoomEventBroker: Stale event channels');
      }
    }, STALE_AFTER_MS);
  }

  /** The service refused to go on with the connection, and the client gave it up. The call needs its events still. */
  private returnLater(getToken: () => Promise<string>, delay = FIRST_RETURN_MS) {
    const timer = setTimeout(async () => {
      const isWanted = () => this.returnTimer === timer;
      try {
        const token = await getToken();
        if (isWanted()) await this.connect(token, getToken);
      } catch {
        if (isWanted()) this.returnLater(getToken, Math.min(delay * 2, LAST_RETURN_MS));
      }
    }, delay);
    this.returnTimer = timer;
  }

  /** Any event of the media client's signalling is a sign of life. */
  handleSDKClientEvent(_event?: unknown) {
    this.hasSignallingEvents = true;
  }

  /** The bus carries the client's own events too: nothing from outside may pass for one of them. */
  readonly handleMessageFromCentrifuge = ({ data }: Pick<ServerPublicationContext, 'data'>) => {
    this.hasRealtimeEvents = true;
    const { event, payload } = (data ?? {}) as { event?: unknown; payload?: unknown };
    if (isRoomEvent(event)) postRoomEvent(event, payload);
  };
}

/** Participants have a say in most payloads. */
function postRoomEvent<Name extends RoomEvent>(event: Name, payload: unknown) {
  const schema = roomEventSchemas[event] as Schema<RoomEventPayloads[Name]>;
  const read = readFromOthers(event, schema, payload);
  if (read) eventBus.post(event, ...([read] as never));
}

const STALE_AFTER_MS = 5000;
const FIRST_RETURN_MS = 1000;
const LAST_RETURN_MS = 30_000;
