import { action, observable } from 'mobx';
import { t } from '#locales/i18n.ts';
import { settings } from '../../settings.ts';
import { showErrorToast } from '#ui-kit/toasts.tsx';
import type { PaymentCurrency } from '#shared/accounts.ts';
import { loadScriptWithRetries, loadStylesheet } from '../Chunks/loadScript.ts';
import { logger } from '../Telemetry/logger.ts';

interface PayForm {
  /** See `getPayformHost`. */
  url: string;
  orderSum: number | undefined;
  currency?: PaymentCurrency;
  /** The number under which the service waits for the payment. */
  orderNum?: string;
  /** Hears every message of the form; its data may carry a `status`. */
  customHandler?(message: MessageEvent): void;
}

/** Opens payment forms over the page. Failures end in a toast. */
class ProdamusWidget {
  /** Until it is closed, or the person goes on without it. */
  @observable accessor isFormOpen = false;
  /** Of the last form. */
  private eventHandler: (message: MessageEvent) => void = () => {};

  get isInit() {
    return typeof outside.payformInit === 'function';
  }

  async init() {
    if (this.isInit) return;
    const folder = `${settings.payFormWidgetOrigin}/src`;
    try {
      await Promise.all([loadScriptWithRetries(`${folder}/init.js`), loadStylesheet(`${folder}/init.css`)]);
    } catch (error) {
      logger.error('Prodamus: failed to load scripts', { case: 'init', error });
      showErrorToast(t('announcements.loadPaymentFail'));
    }
  }

  async openProdamusWidget({ url, currency, orderSum, orderNum, customHandler }: PayForm) {
    if (!this.isInit) await this.init();
    const host = getPayformHost(url);
    this.listenTo(host, customHandler);
    if (!host) {
      showErrorToast(t('announcements.paymentWrongUrl'));
      return;
    }
    try {
      const order = { _param_order_num: orderNum, order_sum: orderSum, currency: currency?.toLowerCase() };
      outside.payformInit!(host, order);
      this.setFormOpen(true);
      // It may go without a word. Whoever presses something of the page has no form over it.
      const notice = () => this.setFormOpen(false);
      document.getElementById('root')?.addEventListener('click', notice, { once: true, capture: true });
    } catch (error) {
      const context = { case: 'openProdamusWidget', error, url, currency, orderSum, orderNum };
      logger.error('Prodamus: failed to open widget', context);
      showErrorToast(t('announcements.paymentInitFail'));
    }
  }

  /** Until the form closes or another one opens. */
  private listenTo(host: string | null, customHandler: PayForm['customHandler']) {
    const listener = (message: MessageEvent<{ status?: string } | null>) => {
      // Links may be written in capitals, origins never are.
      if (!host || message.origin !== `https://${host.toLowerCase()}`) return;
      customHandler?.(message);
      const status = message.data?.status;
      if (status === 'error') showErrorToast(t('announcements.paymentError'));
      if (status !== 'close') return;
      window.removeEventListener('message', listener);
      this.setFormOpen(false);
    };
    window.removeEventListener('message', this.eventHandler);
    this.eventHandler = listener;
    window.addEventListener('message', listener);
  }

  @action private setFormOpen(isOpen: boolean) {
    this.isFormOpen = isOpen;
  }
}

export const prodamusWidget = new ProdamusWidget();

/** The host of a seller's payment form, or null when the address is not one's. */
export function getPayformHost(url: string | null | undefined): string | null {
  return payFormAddress.exec(url ?? '')?.[1] ?? null;
}

const payFormAddress = new RegExp(
  String.raw`^(?:https?://)?([\w-]+\.${settings.payFormDomain.replaceAll('.', String.raw`\.`)})(?![\w.-])`,
  'i',
);

const outside = globalThis as { payformInit?(host: string, order: object): void };
