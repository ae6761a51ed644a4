import { TrackSharing } from './TrackSharing.ts';

/** The participant's shared screen, window or region. */
export class ScreenSharing extends TrackSharing {}
