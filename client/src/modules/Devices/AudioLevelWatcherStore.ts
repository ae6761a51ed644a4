/** How loud the own microphone is right now. */
export class AudioLevelWatcherStore {}
