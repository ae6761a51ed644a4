import { t } from '#locales/i18n.ts';
import { DEFAULT_PAYMENT_PROVIDER, PAY_FORM_HOST, PaymentCurrency } from '#shared/accounts.ts';
import { openTab } from '#shared/page.ts';
import { dismissToast, showErrorToast, showInfoToast } from '#ui-kit/toasts.tsx';
import { pelQuintApiClient } from '../Api/PelQuintApiClient.ts';
import { logger } from '../Telemetry/logger.ts';
import { prodamusWidget } from './ProdamusWidget.ts';
import { type Stores, takeUpEarlierPayment, takeUpPayment } from './takeUpPayment.ts';

interface PlanOrder {
  planId: string;
  isRecurrent?: boolean;
  promoCode?: string;
  /** What the payment form asks for. Without it only plans that are paid on a page of their own can be bought. */
  orderSum: number | undefined;
}

let ordersBegun = 0;
const PAYMENT_PAGE_NOTICE = 'payment-page-ready';

/**
 * Orders a plan and shows the person where to pay for it, unless they have ordered another one meanwhile, or paid before.
 * Failures end in a toast; `context` goes into their log line.
 */
export async function orderPlan(stores: Stores, { orderSum, ...order }: PlanOrder, context: object = {}) {
  ordersBegun += 1;
  const number = ordersBegun;
  dismissToast(PAYMENT_PAGE_NOTICE);
  if (await takeUpEarlierPayment(stores)) return;
  const { data, error } = await pelQuintApiClient.payments.changePlan({
    ...order,
    paymentSystem: DEFAULT_PAYMENT_PROVIDER,
  });
  if (number !== ordersBegun) return;

  if (data?.redirectUri) {
    openPaymentPage(data.redirectUri);
  } else if (data?.externalPaymentId && orderSum) {
    let isOver = false;
    await prodamusWidget.openProdamusWidget({
      url: PAY_FORM_HOST,
      currency: PaymentCurrency.RUB,
      orderSum,
      orderNum: data.externalPaymentId,
      customHandler({ data }) {
        const status: unknown = data?.status;
        if (isOver || (status !== 'success' && status !== 'close')) return;
        isOver = true;
        void takeUpPayment(stores, status === 'success');
      },
    });
  } else {
    logger.error('Plans: Failed to change plan', { case: 'orderPlan', error, planId: order.planId, ...context });
    showErrorToast(t('payment.changePlanFail'));
  }
}

/** Browsers open a window only shortly after a click, and the service may have taken longer: then a button waits for one. */
function openPaymentPage(address: string) {
  if (openTab(address)) return;
  showInfoToast(t('payment.paymentPageReady'), {
    toastId: PAYMENT_PAGE_NOTICE,
    autoClose: false,
    buttonProps: {
      id: 'open-payment-page',
      size: 'small',
      text: t('payment.openPaymentPage'),
      onClick: () => window.open(address, '_blank', 'noopener'),
    },
  });
}
