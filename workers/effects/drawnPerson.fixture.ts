/** Parts of a picture's height, from the middle of its top. */
interface Oval {
  color: string;
  x: number;
  y: number;
  width: number;
  height: number;
}

const skin = '#e0ac8c';
const dark = '#281e1e';

/** As much of a person as it takes to be found by a camera: what is drawn last lies in front. */
export const drawnPerson: readonly Oval[] = [
  { color: '#283c6e', x: 0, y: 1.1, width: 0.84, height: 1 },
  { color: '#cd9678', x: 0, y: 0.51, width: 0.15, height: 0.3 },
  { color: '#462d1e', x: 0, y: 0.26, width: 0.38, height: 0.46 },
  { color: skin, x: 0, y: 0.3, width: 0.29, height: 0.39 },
  { color: dark, x: -0.06, y: 0.27, width: 0.04, height: 0.03 },
  { color: dark, x: 0.06, y: 0.27, width: 0.04, height: 0.03 },
  { color: '#c88c6e', x: 0, y: 0.33, width: 0.03, height: 0.05 },
  { color: '#aa4646', x: 0, y: 0.39, width: 0.1, height: 0.03 },
];
