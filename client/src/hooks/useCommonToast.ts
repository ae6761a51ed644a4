/*
 * Watches the store's common toast, shows each notice translated in the style of its level, and
 * then disposes of it.
 */
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { NoticeLevel } from '#shared/ui.ts';
import { showErrorNotice, showInfoNotice, showSuccessNotice, showWarningNotice } from '#ui-kit/toasts.tsx';
import { useObserved } from './useObserved.ts';

/** Shows what a store has to say. */
export function useCommonToast() {
  const { t } = useTranslation();
  const { uiStore } = useStores();
  // With `atOnce`, a notice that was set before the component mounted is shown as well.
  useObserved(
    () => uiStore.commonToast,
    (notice) => {
      if (!notice) return;
      // A bare string counts as information.
      const { type, message } = typeof notice === 'string' ? { type: NoticeLevel.Info, message: notice } : notice;
      show[type](t(message));
      uiStore.disposeCommonToast();
    },
    { atOnce: true },
  );
}

/**
 * A new level needs an entry here, or the lookup above finds no function to call.
 */
const show = {
  [NoticeLevel.Info]: showInfoNotice,
  [NoticeLevel.Success]: showSuccessNotice,
  [NoticeLevel.Warn]: showWarningNotice,
  [NoticeLevel.Error]: showErrorNotice,
};
