/*
 * Checks whole results for fixed patterns, parameters, differing lengths and an empty value, which
 * must not count as a parameter: "channels/" gives no id.
 */
import { expect, test } from 'vitest';
import { matchRoute } from './matchRoute.ts';

test.each([
  ['channels', 'channels', {}],
  ['channels', 'channels/42', undefined],
  ['channels/:id', 'channels/42', { id: '42' }],
  ['channels/:id', 'channels/42/x', undefined],
  ['channels/:id', 'channels/', undefined],
  ['create_poll/:id/:pollId', 'create_poll/42/new', { id: '42', pollId: 'new' }],
])('%s for %s', (pattern, route, params) => expect(matchRoute(pattern, route)).toEqual(params));
