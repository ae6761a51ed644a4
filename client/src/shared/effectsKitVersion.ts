/** A part of the kit's address. It has a file of its own because the build needs it too, and has no settings. */
export const EFFECTS_SDK_VERSION = '3.8.0';
