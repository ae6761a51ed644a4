/**
 * Russian texts for the requests window; the caller passes `plural` in the form that suits
 * `count`.
 */
export default {
  requests: 'Запросы',
  participantsRequests: 'Запросы от участников',
  hint: 'Окно запросов на вход, рисование и удалённое управление, а также запросов из сессионных залов',
  closeHint: 'Закрыть окно запросов',
  andMore: 'И еще {{ count }} {{ plural }}',
};
