/**
 * Russian texts for activating an invite, under the same keys.
 */
export default {
  activate: 'Активировать',
  activated: 'Приглашение активировано',
  activateInvite: 'Активировать приглашение?',
  return: 'Вернуться',
};
