/** "#rrggbbaa", whatever opacity the colour had before. 255 is opaque. */
export function colorWithOpacity(color: string, opacity: number): string {
  const base = color.trim().replace(/^#/, '').slice(0, 6);
  return `#${base}${(opacity % 256).toString(16).padStart(2, '0')}`;
}
