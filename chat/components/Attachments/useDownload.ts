/*
 * Fetches an attachment's file, reports progress on the way and passes the finished blob on to be
 * saved. The controller is kept from the moment the fetch hands it over until the download ends,
 * and a second call in that time aborts it.
 */
import { useRef, useState } from 'react';
import { chatLogger } from '../../ChatLogger.ts';
import { fetchWithProgress, readableFileName, saveBlobAs } from '../../files.ts';
import type { ShownAttachment } from './AttachmentChip.tsx';

/** Saves a message's file on the reader's device. Called again while it does, `download` gives up. */
export function useDownload() {
  /** In per cent, while a download runs. */
  const [progress, setProgress] = useState<number>();
  const [hasFailed, setFailed] = useState(false);
  const running = useRef<AbortController>(null);

  const download = async ({ url, name }: ShownAttachment) => {
    if (!url) return;
    if (running.current) return running.current.abort();
    // The fetch has begun but has not handed over its controller, so there is nothing to abort
    // yet; the call is dropped.
    if (progress !== undefined) return;
    setFailed(false);
    setProgress(0);
    try {
      const { controller, download } = await fetchWithProgress(url, (loaded, total) =>
        setProgress((loaded / total) * 100),
      );
      running.current = controller;
      saveBlobAs(await download(), readableFileName(name));
    } catch (error) {
      // An abort is no failure. This is read before `finally` clears the ref.
      if (running.current?.signal.aborted) return;
      setFailed(true);
      chatLogger.error('Download file error', { error, case: 'handleDownload' });
    } finally {
      running.current = null;
      setProgress(undefined);
    }
  };
  return { download, progress, hasFailed };
}
