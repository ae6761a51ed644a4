// @ts-check
/** @type {Record<string, import('./draw.mjs').Scene>} */
export const pictures = {
  100: { room: 'livingRoom', view: 'garden', exposure: 1.3 },
  101: { room: 'study', view: 'garden', exposure: 1.8 },
  102: { room: 'office', view: 'garden', exposure: 1.3 },
  103: { view: 'hills', blur: 0.0015, exposure: 1.35 },
  104: { view: 'lake', blur: 0.0015 },
  105: { view: 'sea', blur: 0.0015 },
  106: { view: 'forest', blur: 0.014 },
};
/** @type {Record<string, import('./draw.mjs').Scene & { seconds?: number }>} */
export const films = {
  200: { room: 'livingRoom', view: 'garden', exposure: 1.3 },
  201: { room: 'shade', view: 'garden', exposure: 1.3 },
  202: { room: 'evening', view: 'snow' },
  203: { room: 'loft', view: 'city' },
  204: { view: 'hills', exposure: 1.35 },
  205: { view: 'lake' },
  206: { view: 'sea' },
  207: { view: 'forest', blur: 0.014 },
  208: { room: 'terrace', view: 'sea' },
  209: { room: 'hut', view: 'forest', exposure: 1.4 },
};
/** On it people see what a colour filter does. @type {import('./draw.mjs').Scene} */
export const portrait = { room: 'portrait', view: 'garden', exposure: 1.5 };
