/*
 * Shows one page as a button with its picture and number. The picture is taken from PageThumbnails
 * if it is there, and otherwise asked for on mount, with a blank of the likely shape in its place.
 */
import { useEffect, useState } from 'react';
import { useStores } from '#modules/Root/StoresContext.ts';
import type { PdfSharing } from '#modules/Sharing/PdfSharing.ts';
import { Badge } from '#ui-kit/components/Badge.tsx';
import { type PageThumbnails, THUMBNAIL_WIDTH } from './PageThumbnails.ts';
import styles from './PdfInSlot.module.css';

interface ThumbnailItemProps {
  thumbnails: PageThumbnails;
  index: number;
  isActive: boolean;
  onItemClick(pageIndex: number): void;
}

/** A page in the list. */
export const ThumbnailItem = ({ thumbnails, index, isActive, onItemClick }: ThumbnailItemProps) => {
  const { pdfTrackSharing } = useStores().participantStore;
  // A picture that is there already shows in the first render, with no blank before it. This is
  // read only once for each mounted item.
  const [url, setUrl] = useState(() => thumbnails.get(index));
  useEffect(() => {
    if (thumbnails.get(index)) return;
    // An item that leaves the list stops its drawing. Such a picture is not stored, so the next
    // item for this page asks again.
    const drawing = new AbortController();
    void thumbnails.draw(index, drawing.signal).then(setUrl);
    return () => drawing.abort();
  }, [thumbnails, index]);

  return (
    <div className={styles.thumbnail} data-active={isActive || undefined}>
      <button type="button" aria-current={isActive ? 'page' : undefined} onClick={() => onItemClick(index)}>
        {url ? (
          <img src={url} width={THUMBNAIL_WIDTH} alt={`Page ${index + 1}`} />
        ) : (
          <span className={styles.blank} style={{ aspectRatio: getAspectRatio(pdfTrackSharing, thumbnails.rotate) }} />
        )}
      </button>
      <Badge variant={isActive ? 'accent' : 'secondary'}>{index + 1}</Badge>
    </div>
  );
};

/** Most pages of a file have the size of the first: the list stays where it is while they are drawn. */
function getAspectRatio({ pageOriginalSize: size }: PdfSharing, rotate: number) {
  if (!size) return undefined;
  const ratio = size.width / size.height;
  // A quarter turn swaps the sides: a page of 600 by 800 has 0.75, and at 90 or 270 degrees 1.33.
  return rotate % 180 ? 1 / ratio : ratio;
}
