/** What the service's analytics hears of the tour after the registration. */
export const OnboardingEvent = {
  Start: 'onboarding.start',
  StepComplete: 'onboarding.step.complete',
  Finish: 'onboarding.finish',
  Close: 'onboarding.close',
  StartSurvey: 'onboarding.start_survey',
} as const;
/**
 * The union of the values above, so an event added to the object widens the type with no second
 * edit.
 */
export type OnboardingEvent = (typeof OnboardingEvent)[keyof typeof OnboardingEvent];

export const OnboardingTarget = { VortaxelOnboardingV1: 'vortaxel_onbording_v1' } as const;
export type OnboardingTarget = (typeof OnboardingTarget)[keyof typeof OnboardingTarget];

export const AnalyticsEventCategory = { Announcement: 'announcement', Onboarding: 'onboarding' } as const;

/**
 * The payment events follow the values of the object below, which a type may name before its
 * declaration because nothing is read at run time. The two banner events stand only here, so a new
 * one has to be added by hand.
 */
export type AnnouncementAnalyticsEvent =
  | (typeof eventsOfPayment)[keyof typeof eventsOfPayment]
  | 'announcement.banner.close'
  | 'announcement.banner.openLink';

/** By the states that the payment form reports. */
export const eventsOfPayment = {
  open: 'announcement.prodamus.open',
  close: 'announcement.prodamus.close',
  waiting: 'announcement.prodamus.wait',
  success: 'announcement.prodamus.success',
  error: 'announcement.prodamus.error',
} as const;
