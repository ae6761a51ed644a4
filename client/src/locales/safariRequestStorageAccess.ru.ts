/**
 * Russian texts that ask for access to cookies in two steps, then thank.
 */
export default {
  hint1: 'Чтобы продолжить, разрешите доступ к файлам cookie',
  button1: 'Разрешить cookie',
  hint2: 'Разрешите сохранение файлов cookie',
  button2: 'Разрешить',
  waiting: 'Ожидание...',
  thanks: 'Спасибо, файлы cookie сохранены',
};
