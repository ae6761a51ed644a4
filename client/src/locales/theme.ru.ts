/**
 * Russian names for the color themes, 'auto' being the system's own.
 */
export default {
  theme: 'Цветовая тема',
  light: 'Светлая тема',
  dark: 'Темная тема',
  auto: 'Системная тема',
};
