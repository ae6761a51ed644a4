/**
 * Russian texts for the participant list: devices in use, roles, access to the demo and drawing.
 * `user` speaks of one person and `group` of many, with the same keys and placeholder names as in
 * English. A number does not choose the form of the noun here, so the caller passes `participants`
 * already in the form that suits both `numberOfUsers` and the sentence. Word order may differ
 * between languages, because values are placed by name: `assignedFor` simply has no word between
 * the role and the number.
 */
export default {
  turnOffAllCameras: 'Выключить все камеры',
  turnOffAllMicrophones: 'Выключить все микрофоны',
  working: 'включены {{ withActiveDevices }}/{{ all }}',
  extraMenuTitle: 'Дополнительные настройки',
  user: {
    sessionRole: 'Роль на время встречи',
    giveModeratorRole: 'Назначить модератором',
    revokeModeratorRole: 'Отозвать роль модератора',
    giveSpeakerRole: 'Назначить спикером',
    revokeSpeakerRole: 'Отозвать роль спикера',
    demoPermission: 'Доступ к демонстрации',
    givePermissionForDemo: 'Разрешить демонстрацию',
    revokePermissionForDemo: 'Запретить демонстрацию',
  },
  group: {
    sessionRolesTitle: 'Роли на время встречи',
    revokeAllRoles: 'Отозвать все роли',
    demoPermissionTitle: 'Доступ к демонстрации',
    revokeAllDemoPermissions: 'Отозвать все разрешения',
    demoSettings: 'Настройки демонстрации',
    sessionRoles: {
      notAssigned: 'Не назначены',
      assignedFor: '{{ assigned }} {{ numberOfUsers }} {{ participants }}',
    },
    demoPermission: {
      allowedForAll: 'Доступно всем',
      administratorsAndModeratorsOnly: 'Только у администраторов встречи',
      allowedFor: 'Доступно {{ numberOfUsers }} {{ participants }}',
    },
    remoteDrawing: {
      hint: 'Управление участниками, которым разрешено рисовать',
      badge: 'Рисуют: {{ count }}',
      menuTitle: 'Рисование на экране демонстрации',
      menuSubtitle: 'Сейчас используют: {{ count }}',
      finishDrawing: 'Завершить рисование для участников',
      eraseDrawing: 'Стереть рисунки участников',
    },
  },
  emptyRequest: {
    title: 'Новых запросов нет',
    subtitle: 'Здесь появятся запросы на вход, рисование и удалённое управление, а также запросы из сессионных залов',
  },
};
