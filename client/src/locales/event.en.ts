/**
 * English texts for a webinar that has not started, is over, or can be played.
 */
export default {
  pleaseWait: 'Please wait, the webinar will start soon',
  webinarIsOver: 'The webinar is over',
  webinarNotReady: 'The webinar has not started or is already over',
  thankYouForParticipating: 'Thank you for participating',
  play: 'Play',
};
