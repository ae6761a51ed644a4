import type { AxiosInstance } from 'axios';
import type { PaymentProvider } from '#shared/accounts.ts';
import { type ApiResponse, catchApiErrors } from '../catchApiErrors.ts';
import { catchErrorText, type TextResult } from '../failures.ts';
import type { Plan } from '../records.ts';

/** Plans and their payment. */
export class PaymentsApi {
  constructor(readonly api: AxiosInstance) {}

  @catchErrorText()
  async getPlans(): Promise<TextResult<{ data: Plan[] }>> {
    const { data } = await this.api.get<{ items: Plan[] }>('plans', { reads: 'items' });
    return { data: data.items };
  }

  /** Starts a payment. Each call is an order of its own. */
  @catchErrorText()
  async changePlan(order: PlanOrder): Promise<TextResult<{ data: StartedPayment }>> {
    const { planId, paymentSystem, isRecurrent, promoCode, urlReturn } = order;
    const { data } = await this.api.post<StartedPayment>('payments', {
      planId,
      idempotenceKey: String(Date.now()),
      paymentSystem,
      isRecurrent,
      promoCode,
      urlReturn,
    });
    return { data };
  }

  /** The plan of the space, or the person's own. */
  @catchApiErrors()
  async getCurrentPlan(spaceId?: string): Promise<ApiResponse<Plan | null>> {
    return this.api.get('plans/current', { params: { spaceId: spaceId || undefined } });
  }
}

interface PlanOrder {
  planId: string;
  paymentSystem: PaymentProvider;
  isRecurrent?: boolean;
  promoCode?: string;
  urlReturn?: string;
}

export interface StartedPayment {
  /** A payment page to open. */
  redirectUri?: string;
  /** The order's number for the payment form. */
  externalPaymentId?: string;
}
