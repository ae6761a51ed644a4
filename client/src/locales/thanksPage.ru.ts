/**
 * Russian texts for a finished call; the caller supplies `brand`, and `\n` breaks the line.
 */
export default {
  text: 'Благодарим вас за использование {{brand}}',
  repeatCall: 'Позвонить ещё раз',
  commonThanks: 'Видеозвонок завершён.\nСпасибо за участие!',
};
