import Cookies from 'js-cookie';
import { addressForLog } from './logRules.ts';
import { RoomType } from './rooms.ts';
import { parseUrl, urlQueryService } from './urlQueryService.ts';

export const UtmParam = {
  UTMSource: 'utm_source',
  UTMMedium: 'utm_medium',
  UTMCampaign: 'utm_campaign',
  UTMContent: 'utm_content',
  UTMTerm: 'utm_term',
  UTMPartnerId: 'utm_partner_id',
} as const;
export type UtmParam = (typeof UtmParam)[keyof typeof UtmParam];

export const LandingMetaParam = { Referrer: 'referrer' } as const;
export type LandingMetaParam = (typeof LandingMetaParam)[keyof typeof LandingMetaParam];

/**
 * Carries the campaign that brought the person here into a sign-up or sign-in address of this site; any other address
 * comes back as it is, unless forced. An address that does not parse gives an empty text.
 */
export function withUtmParams(address: string, keepQuery = true, force = false): string {
  const isRelative = address.startsWith('/');
  const url = parseUrl(address, isRelative ? location.href : undefined);
  if (!url) return '';

  const isSignPage = url.host === location.host && /\/(signup|signin)$/.test(url.pathname);
  if (!isSignPage && !force) return address;

  if (!keepQuery) url.search = '';
  for (const [name, value] of Object.entries({ ...getUtm(), ...getMetaParams(false) })) {
    url.searchParams.set(name, value);
  }
  return isRelative ? `${url.pathname}${url.search}` : url.href;
}

/** The campaign of this visit: from the address, else from the landing pages. */
export function getUtm(): Partial<Record<UtmParam, string>> {
  const fromUrl = getUtmFromUrl();
  return Object.keys(fromUrl).length > 0 ? fromUrl : getStoredUtm();
}

export function getUtmFromUrl(): Partial<Record<UtmParam, string>> {
  const { params } = urlQueryService;
  return present(Object.values(UtmParam).map((name) => [name, decode(params[name])]));
}

export function getStoredUtm(): Partial<Record<UtmParam, string>> {
  return readCookie('zk-utms', Object.values(UtmParam));
}

export function getLandingMeta(): Partial<Record<LandingMetaParam, string>> {
  return readCookie('zk-landing', Object.values(LandingMetaParam));
}

/** The `meta_…` parameters of the address, with or without that prefix, and where the person came from. */
export function getMetaParams(stripPrefix = true): Record<string, string> {
  const fromUrl = Object.entries(urlQueryService.params)
    .filter(([name]) => /^meta_./.test(name))
    .map(([name, value]) => [stripPrefix ? name.slice('meta_'.length) : name, decode(value)] as const);

  const meta: Record<string, string> = { ...present(fromUrl), ...getLandingMeta() };
  const referrer = meta.referrer || pageBefore();
  return referrer ? { ...meta, referrer } : meta;
}

/** The query of another site's page may hold a campaign, that of our own a token. */
function pageBefore(): string | undefined {
  const referrer = globalThis.document?.referrer;
  return referrer && parseUrl(referrer)?.origin === location.origin ? addressForLog(referrer) : referrer;
}

/** The campaign fields of the address itself, each an empty text when missing. */
export function getUtmParams() {
  const { params } = urlQueryService;
  return {
    utm_source: params.utm_source ?? '',
    utm_medium: params.utm_medium ?? '',
    utm_campaign: params.utm_campaign ?? '',
    utm_id: params.utm_id ?? '',
    utm_content: params.utm_content ?? '',
  };
}

/** Marks a link by which a participant of a call finds the product. */
export function buildParticipantUtmQuery({ roomId, roomType, content, addSuffix = true }: ParticipantUtm): string {
  const kind = roomType === RoomType.Lesson ? 'conference' : 'webinar';
  const query = new URLSearchParams({
    utm_source: 'edu',
    utm_medium: 'participant',
    utm_content: addSuffix ? `${content}${kind}` : content,
    user_source: kind,
  });
  if (roomId) query.set('room_id', roomId);
  return query.toString();
}

interface ParticipantUtm {
  roomId?: string | null;
  roomType?: RoomType | null;
  content: string;
  /** Whether the content ends in the kind of the room. */
  addSuffix?: boolean;
}

/** The landing pages write these cookies: JSON objects whose values are texts or lists with the text first. */
function readCookie<Name extends string>(cookie: string, names: readonly Name[]): Partial<Record<Name, string>> {
  try {
    const stored = JSON.parse(Cookies.get(cookie) || '{}') as Partial<Record<Name, unknown>> | null;
    return present(names.map((name) => [name, [stored?.[name]].flat()[0]]));
  } catch {
    return {};
  }
}

/** Campaign values arrive encoded twice. */
function decode(value: string | undefined): string {
  try {
    return decodeURIComponent(value ?? '');
  } catch {
    return '';
  }
}

function present<Name extends string>(entries: readonly (readonly [Name, unknown])[]) {
  return Object.fromEntries(entries.filter(([, value]) => value && typeof value === 'string')) as Partial<
    Record<Name, string>
  > &
    Record<string, string>;
}
