/*
 * Checks what a failed request becomes for the rest of the client (a text, a code, a yes or no, a
 * log record) and how the method decorators treat failing or overlapping calls. No request is
 * sent: failures are `AxiosError` objects built by hand, and overlapping calls wait on promises
 * that a test settles itself. The tests share the global i18next instance, which is set up once
 * before they run.
 */
import { AxiosError, type AxiosResponse } from 'axios';
import i18next from 'i18next';
import { observable } from 'mobx';
import { beforeAll, describe, expect, test, vi } from 'vitest';
import { getApiErrorCode, getApiErrorMessage, isAbortOrTimeoutError } from './apiErrors.ts';
import { type ApiResult, catchApiErrors } from './catchApiErrors.ts';
import { lock } from './lock.ts';
import { serializeApiError } from './serializeApiError.ts';
import { singleFlight } from './singleFlight.ts';

// Only one text is loaded. i18next gives back the key itself for a missing text, so a row with
// another translated code would need its text here.
beforeAll(async () => {
  await i18next.init({
    lng: 'en',
    resources: { en: { translation: { errors: { noFreePlacesInRoom: 'No slots available in the room' } } } },
  });
});

/**
 * The cast is enough because the functions under test read only `status` and `data` of the answer.
 * Without `data` the body counts as empty.
 */
function answered(status: number, data?: unknown) {
  return new AxiosError('Request failed', 'ERR_BAD_REQUEST', undefined, {}, { status, data } as AxiosResponse);
}

/** Asynchronous work that ends when the test says so. */
function work() {
  let resolve!: (answer: unknown) => void;
  let reject!: (failure: Error) => void;
  // The executor runs at once, so both functions are assigned before `work` returns them.
  const promise = new Promise((...ends) => ([resolve, reject] = ends));
  return { promise, resolve, reject };
}

// The rows follow the order of the lookup: the service's code, the first field error, the name of
// the status, then the general code. A 403 with `no_free_slots` thus gives the translated text,
// while a 403 without a body gets as far as `forbidden`. Without an answer, the presence of a
// request object decides between `connection_refused` and `something_went_wrong`.
test.each([
  ['a known code', answered(403, { code: 'no_free_slots' }), 'No slots available in the room'],
  ['an unknown code', answered(403, { code: 'too_early' }), 'too_early'],
  [
    'a conflict that the service explains',
    answered(409, { code: 'conflict_request', message: 'Not allowed to delete room with active call' }),
    'Not allowed to delete room with active call',
  ],
  ['another conflict', answered(409, { code: 'conflict_request', message: 'x' }), 'conflict_request'],
  ['field errors', answered(422, { errors: { email: [{ message: 'Taken' }, { message: 'Odd' }] } }), 'Taken'],
  ['an empty body', answered(403), 'forbidden'],
  ['a page instead of a record', answered(404, '<html>'), 'not_found'],
  ['a status without a name', answered(500), 'something_went_wrong'],
  ['no answer', new AxiosError('Network Error', 'ERR_NETWORK', undefined, {}), 'connection_refused'],
  ['a request that never left', new AxiosError('Broken'), 'something_went_wrong'],
  ['another failure', new TypeError('oops'), 'Not axios error: TypeError: oops'],
])('message of %s', (_, failure, expected) => expect(getApiErrorMessage(failure)).toBe(expected));

test('the code of a token failure is its OAuth2 error', () => {
  expect(getApiErrorCode(answered(400, { error: 'invalid_grant' }))).toBe('invalid_grant');
  expect(getApiErrorCode('text')).toBe('something_went_wrong');
});

// A code outweighs the message, and the message is matched only when there is no code. The third
// row passes through its cause, whose whole text has to fit the time-out pattern.
test.each([
  [new AxiosError('', 'ERR_CANCELED'), true],
  [new AxiosError('', 'ECONNABORTED'), true],
  [new Error('Upload failed', { cause: new Error('timeout of 10000ms exceeded') }), true],
  [new AxiosError('Network Error', 'ERR_NETWORK'), false],
  [undefined, false],
])('aborted or timed out: %s', (failure, expected) => expect(isAbortOrTimeoutError(failure)).toBe(expected));

