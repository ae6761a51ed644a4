/**
 * English texts that ask for access to cookies in two steps, then wait and thank.
 */
export default {
  hint1: 'If you wish to proceed, allow access to your cookie files',
  button1: 'Allow cookies',
  hint2: 'Please accept the storage of your cookie files',
  button2: 'Accept',
  waiting: 'Waiting...',
  thanks: 'Thank you, your cookie files have been saved',
};
