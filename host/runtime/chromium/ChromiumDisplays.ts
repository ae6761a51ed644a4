/*
 * Keeps the list of screens that the browser gave last. `read` is the one method that asks: it
 * gets a new list through the page of a window, puts it in place and tells of a difference. The
 * others answer at once without the browser, so `read` has to be done once before `primary` and
 * `matching` have a display to give.
 */
import { isDeepStrictEqual } from 'node:util';
import type { Display, Point, Rectangle, RuntimeDisplays, RuntimeEvents } from '../runtime.ts';
import type { ChromiumWindow } from './ChromiumWindow.ts';

/** The screens as a page of the browser sees them. The browser tells nobody when one comes or goes. */
export class ChromiumDisplays implements RuntimeDisplays {
  private displays: Display[] = [];

  constructor(private readonly tellChange: (...reason: RuntimeEvents['displaysChanged']) => void) {}

  all() {
    return this.displays;
  }

  primary() {
    // `readScreens` puts the primary screen first.
    return this.displays[0]!;
  }

  matching(bounds: Rectangle) {
    return matchDisplay(this.displays, bounds);
  }

  toPhysical(point: Point) {
    return point;
  }

  async read(window: ChromiumWindow) {
    const before = this.displays;
    this.displays = await readScreens(window);
    // The first read has nothing to compare with and stays silent.
    if (!before.length || isDeepStrictEqual(this.displays, before)) return;
    const growth = this.displays.length - before.length;
    if (growth > 0) this.tellChange('display-added');
    else this.tellChange(growth < 0 ? 'display-removed' : 'display-metrics-changed');
  }
}

async function readScreens({ page }: ChromiumWindow): Promise<Display[]> {
  const { screenInfos } = await page.send('Emulation.getScreenInfos');
  return screenInfos
    .toSorted((a: any, b: any) => Number(b.isPrimary) - Number(a.isPrimary))
    .map((screen: any) => ({
      id: Number(screen.id),
      label: screen.label,
      bounds: { x: screen.left, y: screen.top, width: screen.width, height: screen.height },
      workArea: { x: screen.availLeft, y: screen.availTop, width: screen.availWidth, height: screen.availHeight },
      scaleFactor: screen.devicePixelRatio,
    }));
}

function matchDisplay(displays: Display[], { x, y, width, height }: Rectangle): Display {
  const overlap = ({ bounds }: Display) =>
    Math.max(0, Math.min(x + width, bounds.x + bounds.width) - Math.max(x, bounds.x)) *
    Math.max(0, Math.min(y + height, bounds.y + bounds.height) - Math.max(y, bounds.y));
  const distance = ({ bounds }: Display) =>
    Math.hypot(
      Math.max(bounds.x - (x + width), x - (bounds.x + bounds.width), 0),
      Math.max(bounds.y - (y + height), y - (bounds.y + bounds.height), 0),
    );
  // The largest shared area wins; distance decides between equal ones, such as the zeros of a
  // rectangle off every screen. One from x 2000 to 2100 is 80 away from a screen that ends at
  // 1920, if their heights meet.
  return displays.toSorted((a, b) => overlap(b) - overlap(a) || distance(a) - distance(b))[0]!;
}
