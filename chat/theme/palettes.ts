import { darkPalette, lightPalette } from '#ui-kit/palettes.ts';
import type { ChatTheme } from '../boundary.ts';

/** The kit's colours, and the five that only the chat has. */
export const chatLightPalette = {
  ...lightPalette,
  tertiaryBase: '#1399FA',
  tertiary01: '#E7F5FE',
  purprle01: '#F2D9E5',
  purprle02: '#DFA1BF',
  purprle03: '#8C315D',
};

export const chatDarkPalette: typeof chatLightPalette = {
  ...darkPalette,
  tertiaryBase: '#1399FA',
  tertiary01: '#1B3655',
  purprle01: '#8C315D',
  purprle02: '#DFA1BF',
  purprle03: '#F2D9E5',
};

/**
 * Puts a palette on the page. Inside the client its own theme wins, which is set for `:root`: the chat's palette then
 * gives only what that one lacks.
 */
export function chatPaletteStyles(theme: ChatTheme = 'light'): string {
  const palette = theme === 'dark' ? chatDarkPalette : chatLightPalette;
  const properties = Object.entries(palette).map(([key, value]) => `  --zk-${key}: ${value};`);
  return `html {\n${properties.join('\n')}\n}`;
}
