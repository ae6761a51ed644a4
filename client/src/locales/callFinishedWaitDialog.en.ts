/**
 * English texts for the wait after a free call; subTitle ends in a space so that what follows it
 * stands apart.
 */
export default {
  title: 'The time limit of free call has been reached',
  subTitle: 'Re-entering the room will be available in ',
  text: 'You can wait or hold the call in another room. To return to your group, click “Return”.',
  textGuest: 'You can wait or return back to your groups.',
  revomoveRestrictions: 'Remove restrictions',
  backToGroup: 'Return',
};
