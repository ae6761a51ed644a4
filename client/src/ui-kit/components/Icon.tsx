import type { LucideIcon, LucideProps } from 'lucide-react';

/**
 * Draws a glyph of the icon set at the kit's size and weight, in the colour of the text around it. Glyphs are imported
 * one by one: `import Mic from 'lucide-react/icons/mic'`, then `<Icon of={Mic} />`.
 */
export const Icon = ({ of: Glyph, size = 24, ...svgProps }: IconProps) => (
  <Glyph size={size} strokeWidth={1.75} {...svgProps} />
);

interface IconProps extends LucideProps {
  of: LucideIcon;
}
