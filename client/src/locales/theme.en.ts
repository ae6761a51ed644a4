/**
 * English names for the color themes, 'auto' being the system's own.
 */
export default {
  theme: 'Color theme',
  light: 'Light theme',
  dark: 'Dark theme',
  auto: 'System theme',
};
