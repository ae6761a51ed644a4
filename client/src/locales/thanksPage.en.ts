/**
 * English texts for a finished call; the caller supplies `brand`, and `\n` breaks the line.
 */
export default {
  text: 'Thank you for using {{brand}}',
  repeatCall: 'Repeat call',
  commonThanks: 'The video call is completed.\nThank you for participating!',
};
