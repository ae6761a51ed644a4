import { settings } from '../../settings.ts';
import { addressForLog } from '#shared/logRules.ts';
import { getUtmParams } from '#shared/campaign.ts';
import { getLocalStorageItem } from '#shared/storage.ts';
import { withoutSecrets } from './withoutSecrets.ts';

declare global {
  // Both come from scripts of other firms and may be missing.
  /* oxlint-disable no-var */
  var ym: ((counterId: number, method: string, ...values: unknown[]) => void) | undefined;
  var gtag: ((command: 'event', name: string, payload: object) => void) | undefined;
  var qmrProductionBuild: boolean | undefined;
  /* oxlint-enable no-var */
}

/** Speaks to the Yandex Metrica counter that the page started. Without one it does nothing. */
export class YaTracker {
  readonly ymTrackerId = settings.webCounterId;

  isLoaded(): boolean {
    return typeof globalThis.ym === 'function';
  }

  trackPageView(url: string) {
    this.call('hit', addressForLog(url));
  }
  reachGoal(goal: string) {
    this.call('reachGoal', goal);
  }
  setParams(params: object) {
    this.call('params', params);
  }
  setUserParams(params: object) {
    this.call('userParams', params);
  }

  /** A click. The first of the values that says something counts. */
  sendUIEvent(name: string, values: readonly unknown[]) {
    const params = { [name]: String(values.find((value) => value) ?? '') };
    if (name === SIGNED_UP) this.reachGoal('success_registration');
    if (isCounterDebugOn()) console.log('YMetrika', params);
    this.setParams(params);
  }

  /** The counter shows parameters as a tree: what happened, and the same under its space, room, user and participant. */
  sendEvent(name: string, value?: unknown) {
    const { roomId, spaceId, participantId, userId, roomName, spaceName, participantName, email } =
      globalThis.qmr ?? {};
    const leaf = {
      details: withoutSecrets(globalThis.qmr ?? {}),
      referrer: addressForLog(globalThis.document?.referrer ?? ''),
      value,
      ...getUtmParams(),
    };
    const event = name.split(':').reduceRight<object>((inner, word) => ({ [word]: inner }), leaf);
    const under = (id = '', title = '') => (id ? { [id]: { [title]: event } } : undefined);
    const params = {
      global: event,
      spaces: under(spaceId, spaceName),
      rooms: under(roomId, roomName),
      users: under(userId, email),
      participants: under(participantId, participantName),
    };
    if (name === SIGNED_UP) this.reachGoal('success_registration');
    if (globalThis.qmrProductionBuild && isCounterDebugOn()) console.log('YMetrika', params);
    this.setParams(params);
  }

  private call(method: string, ...values: unknown[]) {
    globalThis.ym?.(this.ymTrackerId, method, ...values);
  }
}

/** Somebody looks on the console at what the counters get. */
export function isCounterDebugOn(): boolean {
  return Boolean(getLocalStorageItem('zk_gtm_debug'));
}

const SIGNED_UP = 'user:register:success';
