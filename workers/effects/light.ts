// What the camera's picture tells of the light in the room, and of skin. Colours go from 0 to 1.

/** What a picture's colours are multiplied with to be true, and how often the light in it is to be raised over the dark. */
export interface Light {
  red: number;
  green: number;
  blue: number;
  lift: number;
}

/** As bright as a picture should be on the whole. */
export const GOOD_BRIGHTNESS = 0.45;

/** Takes the strengths of both corrections. */
export function correctLight(picture: Uint8Array, { colorCorrector = 0, lowLightEffect = 0 }): Light {
  const { red, green, blue } = findGrey(picture);
  const middle = (red + green + blue) / 3;
  const balance = (part: number) => Math.min(Math.max(1 + (middle / part - 1) * colorCorrector, 0.6), 1.7);
  return {
    red: balance(red),
    green: balance(green),
    blue: balance(blue),
    lift: findLift(findBrightness(picture), lowLightEffect),
  };
}

/**
 * The colour of what is nearly grey: walls, paper, hair. All colours together would tell more of the person's clothes than
 * of the light.
 */
function findGrey(picture: Uint8Array) {
  const sum = { red: 0, green: 0, blue: 0, points: 0 };
  for (let at = 0; at < picture.length; at += 4) {
    const [red, green, blue] = [picture[at]!, picture[at + 1]!, picture[at + 2]!];
    const most = Math.max(red, green, blue);
    const isGrey = most - Math.min(red, green, blue) < most * 0.35;
    // What is very dark or very bright has lost its colour.
    if (!isGrey || most < 50 || most > 250) continue;
    sum.red += red;
    sum.green += green;
    sum.blue += blue;
    sum.points += 1;
  }
  return sum.points > picture.length / 4 / 50 ? sum : { red: 1, green: 1, blue: 1 };
}

/** A black picture has a little too: nobody may divide by it. */
export function findBrightness(picture: Uint8Array) {
  let sum = 0;
  for (let at = 0; at < picture.length; at += 4) {
    sum += 0.2126 * picture[at]! + 0.7152 * picture[at + 1]! + 0.0722 * picture[at + 2]!;
  }
  return Math.max(sum / (picture.length / 4) / 255, 0.04);
}

/** White stays white, and black black: only the proportion of light to dark changes. */
function findLift(brightness: number, strength: number) {
  const proportion = (part: number) => part / (1 - part);
  return 1 + Math.max(proportion(GOOD_BRIGHTNESS) / proportion(brightness) - 1, 0) * strength;
}
