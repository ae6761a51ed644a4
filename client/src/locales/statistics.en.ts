/**
 * English texts for the statistics on a room's sessions; the caller supplies date, times and
 * participant text for a session's card.
 */
export default {
  title: 'Statistics on participants',
  pulse: 'Pulse',
  listTitle: 'Sessions',
  cardTitle: 'Session {{date}} {{ startTime }} - {{ endTime }}',
  cardSubtitle: ' {{ participant }}',
  noSessionMessage: 'There were no sessions on this period',
  notifications: {
    errorLoadingRoomInfo: 'Error loading room info',
    errorLoadingSessionList: 'Error loading session list',
  },
};
