// The one exception of the kit: its themes wear the brand's colours and logos from the first moment on.
// oxlint-disable-next-line no-restricted-imports
import type { Picture } from '#modules/Branding/picture.tsx';
// oxlint-disable-next-line no-restricted-imports
import { requireBrandConfig } from '#modules/Branding/requireBrandConfig.ts';
import { ThemeId } from './constants.ts';
import { avatarKeys, colors, darkPalette, lightPalette, type Palette, paletteKeys } from './palettes.ts';

/** A colour theme in the current brand's dress. */
export interface Theme {
  name: BuiltThemeId;
  /** Stylesheet that puts the theme on the page: everything there refers to the root's properties. */
  styles: string;
  /** References to the colours on the page: the same in both themes. */
  colors: Palette;
  /** Real colour values without the brand's changes, for canvases. */
  rawColors: Palette;
  /** Real colour values, in the order of `avatarKeys`. */
  avatarColors: readonly string[];
  /** The brand's square icon, its logo for headers and its large logo. */
  Icon: Picture;
  Logo: Picture;
  LogoMax: Picture;
  /** Address of the picture behind whole pages; few brands have one. */
  PageBack?: string;
}

type BuiltThemeId = typeof ThemeId.light | typeof ThemeId.dark;

export const lightTheme = createTheme(ThemeId.light, lightPalette);
export const darkTheme = createTheme(ThemeId.dark, darkPalette);

export function createTheme(name: BuiltThemeId, palette: Palette): Theme {
  const brand = requireBrandConfig();
  const merged = { ...palette, ...brand.colors?.[name] };
  const isLight = name === ThemeId.light;
  return {
    name,
    styles: `:root {\n${paletteKeys.map((key) => `  --zk-${key}: ${merged[key]};`).join('\n')}\n}`,
    colors,
    rawColors: palette,
    avatarColors: avatarKeys.map((key) => merged[key]),
    Icon: isLight ? brand.IconLight : brand.IconDark,
    Logo: isLight ? brand.LogoLight : brand.LogoDark,
    LogoMax: isLight ? brand.LogoMaxLight : brand.LogoMaxDark,
    PageBack: brand.PageBack,
  };
}

const noticeColors: Partial<Record<string, string>> = {
  success: colors.successBase,
  error: colors.error02,
  warning: colors.warningBase,
  accent: colors.accentBase,
  secondary: colors.secondary02,
};

/** Border colour of a notice; nothing for a kind without one. */
export const getNoticeColor = (kind: string) => noticeColors[kind];
