import type { PlaybackEditorStore } from '#modules/Event/PlaybackEditorStore.ts';
import { createStrictContext } from '#shared/createStrictContext.ts';

/** The store of the open editor. */
export const [usePlaybackEditor, PlaybackEditorProvider] = createStrictContext<PlaybackEditorStore>();
