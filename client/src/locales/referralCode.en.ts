/**
 * English texts for entering a partner ID, with its format hint and error.
 */
export default {
  enterCode: 'Enter partner ID',
  codePlaceholder: 'Prodamus Partner ID (if available)',
  apply: 'Apply',
  validationError: 'Invalid code format',
  hint: 'Latin letters and digits only',
};
