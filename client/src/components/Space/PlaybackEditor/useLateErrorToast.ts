import { useTranslation } from '#locales/useTranslation.ts';
import type { PlaybackEditorStore } from '#modules/Event/PlaybackEditorStore.ts';
import { showErrorToast } from '#ui-kit/toasts.tsx';

/** An open editor tells its errors itself. This tells what failed after it has closed. */
export function useLateErrorToast(editor: PlaybackEditorStore) {
  const { t } = useTranslation();
  return () => {
    if (editor.playback || !editor.error) return;
    showErrorToast(t(editor.error));
    editor.resetError();
  };
}
