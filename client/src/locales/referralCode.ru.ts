/**
 * Russian texts for entering a partner ID, with its format hint and error.
 */
export default {
  enterCode: 'Ввести идентификатор партнёра',
  codePlaceholder: 'Идентификатор партнера Prodamus (при наличии)',
  apply: 'Применить',
  validationError: 'Формат кода не подходит',
  hint: 'Только латинские буквы и цифры',
};
