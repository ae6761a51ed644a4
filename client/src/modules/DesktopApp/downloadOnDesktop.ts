import i18next from 'i18next';
import type { DesktopApi } from '#bridge/types.ts';
import { showSuccessNotice } from '#ui-kit/toasts.tsx';

let isFollowed = false;

/** The application asks where to save the file, and tells when it is there. Rejects when it can't be had. */
export async function downloadOnDesktop(host: DesktopApi, address: string) {
  if (!isFollowed) followDownloads(host);
  isFollowed = true;
  await host.downloadFileByUrl(address);
}

/** The application tells a listener of one file only. */
function followDownloads(host: DesktopApi) {
  host.onDownloadComplete(({ filename }) => {
    followDownloads(host);
    showSuccessNotice(i18next.t('records.downloadCompleted', { filename }));
  });
}
