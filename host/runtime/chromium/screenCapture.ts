import { isExpectedPage, type Transport } from '../../bridge/transport.ts';
import { bindingName } from './messages.ts';

/** The page asks on it before the browser captures the screen. */
export const captureChannel = 'runtime:capture';

/**
 * The browser is started so that it captures the screen without a picker. So the host is asked first, and only the page
 * that has a bridge can ask: all others lose the browser's function before their first script.
 */
export const withoutCapture = `if (!('${bindingName}' in globalThis)) delete globalThis.MediaDevices?.prototype.getDisplayMedia;`;

/** For the page with the bridge, from its bridge script. */
export function askBeforeCapture(transport: Transport) {
  const devices = globalThis.MediaDevices?.prototype;
  if (!devices) return;
  const capture = devices.getDisplayMedia;
  Reflect.deleteProperty(devices, 'getDisplayMedia');
  if (!isExpectedPage(transport)) return;

  devices.getDisplayMedia = async function (wanted) {
    const isGranted = await transport.request(captureChannel, !!wanted?.audio);
    if (!isGranted) throw new DOMException('Permission denied', 'NotAllowedError');
    return capture.call(this, wanted);
  };
}
