import type { CSSProperties } from 'react';

/** One line, cut with an ellipsis. */
export const ellipsisStyle: Readonly<CSSProperties> = Object.freeze({
  whiteSpace: 'nowrap',
  overflowX: 'hidden',
  textOverflow: 'ellipsis',
});

/** At most so many lines; even a single long word is cut at the last one. */
export const lineClampStyle = (lines: number): CSSProperties => ({
  display: '-webkit-box',
  WebkitBoxOrient: 'vertical',
  WebkitLineClamp: String(lines),
  overflow: 'hidden',
  wordBreak: 'break-all',
});

/** Covers its container and centres what is inside. */
export const absoluteCenterStyle: Readonly<CSSProperties> = Object.freeze({
  position: 'absolute',
  width: '100%',
  height: '100%',
  display: 'flex',
  alignItems: 'center',
  justifyContent: 'center',
});
