/**
 * Backs `document.cookie` with the page's own storage. The browser keeps no cookies for a page under a scheme of the
 * application's own, nor for the board and the support widget, which are frames inside a page of another site.
 */
(() => {
  const storageKey = 'frame-cookies';
  let jar = {};

  Object.defineProperty(document, 'cookie', { configurable: true, get: readAll, set: writeOne });

  /** Read anew each time: another window of the same site may have written. */
  function storedJar() {
    try {
      return JSON.parse(localStorage.getItem(storageKey) ?? '{}');
    } catch {
      // No storage here: the cookies last as long as the page.
      return jar;
    }
  }

  function readAll() {
    const now = Date.now();
    return Object.entries(storedJar())
      .filter(([, { expires }]) => expires === null || expires > now)
      .map(([name, { value }]) => `${name}=${value}`)
      .join('; ');
  }

  function writeOne(text) {
    const [pair, ...attributes] = String(text).split(';');
    const at = pair.indexOf('=');
    const name = pair.slice(0, Math.max(at, 0)).trim();
    jar = { ...storedJar(), [name]: { value: pair.slice(at + 1).trim(), expires: expiryOf(attributes) } };
    try {
      localStorage.setItem(storageKey, JSON.stringify(jar));
    } catch {
      // As above.
    }
  }

  function expiryOf(attributes) {
    const fields = Object.fromEntries(attributes.map((attribute) => attribute.trim().toLowerCase().split('=')));
    if (fields['max-age']) return Date.now() + Number(fields['max-age']) * 1000;
    return fields.expires ? Date.parse(fields.expires) : null;
  }
})();
