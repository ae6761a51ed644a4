import type { Plugin } from 'vite';
import { EFFECTS_SDK_VERSION } from '../client/src/shared/effectsKitVersion.ts';

export const effectsKitFile = `esdk/${EFFECTS_SDK_VERSION}/tsvb-web.js`;

/** Checks the effects kit in the build, and adds the licences that its package doesn't tell. */
export const effectsKitFiles: Plugin = {
  name: 'effects-kit-files',
  apply: 'build',
  generateBundle: {
    // The list of licences comes before.
    order: 'post',
    handler(_, bundle) {
      const kit = bundle[effectsKitFile];
      if (kit?.type !== 'chunk' || kit.imports.length) {
        this.error('The effects kit must not import files of the client: workers/effects/effectsKit.ts tells why');
      }
      const licenses = bundle['licenses.md'];
      if (licenses?.type !== 'asset') this.error('There is no list of licences');
      licenses.source += `
## TensorFlow Lite, and the model "MediaPipe Selfie Segmentation" (Apache-2.0)

Copyright The TensorFlow Authors, and The MediaPipe Authors. The text of the licence stands under pdfjs-dist.
`;
    },
  },
};
