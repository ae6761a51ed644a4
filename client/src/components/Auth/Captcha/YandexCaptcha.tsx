import { useEffect, useEffectEvent } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { loadScriptWithRetries } from '#modules/Chunks/loadScript.ts';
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
      const client = getClient();
      if (!client || widget === undefined) return '';
      client.reset(widget);
      try {
        return await client.executePromise(widget);
      } catch (reason) {
        if (reason === CLOSED_BY_PERSON || (reason as Error | undefined)?.message === CLOSED_BY_PERSON) return '';
        throw reason;
      }
    });

    const render = () => {
      const client = getClient();
      if (!isMounted) return;
      widget = client?.render(CONTAINER_ID, { sitekey: settings.yandexCaptchaKey, invisible: true, test: true });
      if (!client || widget === undefined) {
        logger.error('Auth: failed to init YandexCaptcha', { case: 'YandexCaptcha' });
        return;
      }
      client.subscribe(widget, 'network-error', () => reportFailure());
      client.subscribe(widget, 'javascript-error', () => reportFailure());
    };
    if (getClient()) render();
    // Without the script every token stays empty, and the loader has logged why.
    else loadScriptWithRetries(settings.yandexCaptchaScript).then(render, () => undefined);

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
