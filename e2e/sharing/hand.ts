import type { Page } from 'playwright-core';

/** By fractions of what the hand draws on. */
type Place = [number, number];

/** Fingers and a pen on something whose place on the page `measure` tells. */
export async function takeHand(
  page: Page,
  measure: () => Promise<{ x: number; y: number; width: number; height: number }>,
) {
  const devices = await page.context().newCDPSession(page);
  const find = async ([across, down]: Place) => {
    const { x, y, width, height } = await measure();
    return { x: x + across * width, y: y + down * height };
  };
  return {
    async touch(type: 'touchStart' | 'touchMove' | 'touchEnd' | 'touchCancel', ...fingers: Place[]) {
      const touchPoints = await Promise.all(fingers.map(async (place, id) => ({ id, ...(await find(place)) })));
      await devices.send('Input.dispatchTouchEvent', { type, touchPoints });
    },
    async pen(type: 'mousePressed' | 'mouseMoved' | 'mouseReleased', place: Place) {
      const held = { button: 'left', buttons: type === 'mouseReleased' ? 0 : 1, pointerType: 'pen' } as const;
      await devices.send('Input.dispatchMouseEvent', { type, ...(await find(place)), ...held });
    },
  };
}
