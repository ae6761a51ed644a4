/*
 * Holds the fixed sets of strings for account types, use cases, payments and plans, and the host
 * of the payment form. Each set is an object for use at run time together with a type of the same
 * name, derived from its values, so a new entry widens the type by itself. These types vanish when
 * the code runs: a string from elsewhere is not checked against them here. The host is worked out
 * once, while the module loads, so `payFormOrigin` must be a whole address or the import throws.
 */
import { settings } from '../settings.ts';

/** The type of account chosen at sign-up. */
export const AccountType = {
  Personal: 'personal',
  Company: 'company',
  Participant: 'participant',
} as const;
/**
 * The union of the values, not of the keys: 'personal' fits and 'Personal' does not. Without `as
 * const` above it would be plain `string`.
 */
export type AccountType = (typeof AccountType)[keyof typeof AccountType];

/** What people say at sign-up that they will use the service for. */
export const UseCase = {
  Webinars: 'webinars',
  Meetings: 'meetings',
  Consulting: 'consulting',
  Calls: 'calls',
  Autoweb: 'autoweb',
  Learning: 'learning',
} as const;
export type UseCase = (typeof UseCase)[keyof typeof UseCase];

export const PaymentProvider = {
  Prodamus: 'prodamus',
  Yookassa: 'yookassa',
} as const;
export type PaymentProvider = (typeof PaymentProvider)[keyof typeof PaymentProvider];

export const PaymentCurrency = { RUB: 'RUB', EUR: 'EUR', USD: 'USD', KZT: 'KZT' } as const;
export type PaymentCurrency = (typeof PaymentCurrency)[keyof typeof PaymentCurrency];

/**
 * Its type is the literal 'prodamus', not the whole union, so a variable that may hold another
 * provider needs `PaymentProvider` written out as its type.
 */
export const DEFAULT_PAYMENT_PROVIDER = PaymentProvider.Prodamus;

/** The host of the payment form at the default provider. */
export const PAY_FORM_HOST = new URL(settings.payFormOrigin).host;

/** The plans of the hosted service. What they cost and allow comes from the service. */
export const PlanId = {
  free: 'free',
  personal_nov1323_1m: 'personal_nov1323_1m',
  personal_nov1323_12m: 'personal_nov1323_12m',
  personal_feb1925_1m: 'personal_feb1925_1m',
  personal_feb1925_12m: 'personal_feb1925_12m',
  business_nov1323_1m: 'business_nov1323_1m',
  business_nov1323_12m: 'business_nov1323_12m',
  team_nov1323_1m: 'team_nov1323_1m',
  team_nov1323_12m: 'team_nov1323_12m',
  enterprise_feb17: 'enterprise_feb17',
  team_newyear23_1m: 'team_newyear23_1m',
  team_newyear23_12m: 'team_newyear23_12m',
  vortaxel_free: 'vortaxel_free',
  vortaxel_trial_personal_7d: 'vortaxel_trial_personal_7d',
  vortaxel_enterprise: 'vortaxel_enterprise',
  vortaxel_personal_jan01_1m: 'vortaxel_personal_jan01_1m',
  vortaxel_personal_jan01_12m: 'vortaxel_personal_jan01_12m',
  vortaxel_personal_may01_1m: 'vortaxel_personal_may01_1m',
  vortaxel_personal_may26_3m: 'vortaxel_personal_may26_3m',
  vortaxel_personal_may26_6m: 'vortaxel_personal_may26_6m',
  vortaxel_personal_may26_9m: 'vortaxel_personal_may26_9m',
  pro_jan2924_1m: 'pro_jan2924_1m',
  pro_jan2924_12m: 'pro_jan2924_12m',
  business_jan2924_1m: 'business_jan2924_1m',
  business_jan2924_12m: 'business_jan2924_12m',
  business_mar1125: 'business_mar1125',
  business_mar1125_1m: 'business_mar1125_1m',
  business_mar1125_12m: 'business_mar1125_12m',
  vq_corporate: 'vq_corporate',
  vq_loyalty_business: 'vq_loyalty_business',
  vq_loyalty_personal: 'vq_loyalty_personal',
  vq_client_test_business: 'vq_client_test_business',
  vq_client_test_personal: 'vq_client_test_personal',
  vq_promo_business: 'vq_promo_business',
  vq_promo_personal: 'vq_promo_personal',
} as const;
/**
 * In this set each key equals its value, so an id can also serve to look itself up in `PlanId`. A
 * new plan must be spelled the same on both sides to keep that.
 */
export type PlanId = (typeof PlanId)[keyof typeof PlanId];
