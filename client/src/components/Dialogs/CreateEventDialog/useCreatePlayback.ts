import { useTranslation } from '#locales/useTranslation.ts';
import type { Playback } from '#modules/Api/families/PlaybacksApi.ts';
import { playbackEditorHolder } from '#modules/Event/playbackHolders.ts';
import { showErrorToast, showSuccessToast } from '#ui-kit/toasts.tsx';

/** Makes an autowebinar. The rest of it is up to its editor. */
export function useCreatePlayback() {
  const { t } = useTranslation();
  return async (name: string): Promise<Playback | undefined> => {
    const editor = playbackEditorHolder.getInstance();
    const { data } = await editor.createPlayback(name, editor.normalizeJoinSettings());
    if (editor.error) {
      showErrorToast(t(editor.error));
      // The page of the editor would not see another one behind it.
      editor.resetError();
    }
    if (data) showSuccessToast(t('admin.rooms.saveSuccess'));
    return data;
  };
}
