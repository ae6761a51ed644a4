import { reaction } from 'mobx';
import { useEffect } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { logger } from '#modules/Telemetry/logger.ts';
import { dismissToast, showErrorToast } from '#ui-kit/toasts.tsx';

/** Shows what went wrong with the call's data until the person closes it. */
export function useCallErrorToasts() {
  const { t } = useTranslation();
  const { calls } = useStores().roomStore;

  useEffect(() => {
    let shown: readonly string[] = [];
    const forget = (error: string) => {
      // Also called for toasts that are taken away below: their errors are not the person's to reset.
      if (!shown.includes(error)) return;
      logger.info('Resetting calls error state', { case: 'usePulse', error });
      calls.resetError(error);
    };
    const show = (errors: readonly string[]) => {
      const gone = shown.filter((error) => !errors.includes(error));
      const added = errors.filter((error) => !shown.includes(error));
      shown = [...new Set(errors)];
      dismissToast(...gone);
      for (const error of added) {
        showErrorToast(t(error), { toastId: error, autoClose: false, onClose: () => forget(error) });
      }
    };
    const stop = reaction(() => calls.errors, show, { fireImmediately: true });
    return () => {
      stop();
      show([]);
    };
  }, [calls, t]);
}
