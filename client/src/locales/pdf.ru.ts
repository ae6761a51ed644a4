/**
 * Russian labels for the PDF viewer; pageOf needs the total here too.
 */
export default {
  rotate: 'Повернуть',
  pageOf: 'из {{total}}',
  sidebarHideButton: 'Скрыть страницы документа',
  sidebarShowButton: 'Показать страницы документа',
  nextPage: 'Следующая страница',
  prevPage: 'Предыдущая страница',
};
