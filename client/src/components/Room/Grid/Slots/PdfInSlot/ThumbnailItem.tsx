import { useEffect, useRef, useState } from 'react';
import { useStores } from '#modules/Root/StoresContext.ts';
import { drawPage, type PdfDocument } from '#modules/Sharing/pdfPages.ts';
import type { PdfSharing } from '#modules/Sharing/PdfSharing.ts';
import { logger } from '#modules/Telemetry/logger.ts';
import { Badge } from '#ui-kit/components/Badge.tsx';
import styles from './PdfInSlot.module.css';

const THUMBNAIL_WIDTH = 123;

interface ThumbnailItemProps {
  document: PdfDocument;
  index: number;
  rotate: number;
  isActive: boolean;
  onItemClick(pageIndex: number): void;
}

/** A page in the list, drawn when it first comes into sight. */
export const ThumbnailItem = ({ document, index, rotate, isActive, onItemClick }: ThumbnailItemProps) => {
  const { pdfTrackSharing } = useStores().participantStore;
  const item = useRef<HTMLLIElement>(null);
  const [url, setUrl] = useState<string | null>(null);
  useEffect(() => {
    const drawing = new AbortController();
    const draw = async () => {
      const width = THUMBNAIL_WIDTH * devicePixelRatio;
      const canvas = await drawPage(document, { index, rotate, width }, drawing.signal);
      const picture = canvas && (await toJpeg(canvas));
      if (picture && !drawing.signal.aborted) setUrl(URL.createObjectURL(picture));
    };
    const sight = new IntersectionObserver(([entry]) => {
      if (!entry?.isIntersecting) return;
      sight.disconnect();
      draw().catch((error: unknown) => {
        logger.error('PdfSharing: Failed to create object URL for thumbnail', { error, index });
      });
    });
    sight.observe(item.current!);
    return () => {
      sight.disconnect();
      drawing.abort();
    };
  }, [document, index, rotate]);
  useEffect(() => () => void (url && URL.revokeObjectURL(url)), [url]);

  return (
    <li ref={item} className={styles.thumbnail} data-active={isActive || undefined}>
      <button type="button" aria-current={isActive ? 'page' : undefined} onClick={() => onItemClick(index)}>
        {url ? (
          <img src={url} width={THUMBNAIL_WIDTH} alt={`Page ${index + 1}`} />
        ) : (
          <span className={styles.blank} style={{ aspectRatio: getAspectRatio(pdfTrackSharing, rotate) }} />
        )}
      </button>
      <Badge variant={isActive ? 'accent' : 'secondary'}>{index + 1}</Badge>
    </li>
  );
};

/** Most pages of a file have the size of the first: the list stays where it is while they are drawn. */
function getAspectRatio({ pageOriginalSize: size }: PdfSharing, rotate: number) {
  if (!size) return undefined;
  const ratio = size.width / size.height;
  return rotate % 180 ? 1 / ratio : ratio;
}

function toJpeg(canvas: HTMLCanvasElement): Promise<Blob | null> {
  return new Promise((resolve) => canvas.toBlob(resolve, 'image/jpeg', 0.7));
}
