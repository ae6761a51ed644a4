/**
 * English texts for renaming a participant within one meeting; notification addresses the renamed
 * person and takes the new name as "to".
 */
export default {
  menuItemTitle: 'User management',
  menuItem: 'Rename in the meeting',
  title: 'Rename User',
  hint: 'The name will change only for this meeting',
  name: 'User name in the meeting',
  placeholder: 'Enter the user name',
  resetNameHint: 'Reset to the name of a specified user',
  notification: 'Your name has been changed by the administrator to {{ to }} for this meeting',
};
