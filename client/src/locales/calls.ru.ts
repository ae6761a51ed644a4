/**
 * Russian messages for a call that could not be loaded.
 */
export default {
  callLoadError: 'Не удалось загрузить информацию о звонке',
  activeCallLoadError: 'Не удалось загрузить текущий звонок',
};
