// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest';
import { getPayformHost, prodamusWidget } from './ProdamusWidget.ts';

const host = 'shop.vortaxel.example';

// Exactly one label may stand before the domain: a second one in front, or a further label after
// it, gives null.
test.each([
  [host, host],
  [`HTTPS://${host}/pay?x=1`, host],
  [`a.${host}`, null],
  [`${host}.evil.example`, null],
  ['shop.other.example', null],
  ['', null],
])('the payment form of "%s" is at %s', (url, expected) => expect(getPayformHost(url)).toBe(expected));

afterEach(() => vi.unstubAllGlobals());

test('only the opened form is heard, and only until it closes', async () => {
  const payformInit = vi.fn();
  // With this function present the widget counts as loaded and fetches no script.
  vi.stubGlobal('payformInit', payformInit);
  const heard: string[] = [];
  // The host keeps its capitals on the way to the form, but is put in small letters to be compared
  // with origins.
  const url = host.toUpperCase();
  const customHandler = ({ data }: MessageEvent) => heard.push(data.status);
  await prodamusWidget.openProdamusWidget({ url, orderSum: 5, currency: 'RUB', customHandler });
  expect(payformInit).toHaveBeenCalledWith(url, { order_sum: 5, currency: 'rub' });

  const say = (status: string, origin = `https://${host}`) =>
    window.dispatchEvent(new MessageEvent('message', { origin, data: { status } }));
  say('success', 'https://other.vortaxel.example');
  // The close takes the listener away, so the success after it goes unheard.
  for (const status of ['open', 'close', 'success']) say(status);
  expect(heard).toEqual(['open', 'close']);
});
