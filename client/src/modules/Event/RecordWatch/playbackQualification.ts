/** What decides whether a moment of a recording was watched. */
export interface PlaybackQualificationInput {
  stalled: boolean;
  paused: boolean;
  seeking: boolean;
  documentVisible: boolean;
  pip: boolean;
  fullScreen: boolean;
  /** In square pixels. */
  visibleAreaPx: number;
  playerAreaPx: number;
}

/** So much of a player is always enough; of a smaller one, most of it must be seen. */
const RECORD_WATCH_MIN_VISIBLE_AREA_PX = 57_600;
const RECORD_WATCH_MIN_VISIBLE_RATIO = 0.8;

export function isQualifiedPlayback(input: PlaybackQualificationInput): boolean {
  if (!isPlaying(input)) return false;
  return input.pip || input.fullScreen || (input.documentVisible && isPlayerVisibleEnough(input));
}

/** Nobody sees it. */
export function isBackgroundPlayback(input: PlaybackQualificationInput): boolean {
  return isPlaying(input) && !input.documentVisible && !input.pip && !input.fullScreen;
}

function isPlayerVisibleEnough({ visibleAreaPx, playerAreaPx }: PlaybackQualificationInput): boolean {
  const enough = Math.min(RECORD_WATCH_MIN_VISIBLE_AREA_PX, RECORD_WATCH_MIN_VISIBLE_RATIO * playerAreaPx);
  return playerAreaPx > 0 && visibleAreaPx >= enough;
}

const isPlaying = ({ paused, seeking, stalled }: PlaybackQualificationInput) => !paused && !seeking && !stalled;
