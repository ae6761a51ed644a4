import type { HostEventBus } from '#chat/boundary.ts';
import { PlainEmitter } from '#chat/PlainEmitter.ts';

/** The page's one line between the chat and the client around it. */
export const hostEventBus: HostEventBus = new PlainEmitter();
