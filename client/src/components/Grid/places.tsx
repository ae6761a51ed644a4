import type { TrackLabel } from '../../modules/Shared/media.ts';

/** Places in the tiles whose pieces are still to come. Each draws nothing and goes from here when its piece gets a file. */

/** On another's screen or file: draw on it, or take mouse and keyboard of that computer. */
export const ScreenSharingButtons = (_props: { videoTrackLabel: TrackLabel }) => null;
