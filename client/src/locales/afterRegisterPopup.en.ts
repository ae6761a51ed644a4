/**
 * English texts for the popup after sign-up. The order of checkList matters: i18n.test.tsx expects
 * the space name in its third entry.
 */
export default {
  title1: 'Thank you for signing up!',
  title2: 'Everything is ready for your first meeting',
  checkList: [
    'Account creation',
    'Email confirmation',
    'First space created «{{ spaceName }}»',
    'First meeting created «{{ roomName }}»',
  ],
  alert1: 'You can change the names of the space and the meeting at any time.',
  alert2: 'Join the meeting to check your camera and microphone and try out the features.',
  buttonText: 'Join the meeting «{{ roomName }}»',
};
