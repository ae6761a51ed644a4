/** How long before its end an address is renewed. */
export const MEDIA_URL_REFRESH_LEAD_MS = 60_000;

/** When a signed address ends, in milliseconds since the epoch; null for one that does not say. */
export function getPresignedUrlExpiry(address: string | null | undefined): number | null {
  if (!address || !URL.canParse(address)) return null;
  const { searchParams } = new URL(address);
  const find = (name: string) =>
    searchParams.get(name) ?? searchParams.get(name.toLowerCase()) ?? searchParams.get(name.toUpperCase());

  const signedAt = parseAmzDate(find('X-Amz-Date') ?? '');
  const lifetime = find('X-Amz-Expires');
  if (signedAt !== null && lifetime !== null) {
    const seconds = toPositive(lifetime);
    return seconds && signedAt + seconds * 1000;
  }
  const end = toPositive(find('Expires'));
  return end && end * 1000;
}

/** "20240131T095900Z" */
export function parseAmzDate(text: string): number | null {
  const parts = /^(\d{4})(\d\d)(\d\d)T(\d\d)(\d\d)(\d\d)Z$/.exec(text)?.slice(1).map(Number);
  if (!parts) return null;
  const [year, month, day, hours, minutes, seconds] = parts as [number, number, number, number, number, number];
  return Date.UTC(year, month - 1, day, hours, minutes, seconds);
}

export function isMediaUrlExpired(address: string | null | undefined, now = Date.now(), lead = 0): boolean {
  const expiry = getPresignedUrlExpiry(address);
  return expiry !== null && expiry - lead <= now;
}

/** Null when it is too late for a timer, or when there is nothing to wait for. */
export function getMediaUrlRefreshDelay(
  address: string | null | undefined,
  now = Date.now(),
  lead = MEDIA_URL_REFRESH_LEAD_MS,
): number | null {
  const expiry = getPresignedUrlExpiry(address);
  const delay = expiry === null ? 0 : expiry - lead - now;
  return delay > 0 ? delay : null;
}

function toPositive(text: string | null): number | null {
  const value = Number(text ?? '');
  return Number.isFinite(value) && value > 0 ? value : null;
}
