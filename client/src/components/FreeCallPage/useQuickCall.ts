/*
 * Posts a form to the service, keeps the room address it returns and opens that address in a new
 * tab. Status 429 with a number of seconds starts a countdown here instead of an error toast. The
 * caller gets the state, the request and a way to end the countdown early.
 */
import axios from 'axios';
import { useEffect, useState } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { SENT_ONCE } from '#modules/Api/httpBase.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { settings } from '../../settings.ts';
import { showTopCenterError } from '#ui-kit/toasts.tsx';

/** Asks the service for a room. One that is asked too often says for how many seconds it wants its peace. */
export function useQuickCall() {
  const { t } = useTranslation();
  const { pelQuintApiClient, metrics } = useStores().rootStore;
  const [phone, setPhone] = useState('+7');
  const [link, setLink] = useState<string>();
  const [isLoading, setLoading] = useState(false);
  const [cooldown, setCooldown] = useState(0);

  // The effect depends on this flag, not on the number, so one interval serves the whole countdown
  // and is cleared when it reaches 0.
  const isCoolingDown = cooldown > 0;
  useEffect(() => {
    if (!isCoolingDown) return;
    const timer = setInterval(() => setCooldown((seconds) => Math.max(seconds - 1, 0)), 1000);
    return () => clearInterval(timer);
  }, [isCoolingDown]);

  const requestQuickCall = async (form: { phone: string }) => {
    metrics.marketing.reachGoal('temp-call-get-link-icon-button');
    setPhone(form.phone);
    setLink(undefined);
    setLoading(true);
    try {
      const headers = settings.quickCallSign ? { sign: settings.quickCallSign } : undefined;
      const { data } = await pelQuintApiClient.api.post<{ publicRoomUrl?: string }>('quick-call', form, {
        headers,
        ...SENT_ONCE,
      });
      // This lands in the catch below, where it is no axios error, so it counts as 0 seconds and
      // shows the toast.
      if (!data?.publicRoomUrl) throw new Error('No address of a room');
      setLink(data.publicRoomUrl);
      window.open(data.publicRoomUrl, '_blank', 'noopener');
    } catch (error) {
      const seconds = readCooldown(error);
      if (seconds > 0) setCooldown(seconds);
      else showTopCenterError(t('freeCall.createRoomFail'));
    }
    setLoading(false);
  };

  return { phone, link, isLoading, cooldown, endCooldown: () => setCooldown(0), requestQuickCall };
}

/** Whole seconds; 0 when the request failed for another reason. */
function readCooldown(error: unknown): number {
  if (!axios.isAxiosError<{ cooldownSeconds?: unknown }>(error) || error.response?.status !== 429) return 0;
  const seconds = error.response.data?.cooldownSeconds;
  // Rounds up so that the wait is not cut short: 12.2 becomes 13.
  return typeof seconds === 'number' ? Math.ceil(seconds) : 0;
}
