import { type HostEventBus, PlainEmitter } from '#chat/boundary.ts';

/** The page's one line between the chat and the client around it. */
export const hostEventBus: HostEventBus = new PlainEmitter();
