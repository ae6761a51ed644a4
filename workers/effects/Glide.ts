import { mix } from './framing.ts';

/** Numbers that go to where they should be in about a second, so that nobody sees a jump. The first ones are there at once. */
export class Glide<Numbers extends { [name in keyof Numbers]: number }> {
  value?: Numbers;
  private time = 0;

  /** Takes the time of a picture in microseconds. */
  move(to: Numbers, time: number): Numbers {
    const seconds = Math.max(time - this.time, 0) / 1_000_000;
    this.value = this.value ? mix(this.value, to, 1 - Math.exp(-2 * seconds)) : to;
    this.time = time;
    return this.value;
  }
}
