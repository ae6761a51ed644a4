/*
 * Loads the Yandex script, renders an invisible widget into its own div and gives the form a
 * getter that runs the widget for a token. The effect's closure holds the shared state: `widget`
 * is the id once it is rendered, and `starting` is the latest attempt to load and render. The
 * getter waits for that attempt, makes another if there is still no widget, then resets and
 * executes it.
 */
import { useEffect, useEffectEvent } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { tryLoadScript } from '#modules/Chunks/loadScript.ts';
import { logger } from '#modules/Telemetry/logger.ts';
import { settings } from '../../../settings.ts';
import { showErrorToast } from '#ui-kit/toasts.tsx';
import type { CaptchaProps } from './useCaptcha.tsx';

const CONTAINER_ID = 'smart-captcha-container';

/** Shows itself only when it has a question for the person. */
export const YandexCaptcha = ({ initTokenGetter }: CaptchaProps) => {
  const { t } = useTranslation();
  const reportFailure = useEffectEvent(() => void showErrorToast(t('errors.somethingWentWrong')));

  useEffect(() => {
    let isMounted = true;
    let widget: number | undefined;

    initTokenGetter(async () => {
      // `starting` is declared further down; useCaptcha only stores the getter, so the variable is
      // set before anyone calls it.
      await starting;
      if (widget === undefined) await (starting = start());
      const client = getClient();
      if (!client || widget === undefined) {
        reportFailure();
        return '';
      }
      // The same widget serves one request after another, so the result of the last run is dropped
      // before a new token is asked for.
      client.reset(widget);
      try {
        return await client.executePromise(widget);
      } catch (reason) {
        // The reason may be the bare string or an error with it as the message. Both become the
        // empty token, which tells the form that the person gave up; other reasons are passed on.
        if (reason === CLOSED_BY_PERSON || (reason as Error | undefined)?.message === CLOSED_BY_PERSON) return '';
        throw reason;
      }
    });

    const render = () => {
      const client = getClient();
      // The script may arrive after the unmount. Without this check a widget would be rendered
      // after the cleanup that should have destroyed it.
      if (!isMounted) return;
      const { yandexCaptchaKey: sitekey, isYandexCaptchaTest: test } = settings;
      widget = client?.render(CONTAINER_ID, { sitekey, invisible: true, test });
      if (!client || widget === undefined) {
        logger.error('Auth: failed to init YandexCaptcha', { case: 'YandexCaptcha' });
        return;
      }
      client.subscribe(widget, 'network-error', () => reportFailure());
      client.subscribe(widget, 'javascript-error', () => reportFailure());
    };
    // Where the script does not come, the loader has logged why. Whoever presses the button has it tried again.
    const start = async () => {
      if (getClient() || (await tryLoadScript(settings.yandexCaptchaScript))) render();
    };
    let starting = start();

    return () => {
      isMounted = false;
      if (widget !== undefined) getClient()?.destroy(widget);
    };
  }, [initTokenGetter]);

  return <div id={CONTAINER_ID} />;
};

const CLOSED_BY_PERSON = 'challenge-hidden';

interface YandexClient {
  render(containerId: string, options: object): number | undefined;
  reset(widget: number): void;
  executePromise(widget: number): Promise<string>;
  subscribe(widget: number, event: 'network-error' | 'javascript-error', onEvent: () => void): () => void;
  destroy(widget: number): void;
}

const getClient = () => (globalThis as { smartCaptcha?: YandexClient }).smartCaptcha;
