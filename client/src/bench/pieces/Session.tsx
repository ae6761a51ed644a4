/*
 * Draws the state of the session, buttons that send requests and a sign-in form, and writes what
 * came of them as plain text. Requests and sign-in share `outcome`: each clears it at the start
 * and fills it at the end. Errors that come over the event bus take a path of their own, through a
 * listener that lives as long as the component is mounted, into `appError`.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useState, type FormEvent } from 'react';
import { pelQuintApiClient } from '#modules/Api/PelQuintApiClient.ts';
import { getApiErrorCode } from '#modules/Api/apiErrors.ts';
import { eventBus, subscribe, type BusEvent } from '#modules/Bus/eventBus.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { AppEvent } from '#shared/busEvents.ts';

/** The page's session with the service: signing in and out, and requests that need it. */
export default observer(function Session() {
  const { authStore } = useStores();
  const [outcome, setOutcome] = useState('');
  const [appError, setAppError] = useState('');

  useEffect(() => {
    // The cleanup has to unregister the very object that was registered, so both use this one
    // instance.
    const listener = new AppErrorListener(setAppError);
    eventBus.register(listener);
    return () => eventBus.unregister(listener);
  }, []);

  const send = async (method: 'get' | 'post', amount: number) => {
    setOutcome('');
    // All requests start before any is awaited, so five of them run side by side.
    const requests = Array.from({ length: amount }, () => pelQuintApiClient.api[method]('health'));
    // A failed request does not reject this promise, so the count comes out either way: two
    // failures among five give `3 of 5 succeeded`.
    const results = await Promise.allSettled(requests);
    setOutcome(`${results.filter(({ status }) => status === 'fulfilled').length} of ${amount} succeeded`);
  };

  const signIn = async (event: FormEvent<HTMLFormElement>) => {
    event.preventDefault();
    setOutcome('');
    // Read before the first `await`, because `currentTarget` is set only while the event is being
    // handled.
    const fields = new FormData(event.currentTarget);
    const read = (name: string) => String(fields.get(name) ?? '');
    const isSignedIn = await authStore.signIn(read('email'), read('password'), async () => read('captcha'));
    const code = authStore.authError ? getApiErrorCode(authStore.authError) : 'no error';
    setOutcome(isSignedIn ? 'signed in' : `not signed in: ${code}`);
  };

  const { aud, ownerId } = authStore.accessTokenDecoded;
  return (
    <main>
      <p data-testid="session">{authStore.isTokenFetched ? `${aud ?? 'none'} ${ownerId ?? ''}` : 'unknown'}</p>
      <p data-testid="outcome">{outcome}</p>
      <p data-testid="app-error">{appError}</p>
      <button onClick={() => send('get', 5)}>Read five times</button>
      <button onClick={() => send('get', 1)}>Read</button>
      <button onClick={() => send('post', 1)}>Write</button>
      <form onSubmit={signIn}>
        <input name="email" aria-label="E-mail" />
        <input name="password" aria-label="Password" type="password" />
        <input name="captcha" aria-label="Captcha" defaultValue="solved-by-a-person" />
        <button>Sign in</button>
      </form>
    </main>
  );
});

/**
 * Standing below its user is fine: the effect creates the listener after the whole module has been
 * evaluated.
 */
class AppErrorListener {
  constructor(private readonly show: (code: string) => void) {}

  @subscribe(AppEvent.Error)
  handleError({ payload }: BusEvent<typeof AppEvent.Error>) {
    this.show(JSON.stringify(payload));
  }
}
