/*
 * Checks what a person gets from orderPlan for the different answers of the service: a payment
 * window, a button, a payment form or an error. The request, the form and the toasts are replaced,
 * and the tests read the outcome from the arguments these received. Later tests play the form's
 * messages through the handler passed to it, and let two orders overlap.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { dismissToast, showErrorToast, showInfoToast } from '#ui-kit/toasts.tsx';
import { pelQuintApiClient } from '../Api/PelQuintApiClient.ts';
import { orderPlan } from './orderPlan.ts';
import { prodamusWidget } from './ProdamusWidget.ts';
import { takeUpPayment } from './takeUpPayment.ts';

vi.mock('#ui-kit/toasts.tsx');
vi.mock('./takeUpPayment.ts');
const stores = {} as never;
const redirectUri = 'https://pay.example/order';
/**
 * Spied once for the whole file, so beforeEach may clear its calls but must not restore it, or the
 * real widget would run.
 */
const openForm = vi.spyOn(prodamusWidget, 'openProdamusWidget').mockResolvedValue();

beforeEach(() => {
  vi.clearAllMocks();
  vi.unstubAllGlobals();
});

/** What the service answers, whether the browser lets windows open, and what the person gets. */
test.each([
  ['a payment page', { data: { redirectUri } }, true, 'window'],
  ['a payment page that the browser blocks', { data: { redirectUri } }, false, 'button'],
  ['an order for the payment form', { data: { externalPaymentId: '7' } }, true, 'form'],
  ['a refusal', { error: 'errors.somethingWentWrong' }, true, 'error'],
  ['nothing', {}, true, 'error'],
])('%s', async (_, answer, canOpen, expected) => {
  vi.spyOn(pelQuintApiClient.payments, 'changePlan').mockResolvedValue(answer as never);
  const opened: string[] = [];
  const page = { opener: 'this window' };
  // push returns the new length, which is at least 1, so an allowed window gives the page; a
  // blocked one gives null and records nothing.
  vi.stubGlobal('window', { open: (address: string) => (canOpen && opened.push(address) ? page : null) });
  await orderPlan(stores, { planId: 'personal', orderSum: 990 });

  const button = vi.mocked(showInfoToast).mock.lastCall?.[1]?.buttonProps;
  // The window counts only if its link back to this page was cut, which shows as an opener of
  // null.
  const shown = {
    window: opened.includes(redirectUri) && page.opener === null,
    button: button !== undefined,
    form: openForm.mock.lastCall?.[0].orderNum === '7',
    error: vi.mocked(showErrorToast).mock.calls.length === 1,
  };
  expect(Object.entries(shown).flatMap(([name, isShown]) => (isShown ? [name] : []))).toEqual([expected]);

  // The stub reads this parameter at each call, so the button's click can now open what was
  // blocked before. Where the window opened at first, the address must still be there just once.
  canOpen = true;
  button?.onClick?.({} as never);
  expect(opened).toEqual(['window', 'button'].includes(expected) ? [redirectUri] : []);
});

test('the button for an earlier payment page goes when something else is ordered', async () => {
  vi.spyOn(pelQuintApiClient.payments, 'changePlan').mockResolvedValue({ data: { redirectUri } });
  vi.stubGlobal('window', { open: () => null });
  await orderPlan(stores, { planId: '6 months', orderSum: 990 });
  vi.mocked(dismissToast).mockClear();
  // Not awaited: the old button has to go before this order waits for its answer.
  void orderPlan(stores, { planId: '3 months', orderSum: 990 });
  expect(dismissToast).toHaveBeenCalledWith(vi.mocked(showInfoToast).mock.lastCall?.[1]?.toastId);
});

test('in the application no button waits for the page, which the browser shows already', async () => {
  vi.spyOn(pelQuintApiClient.payments, 'changePlan').mockResolvedValue({ data: { redirectUri } });
  vi.stubGlobal('window', { open: () => null });
  // The window gives null just as a blocked one does; the user agent makes the difference.
  vi.stubGlobal('navigator', { userAgent: 'Vortaxel/1.0.0 Chrome/140.0.0.0 Electron/45.0.0' });
  await orderPlan(stores, { planId: 'personal', orderSum: 990 });
  expect(showInfoToast).not.toHaveBeenCalled();
});

test.each([
  [['open', 'success', 'success', 'close'], true],
  [['open', 'error', 'close'], false],
])('a form that says %j is over once', async (statuses, isPaid) => {
  vi.spyOn(pelQuintApiClient.payments, 'changePlan').mockResolvedValue({ data: { externalPaymentId: '7' } });
  await orderPlan(stores, { planId: 'personal', orderSum: 990 });
  const hear = openForm.mock.lastCall![0].customHandler!;
  // A message without data comes first and must not throw. Two successes and a close still have to
  // give one call.
  for (const data of [null, ...statuses.map((status) => ({ status }))]) hear({ data } as MessageEvent);
  expect(vi.mocked(takeUpPayment).mock.calls).toEqual([[stores, isPaid]]);
});

test.each([
  ['first', [0, 1]],
  ['last', [1, 0]],
])('of two orders only the newer one can be paid when the older is answered %s', async (_, order) => {
  const answers: ((answer: { data: { externalPaymentId: string } }) => void)[] = [];
  vi.spyOn(pelQuintApiClient.payments, 'changePlan').mockImplementation(
    () => new Promise((resolve) => answers.push(resolve)),
  );
  const orders = ['6 months', '3 months'].map((planId) => orderPlan(stores, { planId, orderSum: 990 }));
  // Both requests must be out before answers can be picked by index; index 0 is the older order.
  await vi.waitFor(() => expect(answers).toHaveLength(2));
  for (const index of order) {
    answers[index]!({ data: { externalPaymentId: `order ${index}` } });
    // Lets one order finish before the other is answered. With [1, 0] the newer one opens its form
    // first, and the older one's late answer must open none.
    await orders[index];
  }
  expect(openForm.mock.calls.map(([{ orderNum }]) => orderNum)).toEqual(['order 1']);
});
