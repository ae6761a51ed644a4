import { useTranslation } from '#locales/useTranslation.ts';
import { uploadFile } from '#modules/Api/uploadFile.ts';
import type { PlaybackEditorStore } from '#modules/Event/PlaybackEditorStore.ts';
import { formatSizeInBytes } from '#shared/language.ts';
import { showErrorToast } from '#ui-kit/toasts.tsx';

const MAX_VIDEO_BYTES = 10 * 1024 ** 3;

/** Sends a file to the storage and makes it the video. The editor keeps the progress: its tabs come and go. */
export function useVideoUpload(editor: PlaybackEditorStore) {
  const { t } = useTranslation();
  return async (file: File) => {
    if (file.size > MAX_VIDEO_BYTES) {
      showErrorToast(t('admin.playbacks.videoFileSizeError', { size: formatSizeInBytes(MAX_VIDEO_BYTES) }));
      return;
    }
    const place = await editor.signPlaybackAsset(file.name);
    if (!place) return;

    editor.setUploadProgress(0);
    try {
      await uploadFile(place.signedUrl, file, (percent) => editor.setUploadProgress(percent));
      // The person may have left the editor.
      if (editor.playback) await editor.updatePlaybackVideoFromFile(place.filename, place.filePath, place.publicUrl);
    } catch {
      showErrorToast(t('admin.playbacks.uploadVideoFailed'));
    } finally {
      editor.setUploadProgress(null);
    }
  };
}
