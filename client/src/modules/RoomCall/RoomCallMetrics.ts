/*
 * Gathers figures about a call and writes them to the log. Creating an instance empties the shared
 * `Metrics` and asks the desktop host once about the machine; after `start`, each tick of one
 * interval joins the host's answer, the room's media and the collected metrics into a single
 * entry. `stop` ends the ticks, and `dispose` empties the shared `Metrics` as well. A host that
 * fails or is absent costs an entry only its desktop part.
 */
import type { ParticipantStore } from '../Participant/ParticipantStore.ts';
import type { RoomStore } from '../Room/RoomStore.ts';
import { logger } from '../Telemetry/logger.ts';
import type { Metrics } from '../Telemetry/Metrics.ts';

/** Logs on what machine a call runs and, every minute while it is joined, what the participant is doing there. */
export class RoomCallMetrics {
  private timer: ReturnType<typeof setInterval> | undefined;

  constructor(
    readonly room: RoomStore,
    readonly metrics: Metrics,
    readonly participant: ParticipantStore,
  ) {
    metrics.resetCollectedMetrics();
    void this.logHostInfo();
  }

  get isStarted() {
    return this.timer !== undefined;
  }

  start() {
    // A timer that already runs is kept, so a repeated `start` adds no second interval. The first
    // entry comes after 60 seconds, not at once.
    this.timer ??= setInterval(() => void this.logUserActivitiesInfo(), COLLECT_INTERVAL_MS);
  }

  stop() {
    // Harmless without a timer, so `stop` may follow `dispose`.
    clearInterval(this.timer);
    this.timer = undefined;
  }

  dispose() {
    this.stop();
    this.metrics.resetCollectedMetrics();
  }

  async logHostInfo() {
    const info = await askHost('logHostInfo', (host) => host.getHostInfo());
    if (!info) return;
    const { auxAttributes: _, ...gpu } = info.gpu ?? {};
    logger.info('RoomCallMetrics: Host info', { info: JSON.stringify({ ...info, gpu }) });
  }

  async logUserActivitiesInfo() {
    // Asked first: the room is read only after the answer, so the entry shows its state at that
    // later moment.
    const desktop = await askHost('logUserActivitiesInfo', (host) => host.getAppMetrics());
    const { room, metrics } = this;
    const { userSettings } = this.participant;
    const media = room.roomCall?.peersMedia;
    logger.info('RoomCallMetrics: User activities info', {
      activeVideoTrackCount: media?.videoTracks.active.length,
      allVideoTracksCount: media?.videoTracks.all.length,
      hasScreenShare: media?.hasScreenShare(),
      hasMyScreenShare: media?.hasMyScreenShare(),
      hasBoard: room.demoBoard.currentDemo !== null,
      isPipOpen: room.grid.pictureInPicture.isPiPOpen,
      metrics: metrics.collectedMetrics,
      noiseSuppression: room.effectsSDK.isDenosierEnabled,
      ...(userSettings.hasEffects && { effects: JSON.stringify(userSettings.effects, withoutPicture) }),
      ...(desktop && { desktop: JSON.stringify(desktop) }),
    });
  }
}

/** A background that the person uploaded is kept as an address that holds all of it. */
const withoutPicture = (_key: string, value: unknown) =>
  typeof value === 'string' && value.startsWith('data:') ? 'own picture' : value;

/** Undefined outside the desktop application. */
async function askHost<Answer>(caseName: string, ask: (host: NonNullable<typeof desktopApi>) => Promise<Answer>) {
  // Read as a property, a missing global gives undefined instead of throwing.
  const host = globalThis.desktopApi;
  if (!host) return undefined;
  try {
    // Without `await` a rejection would pass by the `catch` below.
    return await ask(host);
  } catch (error) {
    logger.warn('RoomCallMetrics: The host did not answer', { error, case: caseName });
    return undefined;
  }
}

const COLLECT_INTERVAL_MS = 60_000;
