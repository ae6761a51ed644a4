/**
 * English texts for activating an invite, from question to confirmation.
 */
export default {
  activate: 'Activate',
  activated: 'Invite activated',
  activateInvite: 'Activate invite?',
  return: 'Return',
};
