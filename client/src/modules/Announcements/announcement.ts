import type { PaymentCurrency } from '#shared/accounts.ts';

/** A banner over the call: texts and one button. */
export interface Announcement {
  id: string;
  auditory: AnnouncementAudience;
  type: AnnouncementButtonType;
  title?: string;
  description?: string;
  buttonText?: string;
  /** Where the button leads, or the address of the payment form. Either may lack its scheme. */
  url?: string;
  /** What the payment form asks for. */
  amount?: number;
  currency?: PaymentCurrency;
  /** Markup that the banner shows in a frame. */
  customHtml?: string;
  /** The file that brought the markup; only its author's browser knows it. */
  htmlFileName?: string;
  /** Who showed it and when, as the service knows it. */
  userId?: string;
  createdAt?: string;
}

export const AnnouncementButtonType = {
  PromoButton: 'promo_button',
  Prodamus: 'prodamus_pay_form',
} as const;
export type AnnouncementButtonType = (typeof AnnouncementButtonType)[keyof typeof AnnouncementButtonType];

export const AnnouncementAudience = { All: 'all' } as const;
export type AnnouncementAudience = (typeof AnnouncementAudience)[keyof typeof AnnouncementAudience];
