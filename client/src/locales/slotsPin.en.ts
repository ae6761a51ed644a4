/**
 * English errors for a slot that could not be pinned or unpinned.
 */
export default {
  pinError: 'Failed to pin slot',
  unpinError: 'Failed to unpin slot',
};
