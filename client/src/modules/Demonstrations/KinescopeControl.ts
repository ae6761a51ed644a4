/*
 * Puts a Kinescope player into a frame of the page and takes it away again. init gets the iframe
 * API, creates the player, sends its events to the debug log and then sees to the player script,
 * while destroy may come at any moment in between. Both raise the shared attempt counter, and init
 * compares its own number after waiting for the API and again after waiting for the player, so a
 * result that comes too late is dropped or destroyed instead of kept.
 */
import { settings } from '../../settings.ts';
import { addressForLog } from '#shared/logRules.ts';
import { loadScript, loadScriptWithRetries } from '../Chunks/loadScript.ts';
import { logger } from '../Telemetry/logger.ts';

export interface PlayerOptions {
  url: string;
  /** Of the frame that becomes the player. */
  playerId: string;
  autoPlay?: boolean;
  controls?: boolean;
  eventId?: string;
  eventPreview?: boolean;
  /** Names the caller in the log. */
  place?: string;
}

/** The page's one player of the Kinescope video platform. */
export class KinescopeControl {
  private player: KinescopePlayerKit | null = null;
  /** Counts what was begun and what was ended: a player that comes too late is of no use to anybody. */
  private attempt = 0;

  /** Rejects when there will be no player. */
  async init({ url, autoPlay, controls, playerId, eventId, eventPreview, place }: PlayerOptions) {
    const ofEvent = { autowebinarEventId: eventId, isAutowebinarEventPreview: eventPreview };
    const context = { place, url: addressForLog(url), playerId, autoPlay, controls, ...ofEvent };
    // Sees only a finished player. Of two calls that overlap while loading, both get past this;
    // the second raises the counter, and the first then gives up.
    if (this.player) {
      logger.warn('Kinescope: player already exists, skip init', { ...context, case: 'kinescope.initSkipped' });
      return;
    }
    this.attempt += 1;
    // The number stays with this call. If init takes 1 and destroy then makes the counter 2, 1 !==
    // 2 marks this call as outdated.
    const { attempt } = this;
    const isOutdated = () => attempt !== this.attempt;
    logger.info('Kinescope: init player start', { ...context, case: 'kinescope.initStart' });

    const api = await this.loadApi().catch((error: unknown) => {
      logger.error('Kinescope: Failed to load iframe API', { ...context, case: 'kinescope.apiLoadFailed', error });
      throw error;
    });
    if (isOutdated()) return;
    logger.info('Kinescope: iframe API loaded', { ...context, case: 'kinescope.apiLoaded' });

    const options = {
      url,
      playlist: [],
      behavior: { autoPlay, muted: false, loop: false, localStorage: true, playsInline: true },
      ui: { controls },
    };
    const player = await api.create(playerId, options).catch((error: unknown) => {
      // Nobody waits for this player any more, so its failure becomes null and init ends quietly
      // below.
      if (isOutdated()) return null;
      logger.error('Kinescope: Failed to create player', { ...context, case: 'kinescope.createFailed', error });
      throw error;
    });
    if (!player) return;
    // destroy ran while the player was being created and found no player to end, so it has to be
    // ended here.
    if (isOutdated()) {
      void player.destroy();
      return;
    }
    this.player = player;
    logger.info('Kinescope: player created', { ...context, case: 'kinescope.created' });
    for (const name of loggedEvents) {
      player.on(player.Events[name], ({ type }) => logger.debug('Kinescope', { event: type, place, ...ofEvent }));
    }
    // loadPlayerScript logs its failure and does not throw, so init still resolves with the player
    // in place.
    if (!globalThis.Kinescope) await this.loadPlayerScript(context);
  }

  destroy(reason: string, demonstrationId?: string) {
    // Raised before looking for a player, so that an init which is still waiting is called off
    // too.
    this.attempt += 1;
    const { player } = this;
    if (!player) return;
    logger.info('Kinescope: destroying player', { case: 'kinescope.destroy', reason, demonstrationId });
    this.player = null;
    void player.destroy();
  }

  /** The kit hands itself to a function of the page once it is there. */
  private loadApi(): Promise<KinescopeApi> {
    const loaded = globalThis.Kinescope?.IframePlayer;
    if (loaded) return Promise.resolve(loaded);
    return new Promise((resolve, reject) => {
      // Calls that wait at the same time wrap each other's handler, so one call of the global
      // function resolves them all.
      const previous = globalThis.onKinescopeIframeAPIReady;
      globalThis.onKinescopeIframeAPIReady = (api) => {
        previous?.(api);
        resolve(api);
      };
      // The loaded script alone resolves nothing, as the API arrives through the handler above;
      // only a failure is taken from here.
      loadScript(settings.kinescopeApiScript).catch(reject);
    });
  }

  private async loadPlayerScript(context: object) {
    try {
      await loadScriptWithRetries(settings.kinescopePlayerScript);
      logger.info('Kinescope: player script loaded', { ...context, case: 'kinescope.scriptLoaded' });
    } catch (error) {
      const details = { ...context, case: 'kinescope.scriptLoadFailed', error };
      logger.error('Kinescope: Failed to load Kinescope player script', details);
    }
  }
}

const loggedEvents = [
  'Ready',
  'QualityChanged',
  'CurrentTrackChanged',
  'Play',
  'Playing',
  'Waiting',
  'Pause',
  'Ended',
  'Progress',
  'Seeked',
  'Error',
  'Destroy',
] as const;

interface KinescopeApi {
  create(elementId: string, options: object): Promise<KinescopePlayerKit>;
}

interface KinescopePlayerKit {
  readonly Events: Readonly<Record<(typeof loggedEvents)[number], string>>;
  on(eventName: string, handler: (event: { type: string }) => void): void;
  destroy(): unknown;
}

declare global {
  // oxlint-disable-next-line no-var
  var Kinescope: { IframePlayer?: KinescopeApi } | undefined;
  // oxlint-disable-next-line no-var
  var onKinescopeIframeAPIReady: ((api: KinescopeApi) => void) | undefined;
}
