/**
 * English texts for a meeting ended by its time limit; the 45 minutes and the plan names are fixed
 * words, not placeholders.
 */
export default {
  title: 'The meeting has ended due to time limit',
  subTitle: 'On the "Basic" plan, the meeting duration is limited to 45 minutes.',
  text: 'Upgrade to "Personal" or "Business" to host meetings without time limits. After payment, the limit will be removed for the current and future meetings.',
  revomoveRestrictions: 'Remove restrictions',
  backToRoom: 'Return to room',
};
