export interface Skin {
  red: number;
  green: number;
  blue: number;
}

/**
 * The skin's colour in this light, from 0 to 1: the mean of what has the hue of skin on a person. Skins differ in brightness
 * far more than in hue.
 */
export function findSkin(picture: Uint8Array, mask: Float32Array): Skin | undefined {
  let [red, green, blue, points] = [0, 0, 0, 0];
  for (const [point, share] of mask.entries()) {
    if (share < 0.8) continue;
    const [r, g, b] = [picture[point * 4]!, picture[point * 4 + 1]!, picture[point * 4 + 2]!];
    const blueness = 128 - 0.169 * r - 0.331 * g + 0.5 * b;
    const redness = 128 + 0.5 * r - 0.419 * g - 0.081 * b;
    if (blueness < 77 || blueness > 127 || redness < 135 || redness > 173) continue;
    red += r;
    green += g;
    blue += b;
    points += 1;
  }
  const all = points * 255;
  return points < 100 ? undefined : { red: red / all, green: green / all, blue: blue / all };
}
