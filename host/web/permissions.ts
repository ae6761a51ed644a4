import type { PermissionRequest, PermissionRule } from '../runtime/runtime.ts';

/** What the client itself uses. It reaches a local service through the last three. */
const ofClient = [
  'clipboard-read',
  'clipboard-sanitized-write',
  'fullscreen',
  'media',
  'screen-wake-lock',
  'speaker-selection',
  'local-network',
  'local-network-access',
  'loopback-network',
];

/** What boards and players use in a page of the client, which names for each frame those of them that it may have. */
const ofFrames = [
  'clipboard-read',
  'clipboard-sanitized-write',
  'fullscreen',
  'mediaKeySystem',
  'screen-wake-lock',
  'sensors',
  'storage-access',
];

/** What somebody shows to a meeting, and wherever a window was led. */
const ofOthers = ['fullscreen'];

/** Nothing is granted but what stands here: nobody is asked. */
export function permissionRule(
  clientOrigins: readonly string[],
  mayCapture: (request: PermissionRequest) => boolean,
): PermissionRule {
  const isGranted = (request: PermissionRequest) => {
    const { permission, origin, pageOrigin, outsideAddress } = request;
    // Also the older way to the screen, which goes past the choice of a source.
    if (permission === 'display-capture') return mayCapture(request);
    if (permission === 'openExternal') return isSafeOutside(outsideAddress ?? '');
    if (clientOrigins.includes(origin)) return ofClient.includes(permission);
    return (clientOrigins.includes(pageOrigin) ? ofFrames : ofOthers).includes(permission);
  };
  return { clientOrigins, isGranted };
}

/** The system starts whatever program an address belongs to; a page may ask for the harmless ones only. */
export function isSafeOutside(address: string) {
  return URL.canParse(address) && ['http:', 'https:', 'mailto:', 'tel:'].includes(new URL(address).protocol);
}
