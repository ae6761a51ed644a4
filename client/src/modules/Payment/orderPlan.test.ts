import { beforeEach, expect, test, vi } from 'vitest';
import { showErrorToast, showInfoToast } from '#ui-kit/toasts.tsx';
import { pelQuintApiClient } from '../Api/PelQuintApiClient.ts';
import { orderPlan } from './orderPlan.ts';
import { prodamusWidget } from './ProdamusWidget.ts';

vi.mock('#ui-kit/toasts.tsx');
const redirectUri = 'https://pay.example/order';
const openForm = vi.spyOn(prodamusWidget, 'openProdamusWidget').mockResolvedValue();

beforeEach(() => vi.clearAllMocks());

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
  vi.stubGlobal('window', { open: (address: string) => (canOpen ? opened.push(address) : null) });
  await orderPlan({ planId: 'personal', orderSum: 990 });

  const button = vi.mocked(showInfoToast).mock.lastCall?.[1]?.buttonProps;
  const shown = {
    window: opened.includes(redirectUri),
    button: button !== undefined,
    form: openForm.mock.lastCall?.[0].orderNum === '7',
    error: vi.mocked(showErrorToast).mock.calls.length === 1,
  };
  expect(Object.entries(shown).flatMap(([name, isShown]) => (isShown ? [name] : []))).toEqual([expected]);

  canOpen = true;
  button?.onClick?.({} as never);
  expect(opened).toEqual(['window', 'button'].includes(expected) ? [redirectUri] : []);
});
