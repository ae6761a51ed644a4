/**
 * Russian texts about how active a room is: participants online, those with the meeting's tab
 * open, those who reacted or answered polls.
 */
export default {
  activityInClass: 'Активность в комнате',
  interactives: 'Участие в интерактивах',
  totalOnline: 'Всего онлайн',
  activeTab: 'Активная вкладка',
  interactivesHint: 'Участники, которые ставили реакции и проходили опросы.',
  totalOnlineHint: 'Количество участников за сессию.',
  activeTabHint: 'Участники, у которых открыта вкладка со встречей.',
  tooltip: 'Активность в комнате',
  usersActivity: 'Активность',
};
