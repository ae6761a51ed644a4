import { useTranslation } from '#locales/useTranslation.ts';
import { pelQuintApiClient } from '#modules/Api/PelQuintApiClient.ts';
import { showErrorToast } from '#ui-kit/toasts.tsx';

/** Asks the service where to upload a picture, and tells the person when there is no answer. */
export function useSignFile(directory: string) {
  const { t } = useTranslation();
  return async (file: File) => {
    const { data } = await pelQuintApiClient.assets.sign(file, directory);
    if (data) return data;
    showErrorToast(t('admin.assets.uploadFail'));
    throw new Error('Upload failed');
  };
}
