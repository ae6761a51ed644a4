import { settings } from '../settings.ts';
import { ReactionType } from './ui.ts';

/**
 * The origin of every link that the client hands out. Inside the desktop application the page's host, under a private
 * scheme, is the web client's host, so the links lead to the same place on the web.
 */
export const CURRENT_ORIGIN = settings.webOrigin || getWebOrigin(globalThis.location);

/** The product's public site. Links to its pages begin with this. */
export const PRODUCT_SITE_ORIGIN = settings.productSite || settings.productOrigin;

/** The product's short name: its brand key, and the browser that the desktop application reports. */
export const PRODUCT_KEY = 'vortaxel';

/** What telemetry calls this application. */
export const getAppName = () => PRODUCT_KEY;

export const IS_PRODUCTION = true;

export const USERNAME_MIN_LENGTH = 2;
export const PARTICIPANT_NAME_MIN_LENGTH = 2;
export const MAX_PARTICIPANT_NAME_LENGTH = 40;
/** Of the address to which an event sends its viewers when the call ends. */
export const MAX_REDIRECT_URL_LENGTH = 1024;

export const EMPTY_REACTION_COUNTERS: Readonly<Record<ReactionType, number>> = {
  [ReactionType.Heart]: 0,
  [ReactionType.ThumbUp]: 0,
  [ReactionType.ThumbDown]: 0,
  [ReactionType.Fire]: 0,
};

/** The picture of a participant with the default name. */
export const DEFAULT_AVATAR_PATH = '/static/images/avatar.svg';

/** For the few requests that take longer than the usual ten seconds. */
export const LONG_REQUEST_TIMEOUT_MS = 100_000;

export const AUDIO_CODEC = 'opus';
/** The noise suppressor's name for the media client; its files are served under `/asdk`. */
export const AUDIO_SDK_ID = 'asdk';
export const AUDIO_SDK_VERSION = '2.5.1';
export { EFFECTS_SDK_VERSION } from './effectsKitVersion.ts';

/** Session storage: the person has put the way to the first call off for this tab. */
export const JOURNEY_DELAY_KEY = 'user_journey_session_delay';
/** Local storage: the developer's video configuration. */
export const VIDEO_CONFIG_STORAGE_KEY = 'zk_video_config';
/** Session storage: "1" after a successful sign-up. */
export const SIGNED_UP_STORAGE_KEY = 'vq_signed_up';
/** Session storage: how the keys begin by which the tab knows how far its newcomer got on the tour. */
export const NEWCOMER_TOUR_KEY = 'after_registration_onboarding';
/** Session storage: this tab has already been sent on to the person's last space. */
export const LAST_SPACE_REDIRECT_KEY = 'lastSpaceRedirectDone';
/** Local storage: 1 or 0 for the developer switch whose key follows. */
export const LOCAL_FEATURE_KEY_PREFIX = 'show-';

function getWebOrigin(page: Location | undefined): string {
  if (!page) return settings.productOrigin;
  return /^https?:$/.test(page.protocol) ? page.origin : webOriginOf(page.host);
}

/** Only this machine itself is reached without encryption. */
export function webOriginOf(host: string): string {
  return `${/^localhost(:|$)/.test(host) ? 'http' : 'https'}://${host}`;
}
