import { randomUUID } from 'node:crypto';
import type { Answer, CreateModule } from '../http/module.ts';

/** Stands in for the scripts of the two captchas. Google's never asks; Yandex's always does, as its test mode. */
export const captcha: CreateModule = () => ({
  routes: [
    { method: 'GET', path: '/captcha/google.js', handle: () => scriptOf(bringGoogleClient) },
    { method: 'GET', path: '/captcha/yandex.js', handle: () => scriptOf(bringYandexClient) },
  ],
});

function scriptOf(bring: (seed: string) => void): Answer {
  const script = `(${bring.toString()})(${JSON.stringify(randomUUID())});`;
  return { body: Buffer.from(script), headers: { 'content-type': 'text/javascript; charset=utf-8' } };
}

// Both run in the page: they may need nothing from outside themselves.

function bringGoogleClient(seed: string) {
  let count = 0;
  const execute = async (_siteKey: string, { action }: { action: string }) => `google-${action}-${seed}-${++count}`;
  Object.assign(globalThis, { grecaptcha: { ready: (onReady: () => void) => onReady(), execute } });
}

function bringYandexClient(seed: string) {
  let count = 0;
  const ask = () =>
    new Promise<string>((resolve, reject) => {
      const challenge = document.createElement('dialog');
      const answer = (text: string, settle: () => void) => {
        const button = document.createElement('button');
        button.textContent = text;
        button.addEventListener('click', () => {
          challenge.remove();
          settle();
        });
        return button;
      };
      challenge.append(
        answer('I am not a robot', () => resolve(`yandex-${seed}-${++count}`)),
        // oxlint-disable-next-line prefer-promise-reject-errors -- as the service itself does
        answer('Close', () => reject('challenge-hidden')),
      );
      document.body.append(challenge);
      challenge.showModal();
    });
  // oxlint-disable-next-line unicorn/consistent-function-scoping -- the page gets this function alone
  const nothing = () => {};
  const client = { render: () => 1, reset: nothing, destroy: nothing, subscribe: () => nothing, executePromise: ask };
  Object.assign(globalThis, { smartCaptcha: client });
}
