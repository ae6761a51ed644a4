/**
 * English texts for the requests window; `count` 3 and `plural` 'requests' make 'And 3 more
 * requests'.
 */
export default {
  requests: 'Requests',
  participantsRequests: 'Requests from participants',
  hint: 'Waiting room requests window, drawing permission, remote control, and requests from breakout rooms',
  closeHint: 'Close requests window',
  andMore: 'And {{ count }} more {{ plural }}',
};
