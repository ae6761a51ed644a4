/*
 * Decides whether an attachment may be shown as a picture and draws it. `canPreview` is the check
 * on settings, type and size; the component doesn't repeat it and only looks at the address. It
 * then waits for `loadPreview` and renders nothing until a source is there.
 */
import { useEffect, useState } from 'react';
import type { ChatAppSettings } from '../../models/ChatAppSettings.ts';
import type { ChannelSettings } from '../../models/records.ts';
import type { ShownAttachment } from './AttachmentChip.tsx';
import styles from './AttachmentImagePreview.module.css';
import { getLoadedPreview, loadPreview } from './loadPreview.ts';

/** A picture, which opens on its own with a click. One that can't be shown leaves nothing behind. */
export const AttachmentImagePreview = ({ url, name }: { url: string; name: string }) => {
  // A picture loaded earlier is there on the first render, so the row doesn't jump when it is
  // mounted again.
  const [source, setSource] = useState(() => getLoadedPreview(url));
  const [hasFailed, setFailed] = useState(false);
  // Only http and https addresses are loaded and put into the link; another scheme, such as
  // `javascript:`, gives no picture and no link.
  const isWebAddress = /^https?:\/\//i.test(url.trim());
  useEffect(() => {
    if (isWebAddress) loadPreview(url).then(setSource, () => setFailed(true));
  }, [url, isWebAddress]);

  if (hasFailed || !isWebAddress || !source) return null;
  return (
    <a href={url} target="_blank" rel="noopener noreferrer" className={styles.link}>
      <img src={source} alt={name} className={styles.picture} onError={() => setFailed(true)} />
    </a>
  );
};

type PreviewLimits = Pick<ChatAppSettings, 'showImagesPreview' | 'previewImageMaxSize'>;

export function canPreview(
  attachment: ShownAttachment | undefined,
  { showImagesPreview, previewImageMaxSize }: PreviewLimits,
  channelSettings?: Pick<ChannelSettings, 'disallowPreviews'>,
): attachment is ShownAttachment & { url: string } {
  if (!showImagesPreview || channelSettings?.disallowPreviews || !attachment?.url) return false;
  // The stated type comes before that of the local file. With neither, the empty string matches no
  // entry and there is no preview. "image/PNG; charset=binary" is reduced to "image/png" before
  // the lookup.
  const type = attachment.mimeType ?? attachment.file?.type ?? '';
  return imageTypes.has(type.split(';')[0]!.trim().toLowerCase()) && attachment.size <= previewImageMaxSize;
}

/** No SVG: a small one can take the browser hours to draw. */
const imageTypes = new Set(
  ['png', 'jpeg', 'gif', 'webp', 'bmp', 'x-icon', 'avif', 'heic', 'heif'].map((name) => `image/${name}`),
);
