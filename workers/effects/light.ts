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
 * of the light. What is less grey counts less, and as greyer than it is: with a hard limit the picture would jump while a
 * lamp turns warmer.
 */
function findGrey(picture: Uint8Array) {
  // Some grey of its own, so that a few points don't decide.
  const own = (picture.length / 4) * 2;
  const sum = { red: own, green: own, blue: own };
  for (let at = 0; at < picture.length; at += 4) {
    const [red, green, blue] = [picture[at]!, picture[at + 1]!, picture[at + 2]!];
    const most = Math.max(red, green, blue, 1);
    const saturation = 1 - Math.min(red, green, blue) / most;
    // What is very dark or very bright has lost its colour.
    const share = fade(saturation, 0.6, 0.35) * fade(most, 40, 60) * fade(most, 255, 245);
    const middle = (red + green + blue) / 3;
    sum.red += share * (middle + share * (red - middle));
    sum.green += share * (middle + share * (green - middle));
    sum.blue += share * (middle + share * (blue - middle));
  }
  return sum;
}

/** From 0 to 1 on the way from one value to another. */
const fade = (value: number, from: number, to: number) => Math.min(Math.max((value - from) / (to - from), 0), 1);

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
