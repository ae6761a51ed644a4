/**
 * Russian errors for a slot that could not be pinned or unpinned.
 */
export default {
  pinError: 'Не удалось закрепить окно',
  unpinError: 'Не удалось открепить окно',
};
