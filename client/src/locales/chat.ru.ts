/**
 * Russian chat texts under the same keys as the English ones, so that one lookup serves both
 * languages.
 */
export default {
  activate: 'Включить чат',
  activateFail: 'Не удалось включить чат',
  displayChatFail: 'Не удалось отобразить чат',
  startDirect: 'Написать в личный чат',
  selectFileMenu: {
    title: 'Добавить вложение',
    photo: 'Сделать фото',
    media: 'Добавить медиа',
    file: 'Добавить файл',
    fileTooBig: 'Выбранный файл слишком большой',
  },
};
