/**
 * Whether a key has pressed the button. Such a click has a count of 0, but in some browsers so has that of a screen
 * reader, which sends the press of a mouse before it.
 */
export const isByKey = ({ detail }: Pick<MouseEvent, 'detail'>) => detail === 0 && lastPress !== 'mousedown';

let lastPress = '';
// Also the release: a space bar that is let go while the mouse is down clicks, too.
for (const type of ['mousedown', 'keydown', 'keyup']) {
  globalThis.addEventListener?.(type, () => void (lastPress = type), true);
}
