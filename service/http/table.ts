import type { Route, ServiceRequest } from './module.ts';

/**
 * REST routes as a table: `{ 'GET spaces/:spaceId': (request) => space }`. A handler returns the body of a 200, or
 * nothing for a 204. Where several rows fit, the first one answers.
 */
export function routeTable(handlers: Record<string, (request: ServiceRequest) => unknown>): Route[] {
  return Object.entries(handlers).map(([line, answer]) => {
    const [method, path] = line.split(' ') as [Route['method'], string];
    return { method, path: `/v1/${path}`, handle: async (request) => ({ body: await answer(request) }) };
  });
}

/** The part of a list that a request asks for, with the length of the whole. */
export function pageOf<Item>(items: Item[], query: URLSearchParams) {
  const offset = Number(query.get('offset')) || 0;
  const limit = Number(query.get('limit')) || items.length;
  return { items: items.slice(offset, offset + limit), total: items.length };
}

/** Whether a name holds what a list is filtered by. */
export function hasName(filter: string | null, name: string) {
  return name.toLowerCase().includes((filter ?? '').trim().toLowerCase());
}

/** The named fields that a body has, so that a request changes nothing else. */
export function pick<Body extends object>(body: Body, names: readonly string[]): Partial<Body> {
  return Object.fromEntries(Object.entries(body).filter(([name]) => names.includes(name))) as Partial<Body>;
}

export const isEmail = (text: unknown) => /^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(String(text));
