/**
 * English texts for class activity figures; the keys ending in Hint explain the figure whose key
 * they extend.
 */
export default {
  activityInClass: 'Class activity',
  interactives: 'Interactives participation',
  totalOnline: 'Total online',
  activeTab: 'Active Tab',
  interactivesHint: 'Participants who used reactions, surveys.',
  totalOnlineHint: 'Number of participants per session.',
  activeTabHint: 'Members with an open tab.',
  tooltip: 'Class activity',
  usersActivity: 'Activity',
};
