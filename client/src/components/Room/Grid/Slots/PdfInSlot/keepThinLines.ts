/**
 * Browsers leave out points of a canvas that they show at less than half its size, and thin lines with them. Over such a
 * picture lies a smaller one. The scale counts the display's own points.
 */
export function keepThinLines(picture: HTMLCanvasElement, scale: number) {
  const steps = getReductions(scale);
  const shown = picture.nextElementSibling as HTMLCanvasElement | null;
  if ((shown ?? picture).width === steps.reduce(reduceLength, picture.width)) return;
  shown?.remove();
  if (steps.length) picture.after(steps.reduce(reducePicture, picture));
}

/** The steps in which a picture becomes nearly as small as it is shown. None is so large that a line gets lost. */
export function getReductions(scale: number): number[] {
  const steps: number[] = [];
  let rest = scale;
  for (; rest < 0.5; rest *= 2) steps.push(0.5);
  // At little more than half its size the thinnest lines, which are pale by now, would still be lost.
  if (steps.length && rest < 0.75) steps.push(0.75);
  return steps;
}

function reducePicture(picture: HTMLCanvasElement, step: number): HTMLCanvasElement {
  const [width, height] = [reduceLength(picture.width, step), reduceLength(picture.height, step)];
  const smaller = Object.assign(document.createElement('canvas'), { width, height });
  smaller.getContext('2d')?.drawImage(picture, 0, 0, width, height);
  return smaller;
}

/** Never to nothing. */
const reduceLength = (length: number, step: number) => Math.ceil(length * step);
