/**
 * English chat texts, with those of the attachment menu, including its file size error, nested
 * under selectFileMenu.
 */
export default {
  activate: 'Activate chat',
  activateFail: 'Failed to activate chat',
  displayChatFail: 'Failed to display chat',
  startDirect: 'Start direct chat',
  selectFileMenu: {
    title: 'Add attachments',
    photo: 'Make photo',
    media: 'Add media',
    file: 'Add file',
    fileTooBig: 'Selected file is too big',
  },
};
