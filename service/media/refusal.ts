import type { MediaErrorCode } from '#media-client/types.ts';

/** A request that is answered with an error. */
export class MediaRefusal extends Error {
  constructor(readonly code: MediaErrorCode) {
    super(code);
  }
}
