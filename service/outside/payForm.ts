/*
 * Plays the payment service for a shop page. The served script puts payformInit on the page, which
 * opens the form in a frame and passes the order along in the address. The form reports success,
 * error or close to its parent window, and the widget repeats each status as a message that seems
 * to come from the seller's host. Pressing Pay posts the order number back here, where the given
 * pay callback is run with it.
 */
import { page, script } from './boards.ts';
import type { Route } from '../http/module.ts';

/**
 * Stands in for the payment service: the script that opens a form over a page, and the form. Money is neither asked for
 * nor taken.
 */
export const payForm = (pay: (orderNumber: string) => void): Route[] => [
  {
    method: 'GET',
    path: '/src/init.js',
    handle: ({ origin }) => script(widget, origin.replace('//localhost', '//127.0.0.1')),
  },
  {
    method: 'GET',
    path: '/src/init.css',
    handle: () => ({ body: Buffer.from(overPage), headers: { 'content-type': 'text/css; charset=utf-8' } }),
  },
  { method: 'GET', path: '/pay-form', handle: () => page('Payment', form) },
  { method: 'POST', path: '/pay-form/:order', handle: ({ params }) => pay(params.order!) },
];

const overPage = '#pay-form { position: fixed; z-index: 1000; inset: 0; width: 100%; height: 100%; border: 0; }';

function widget(origin: string) {
  interface Order {
    _param_order_num?: string;
    order_sum?: number;
    currency?: string;
  }
  const payformInit = (host: string, { _param_order_num: order = '', order_sum: sum = 0, currency = '' }: Order) => {
    const frame = document.createElement('iframe');
    frame.id = 'pay-form';
    // The form reads these same four names from its address, so both sides must change together.
    frame.src = `${origin}/pay-form?${new URLSearchParams({ host, order, sum: String(sum), currency }).toString()}`;
    // The page trusts only what comes from the seller's host, which does not exist here.
    const tell = (status: string) =>
      dispatchEvent(new MessageEvent('message', { origin: `https://${host}`, data: { status } }));
    const pass = ({ source, data }: MessageEvent<{ status: string }>) => {
      // Events made by tell arrive here too, with a null source. They must be dropped or each
      // would set off the next. Comparing with the frame isn't enough: once removed, its
      // contentWindow is null as well.
      if (source !== frame.contentWindow || !source) return;
      tell(data.status);
      // After success or error the form stays open until the person closes it.
      if (data.status !== 'close') return;
      removeEventListener('message', pass as EventListener);
      frame.remove();
    };
    addEventListener('message', pass as EventListener);
    document.getElementById('pay-form')?.remove();
    document.body.append(frame);
    tell('open');
  };
  Object.assign(globalThis, { payformInit });
}

/**
 * An order with sum 990 and currency rub shows as 990 RUB. Without an order number nothing is
 * posted and the payment counts as made.
 */
const form = `
<style>
  body { display: grid; place-items: center; background: rgb(6 10 45 / 60%); color: #060a2d; }
  main { display: grid; gap: 16px; width: min(340px, 80vw); padding: 32px; border-radius: 16px; background: #fff; text-align: center; }
  h1 { margin: 0; font-size: 32px; }
  p { margin: 0; color: #5c5d6c; overflow-wrap: anywhere; }
  button { padding: 14px; border: 0; border-radius: 10px; background: #06aa2a; color: #fff; font: inherit; cursor: pointer; }
  button + button { background: #f1f1f4; color: inherit; }
</style>
<main><p id="seller"></p><h1 id="sum"></h1><button id="pay">Pay</button><button id="close">Close</button></main>
<script>
  const order = new URLSearchParams(location.search);
  const at = (id) => document.getElementById(id);
  const tell = (status) => parent.postMessage({ status }, '*');
  at('seller').textContent = order.get('host');
  at('sum').textContent = order.get('sum') + ' ' + order.get('currency').toUpperCase();
  at('close').onclick = () => tell('close');
  at('pay').onclick = async () => {
    at('pay').disabled = true;
    const number = order.get('order');
    const answer = number && (await fetch('/pay-form/' + number, { method: 'POST' }));
    const isPaid = !answer || answer.ok;
    at('pay').textContent = isPaid ? 'Paid' : 'Failed';
    tell(isPaid ? 'success' : 'error');
  };
</script>`;
