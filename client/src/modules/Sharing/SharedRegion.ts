import { type RegionRectangle, ScreensharingKind } from '#bridge/types.ts';
import { logger } from '../Telemetry/logger.ts';
import { ScreenSharingErrorKey } from './screenSharingErrors.ts';
import { VideoTrackTransformer } from './VideoTrackTransformer.ts';

/** The part of a display that is shared, and what cuts it out. */
export class SharedRegion {
  /** The capture of the whole display while only a part of it is shown. */
  display: MediaStreamTrack | null = null;
  private rectangle: RegionRectangle | null = null;
  private transformer: VideoTrackTransformer | null = null;

  constructor(private readonly onDisplayEnded: (event: Event) => void) {}

  setRectangle(rectangle: RegionRectangle | null) {
    this.rectangle = rectangle;
    if (rectangle) this.transformer?.setCropParams({ rect: rectangle });
  }

  /** What is to be shown of a new capture. The one before ends. Fails rather than show more than was chosen. */
  async cut(capture: MediaStreamTrack, kind: ScreensharingKind): Promise<MediaStreamTrack> {
    this.stop();
    if (kind !== ScreensharingKind.Region) return capture;
    try {
      if (!this.rectangle) throw new Error('The region is unknown');
      const transformer = new VideoTrackTransformer({ track: capture });
      const cropped = transformer.crop(this.rectangle);
      this.transformer = transformer;
      this.display = capture;
      capture.addEventListener('ended', this.onDisplayEnded, { once: true });
      return cropped;
    } catch (error) {
      const message = 'ScreenSharing: Failed to crop screen region, sharing nothing';
      logger.error(message, { case: 'buildScreenVideoMediaStreamTrack', error });
      throw new Error(ScreenSharingErrorKey.RegionNotCut, { cause: error });
    }
  }

  stop() {
    this.transformer?.stop();
    this.transformer = null;
    this.display?.removeEventListener('ended', this.onDisplayEnded);
    this.display?.stop();
    this.display = null;
  }
}
