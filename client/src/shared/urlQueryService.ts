import { cutParticipantName } from './names.ts';

/** The query of the page's address, read afresh at every call. */
class UrlQueryService {
  get params(): Record<string, string | undefined> {
    return Object.fromEntries(query());
  }

  /** What the address says about the person. */
  get userParams() {
    const { participantName, email, phone, externalUserId } = this.params;
    return {
      // Sites that put first and last name together send a blank for people without names.
      participantName: participantName && cutParticipantName(participantName.trim()),
      email,
      phone,
      externalUserId,
    };
  }

  get externalMeetingId() {
    return this.params.externalMeetingId;
  }

  get hasEmailQueryParam() {
    return Boolean(this.params.email);
  }

  get hasPhoneQueryParam() {
    return Boolean(this.params.phone);
  }

  /** Changes the address in place: the page does not reload and the history gets no entry. */
  removeParamsFromUrl(names: string | readonly string[]) {
    const params = query();
    for (const name of [names].flat()) params.delete(name);
    replaceQuery(params);
  }

  addParamToUrl(name: string, value: string) {
    const params = query();
    params.set(name, value);
    replaceQuery(params);
  }

  removeAccessLinkFromUrl() {
    this.removeParamsFromUrl('accessLink');
  }
}

export const urlQueryService = new UrlQueryService();

export function getQueryParam(name: string): string | null {
  return query().get(name);
}

export function hasQueryParam(name: string): boolean {
  return query().has(name);
}

/** The address in parts, or null when it does not parse. */
export function parseUrl(address: string, base?: string): URL | null {
  try {
    return new URL(address, base);
  } catch {
    return null;
  }
}

function query() {
  return new URLSearchParams(globalThis.location?.search);
}

function replaceQuery(params: URLSearchParams) {
  const search = params.toString();
  // The router keeps its position in the state of the entry.
  history.replaceState(history.state, '', `${location.pathname}${search && `?${search}`}${location.hash}`);
}
