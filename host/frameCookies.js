/**
 * Backs a frame's `document.cookie` with storage of its own. The browser keeps no cookies for a frame inside a page of
 * another site, and the board and the support widget do not work without them.
 */
(() => {
  const storageKey = 'frame-cookies';
  let jar = {};
  try {
    jar = JSON.parse(localStorage.getItem(storageKey) ?? '{}');
  } catch {
    // No storage in this frame: its cookies last as long as its page.
  }

  Object.defineProperty(document, 'cookie', { configurable: true, get: readAll, set: writeOne });

  function readAll() {
    const now = Date.now();
    return Object.entries(jar)
      .filter(([, { expires }]) => expires === null || expires > now)
      .map(([name, { value }]) => `${name}=${value}`)
      .join('; ');
  }

  function writeOne(text) {
    const [pair, ...attributes] = String(text).split(';');
    const at = pair.indexOf('=');
    const name = pair.slice(0, Math.max(at, 0)).trim();
    jar = { ...jar, [name]: { value: pair.slice(at + 1).trim(), expires: expiryOf(attributes) } };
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
