/**
 * Russian texts of the app download page, with the same keys, tags and placeholders as the English
 * ones.
 */
export default {
  help: 'Помощь',
  title: 'Скачайте <0>{{ Logo }}</0> на свое устройство',
  subtitle: 'или используйте веб-версию',
  storeButton: 'Доступно в <0>{{ Store }}</0>',
  browserLink: 'Открыть встречу в браузере',
};
