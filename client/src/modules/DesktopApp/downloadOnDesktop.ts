import i18next from 'i18next';
import type { DesktopApi } from '#bridge/types.ts';
import { showErrorNotice, showSuccessNotice } from '#ui-kit/toasts.tsx';

let isFollowed = false;

/**
 * The application asks where to save the file. The person hears when it is there, or that it can't be had: on whatever
 * page they are by then, and also if they come back later.
 */
export async function downloadOnDesktop(host: DesktopApi, address: string) {
  if (!isFollowed) followDownloads(host);
  isFollowed = true;
  try {
    await host.downloadFileByUrl(address);
  } catch {
    showErrorNotice(i18next.t('errors.downloadError'), { autoClose: false });
  }
}

/** The application tells a listener of one file only. */
function followDownloads(host: DesktopApi) {
  host.onDownloadComplete(({ filename }) => {
    followDownloads(host);
    showSuccessNotice(i18next.t('records.downloadCompleted', { filename }));
  });
}
