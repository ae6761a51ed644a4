import { useEffect, useState } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import type { PersonalTokenRecord } from '#modules/Api/families/PersonalTokenApi.ts';
import { pelQuintApiClient } from '#modules/Api/PelQuintApiClient.ts';
import { copyText } from '#shared/clipboard.ts';
import { showErrorToast, showSuccessToast } from '#ui-kit/toasts.tsx';

const api = pelQuintApiClient.personalTokenApi;

/**
 * The person's tokens. One thing at a time: while something runs, nothing else begins. `onCreated` gets the value of a new
 * one, which the service tells only then.
 */
export function usePersonalTokens(onCreated: (token: string) => void) {
  const { t } = useTranslation();
  const [tokens, setTokens] = useState<readonly PersonalTokenRecord[]>([]);
  const [state, setState] = useState<'pending' | 'done' | 'error'>('pending');
  const [isBusy, setBusy] = useState(false);

  /** Whether it went well. */
  const run = async (operation: () => Promise<void>): Promise<boolean> => {
    if (isBusy) return false;
    setBusy(true);
    try {
      await operation();
      return true;
    } catch (error) {
      showErrorToast(String(error));
      return false;
    } finally {
      setBusy(false);
    }
  };

  useEffect(() => {
    api
      .getAllTokens()
      .then(({ items }) => {
        setTokens(items);
        setState('done');
      })
      .catch((error: unknown) => {
        showErrorToast(String(error));
        setState('error');
      });
  }, []);

  const create = (label: string) =>
    run(async () => {
      const { token, ...record } = await api.createToken(label);
      setTokens((all) => [...all, record]);
      onCreated(token);
      // Without it the person still copies from the field.
      const isCopied = await copyText(token).then(
        () => true,
        () => false,
      );
      const toastId = 'integration.personalToken.tokenCopied';
      if (isCopied) showSuccessToast(t(toastId), { toastId, position: 'bottom-center' });
    });

  const revoke = (tokenId: string) =>
    run(async () => {
      await api.revokeToken(tokenId);
      setTokens((all) => all.filter(({ id }) => id !== tokenId));
    });

  return { tokens, state, isBusy, create, revoke };
}
