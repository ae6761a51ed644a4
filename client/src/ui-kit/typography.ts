import type { CSSProperties } from 'react';

const bold = 'PT Root UI Bold';
const medium = 'PT Root UI Medium';
const light = 'PT Root UI Light';

/** Family, font size and line height. The weight comes with the family. */
const presets = {
  h1: [bold, 32, 44],
  h2: [bold, 24, 32],
  h3: [bold, 20, 24],
  'main-text-light': [light, 16, 20],
  'main-text-medium': [medium, 16, 20],
  'main-text-bold': [bold, 16, 20],
  'main-link': [bold, 16, 20],
  'label-text-medium': [medium, 14, 16],
  'label-text-bold': [bold, 14, 16],
} as const;

/** The closed set of text styles. `inherit`, like any name that is not here, looks as the text around it. */
export type TypographySize = keyof typeof presets | 'inherit';

/**
 * A preset for inline styles and style objects.
 * @public
 */
export function typographyStyle(size: TypographySize): CSSProperties {
  if (!isPreset(size)) return { fontWeight: 'inherit', fontSize: 'inherit', lineHeight: 'inherit' };
  const [fontFamily, fontSize, lineHeight] = presets[size];
  return { fontFamily, fontSize, lineHeight: `${lineHeight}px` };
}

/** A preset as the value of the CSS property `font`, for styles that a caller's class may still change. */
export function typographyFont(size: TypographySize): string | undefined {
  if (!isPreset(size)) return undefined;
  const [family, fontSize, lineHeight] = presets[size];
  return `${fontSize}px/${lineHeight}px "${family}", sans-serif`;
}

const isPreset = (size: string): size is keyof typeof presets => Object.hasOwn(presets, size);
