import { useTranslation } from '#locales/useTranslation.ts';
import { uploadFile } from '#modules/Api/uploadFile.ts';
import type { AuthStore } from '#modules/Auth/AuthStore.ts';
import { keepPage } from '#modules/Chunks/importWithRetry.ts';
import type { PlaybackEditorStore } from '#modules/Event/PlaybackEditorStore.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { isDesktopApp } from '#shared/clientInfo.ts';
import { formatSizeInBytes } from '#shared/language.ts';
import { getVideoDuration } from '#shared/page.ts';
import { dismissToast, showErrorNotice, showErrorToast } from '#ui-kit/toasts.tsx';
import { useLateErrorToast } from '../useLateErrorToast.ts';

const MAX_VIDEO_BYTES = 10 * 1024 ** 3;

/** Sends a file to the storage and makes it the video, also when the person leaves the editor meanwhile. */
export function useVideoUpload(editor: PlaybackEditorStore) {
  const { t } = useTranslation();
  const { authStore } = useStores();
  const tellLateError = useLateErrorToast(editor);
  return async (file: File) => {
    if (file.size > MAX_VIDEO_BYTES) {
      showErrorToast(t('admin.playbacks.videoFileSizeError', { size: formatSizeInBytes(MAX_VIDEO_BYTES) }));
      return;
    }
    const playback = editor.playback!;
    const place = await editor.signPlaybackAsset(file.name);
    if (!place) return;

    const loss = `lost-video-${playback.id}`;
    dismissToast(loss);
    editor.setUploadProgress(playback.id, 0);
    const allowLeaving = holdPage(authStore);
    // Null for a file that can be sent but not sought in, as from a phone's cloud folder.
    const duration = getVideoDuration(URL.createObjectURL(file)).catch(() => null);
    const send = async () => {
      await uploadFile(place.signedUrl, file, (percent) => editor.setUploadProgress(playback.id, percent));
      const { filename, filePath, publicUrl } = place;
      return editor.updatePlaybackVideoFromFile(filename, filePath, publicUrl, playback, await duration);
    };
    const isSent = await send().catch(() => false);
    allowLeaving();
    editor.setUploadProgress(playback.id, null);
    tellLateError();
    // Nobody looks on while a long one is sent.
    if (!isSent) showErrorNotice(t('admin.playbacks.uploadVideoFailed'), { toastId: loss, autoClose: false });
  };
}

/** Has the browser ask before it loses the film with the page, until the returned function is called. */
function holdPage(auth: AuthStore) {
  const allowReload = keepPage();
  const ask = (event: BeforeUnloadEvent) => {
    // A window of the application would just stay.
    if (isDesktopApp() || auth.isPageOver) return;
    event.preventDefault();
    // For browsers that don't go by the line above.
    event.returnValue = true;
  };
  window.addEventListener('beforeunload', ask);
  return () => {
    allowReload();
    window.removeEventListener('beforeunload', ask);
  };
}
