/*
 * Finds the first frame that is not wholly black by drawing video frames onto a small canvas and
 * reading the pixels. The caller passes onSetVideoElement the element it shows; videoElRef then
 * holds it while probing goes on, and clearing or replacing it ends the loop.
 */
import { useCallback, useEffect, useRef } from 'react';
import type { Peer } from '#modules/Peers/Peer.ts';
import { rum, RumReason, type RumMeasurementId } from '#modules/Telemetry/rum.ts';

/** Ends a measurement when the person first sees their own picture: black frames don't count. */
export function useFirstFrameMeasurement(measurementId: RumMeasurementId, { isMe }: Pick<Peer, 'isMe'>) {
  const videoElRef = useRef<HTMLVideoElement>(null);
  useEffect(() => () => void (videoElRef.current = null), []);

  const onSetVideoElement = useCallback(
    (element: HTMLVideoElement) => {
      if (!isMe) return;
      videoElRef.current = element;
      const context = Object.assign(document.createElement('canvas'), PROBE).getContext('2d', {
        willReadFrequently: true,
      });
      if (!context) return;

      const probe = () => {
        // Stops a loop whose element was replaced, or whose component was unmounted.
        if (videoElRef.current !== element) return;
        context.drawImage(element, 0, 0, PROBE.width, PROBE.height);
        if (isBlack(context.getImageData(0, 0, PROBE.width, PROBE.height))) {
          // A frame callback fires once, so a black frame has to register the next probe itself.
          element.requestVideoFrameCallback(probe);
          return;
        }
        if (rum.isActive(measurementId)) rum.stopMeasurement(measurementId, { reason: RumReason.FirstFrame });
        videoElRef.current = null;
      };
      // Browsers without this method skip the probing, and the measurement isn't ended here.
      element.requestVideoFrameCallback?.(probe);
    },
    [measurementId, isMe],
  );
  return { onSetVideoElement, videoElRef };
}

const PROBE = { width: 200, height: 200 };

/** Every fourth value is how opaque the pixel is. */
const isBlack = ({ data }: ImageData) => data.every((value, index) => value === 0 || index % 4 === 3);
