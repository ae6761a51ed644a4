/**
 * Russian texts for the statistics on a room's sessions; placeholder names stay untranslated,
 * because values are looked up by exactly these names.
 */
export default {
  title: 'Статистика по участникам',
  pulse: 'Пульс',
  listTitle: 'Сессии',
  cardTitle: 'Сессия {{date}} {{ startTime }} - {{ endTime }}',
  cardSubtitle: ' {{ participant }}',
  noSessionMessage: 'За этот период сессий не было',
  notifications: {
    errorLoadingRoomInfo: 'Не удалось загрузить информацию о комнате',
    errorLoadingSessionList: 'Не удалось загрузить список сессий',
  },
};
