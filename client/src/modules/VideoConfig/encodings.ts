/*
 * Holds the layers that are sent for camera, shared screen and PDF, one list for each codec. The
 * store picks a table by use, browser and room type, and then the list by the preferred codec. A
 * layer's first number divides the captured size: 960x720 with 4 goes out as 240x180.
 */
import type { Encoding } from '#media-client/types.ts';

export type VideoCodec = 'vp8' | 'vp9';
type EncodingTable = Readonly<Record<VideoCodec, Encoding[]>>;

// What the participant sends, by use and codec: one line for each layer, from the smallest picture to the largest.

export const cameraEncodings: EncodingTable = {
  vp8: [layer(4, 180_000, 16, 'L1T1'), layer(2, 480_000, 20, 'L1T1'), layer(1, 750_000, 24, 'L1T1')],
  vp9: [layer(3, 200_000, 16, 'L1T1'), layer(1.5, 900_000, 24, 'L2T2_KEY'), layer(1, 1_400_000, 30, 'L3T3_KEY')],
};

/**
 * The vp8 layers differ from the common ones only in carrying no scalability mode. The vp9 list is
 * the same array as in `cameraEncodings`, so changing it in place would change both.
 */
export const safariCameraEncodings: EncodingTable = {
  vp8: [layer(4, 180_000, 16), layer(2, 480_000, 20), layer(1, 750_000, 24)],
  vp9: cameraEncodings.vp9,
};

export const yandexWebinarCameraEncodings: EncodingTable = {
  vp8: cameraEncodings.vp8,
  vp9: [layer(4, 200_000, 16, 'L1T1'), layer(2, 900_000, 20, 'L2T2_KEY'), layer(1, 1_400_000, 24, 'L3T3_KEY')],
};

export const fullHDCameraEncodings: EncodingTable = {
  vp8: [layer(2, 1_000_000, 25), layer(1, 1_500_000, 25)],
  vp9: [layer(3, 400_000, 16, 'L1T1'), layer(1.5, 1_000_000, 24, 'L2T2_KEY'), layer(1, 1_800_000, 30, 'L3T3_KEY')],
};

export const screenEncodings: EncodingTable = {
  vp8: [layer(1, 2_400_000, 24)],
  vp9: [layer(1, 1_900_000, 24, 'L1T1')],
};

export const fullHDScreenEncodings: EncodingTable = {
  vp8: [layer(1, 2_400_000, 25)],
  vp9: [layer(1, 2_500_000, 25, 'L1T1')],
};

export const pdfEncodings: EncodingTable = {
  vp8: [layer(1, 2_400_000, 15)],
  vp9: [layer(1, 1_200_000, 15, 'L1T1')],
};

/** The frame rate to ask of the source. */
export function getLargestFrameRate(encodings: readonly Encoding[]): number {
  // A layer without a rate counts as 1; rates of 16, 24 and 30 give 30, and an empty list gives
  // -Infinity.
  return Math.max(...encodings.map(({ maxFramerate = 1 }) => maxFramerate));
}

function layer(
  scaleResolutionDownBy: number,
  maxBitrate: number,
  maxFramerate: number,
  scalabilityMode?: string,
): Encoding {
  // Spreading undefined adds nothing, so without a mode the key is absent rather than undefined.
  return { scaleResolutionDownBy, maxBitrate, maxFramerate, ...(scalabilityMode && { scalabilityMode }) };
}
