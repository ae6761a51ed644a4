/**
 * Every address, key and switch of the build.
 *
 * One build runs everywhere: whoever serves the page (the local service, the desktop host, a deployment) may fill the
 * JSON element `#settings` of `index.html` with the values that differ from these defaults. Origins are whole
 * ("https://api.example", without a slash at the end), so that a local run can use http on localhost.
 */
const defaults = {
  apiOrigin: 'https://api.vortaxel.example',
  analyticsOrigin: 'https://analytics.vortaxel.example',
  signalingOrigin: 'https://signaling.vortaxel.example',
  realtimeOrigin: 'https://realtime.vortaxel.example',

  /** The product's public site; its host is the product domain. */
  productOrigin: 'https://vortaxel.example',
  makerDomain: 'skarnovetic.example',

  clientId: String(import.meta.env.VITE_CLIENT_ID),
  clientSecret: String(import.meta.env.VITE_CLIENT_SECRET),

  /** Waits between the tries of a failed request: the n-th retry waits n times this long. */
  retryDelayMs: 2000,
};

export type Settings = typeof defaults;

export const settings: Readonly<Settings> = { ...defaults, ...settingsOfThePage() };

function settingsOfThePage(): Partial<Settings> {
  const text = globalThis.document?.getElementById('settings')?.textContent?.trim();
  return text ? (JSON.parse(text) as Partial<Settings>) : {};
}
