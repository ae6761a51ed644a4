/**
 * English messages for a call that could not be loaded.
 */
export default {
  callLoadError: 'Failed to load call information',
  activeCallLoadError: 'Failed to load the active call',
};