describe('the log record of a failed request', () => {
  // The same marker stands for each secret, so a single search of the record's text finds a leak
  // from any field. The user name is meant to survive.
  const body = {
    grant_type: 'password',
    client_id: 'spa',
    username: 'ann@example.com',
    password: 'S3CRET',
    code: 'S3CRET',
  };
  // The marker also sits in the path, the JSON text of the body and a header, since each can carry
  // a secret by a different route.
  const config = {
    url: 'users/me/update-chat-user/S3CRET',
    method: 'post',
    data: JSON.stringify({ ...body, client_secret: 'S3CRET', captchaToken: 'S3CRET', refresh_token: 'S3CRET' }),
    headers: { Authorization: 'Bearer S3CRET', 'x-tr-id': 'trace' },
  };
  // The address holds a token in its query.
  const request = {
    responseURL: 'https://api.example/v1/auth/token?accessToken=S3CRET',
    responseType: '',
    status: 400,
  };
  const failure = new AxiosError('Refused', 'ERR_BAD_REQUEST', config as never, request, {
    status: 400,
    request,
  } as AxiosResponse);

  test.each([
    ['by itself', failure],
    ['as the cause of another', new Error('Sign-in failed', { cause: failure })],
  ])('names the user and no secret, %s', (_, error) => {
    const text = JSON.stringify(serializeApiError(error));
    expect(text).not.toContain('S3CRET');
    expect(text).toContain('ann@example.com');
    // The closing quote belongs to the check: the address must end there, with its query cut off.
    expect(text).toContain('https://api.example/v1/auth/token"');
    expect(text).toContain('"x-tr-id":"trace"');
  });

  test('is made of anything', () => {
    expect(serializeApiError('plain')).toMatchObject({ name: 'Error', message: 'plain' });
    // An object without a prototype has no `toString`, so turning it into a string throws. The
    // record must still come out.
    expect(serializeApiError(Object.create(null))).toMatchObject({ message: 'Failed to convert Error to JSON' });
  });
});

test('catchApiErrors answers with the failure instead of rejecting', async () => {
  class Rooms {
    @catchApiErrors()
    async find(failure?: unknown): Promise<ApiResult<{ data: string }>> {
      if (failure) throw failure;
      return { data: 'room' };
    }
  }
  const rooms = new Rooms();
  expect(await rooms.find()).toEqual({ data: 'room' });
  // A partial match, because `errorDetails` also carries the original error.
  expect(await rooms.find(answered(500))).toMatchObject({
    error: 'something_went_wrong',
    errorDetails: { status: 500 },
  });
  expect(await rooms.find('x')).toEqual({ error: 'Not axios error: x' });
});

describe('lock', () => {
  class Store {
    @observable accessor isLoading = false;
    @observable accessor isBusy = false;
    /**
     * Hands back the promise it is given and counts how often a method body was entered.
     */
    readonly run = vi.fn((promise: Promise<unknown>) => promise);

    @lock('isLoading')
    async load(promise: Promise<unknown>) {
      return this.run(promise);
    }

    @lock('isBusy', false)
    async save(promise: Promise<unknown>) {
      return this.run(promise);
    }
  }

  test('keeps the flag set until the first call settles, failed or not', async () => {
    const store = new Store();
    const [first, second] = [work(), work()];
    // Both calls start before either settles, and the flag is read without waiting, so it has to
    // be set synchronously.
    const calls = [store.load(first.promise), store.load(second.promise)];
    expect(store.isLoading).toBe(true);
    expect(store.run).toHaveBeenCalledTimes(2);

    first.reject(new Error('no'));
    await expect(calls[0]).rejects.toThrow('no');
    // The flag is already down although the second call still runs. Its state follows the first
    // call alone.
    expect(store.isLoading).toBe(false);
    second.resolve(1);
    expect(await calls[1]).toBe(1);
  });

  test('can give a second call the running one', async () => {
    const store = new Store();
    const saving = work();
    // The second promise is already resolved with `other`, yet both callers get `saved`, so its
    // body never ran.
    const calls = [store.save(saving.promise), store.save(Promise.resolve('other'))];
    saving.resolve('saved');
    expect(await Promise.all(calls)).toEqual(['saved', 'saved']);
    expect(store.run).toHaveBeenCalledTimes(1);
    // Sharing ends with the running call: a later one enters the body again.
    expect(await store.save(Promise.resolve('again'))).toBe('again');
  });
});

test('singleFlight shares equal calls while they run', async () => {
  const run = vi.fn(async (id: number) => id);
  class Calls {
    @singleFlight()
    fetch(id: number) {
      return run(id);
    }
  }
  const calls = new Calls();
  // Three calls make two runs, as the two with argument 1 share one.
  expect(await Promise.all([calls.fetch(1), calls.fetch(1), calls.fetch(2)])).toEqual([1, 1, 2]);
  expect(run).toHaveBeenCalledTimes(2);
  // The answer is not kept, so the same argument after completion makes a third run.
  await calls.fetch(1);
  expect(run).toHaveBeenCalledTimes(3);
});
