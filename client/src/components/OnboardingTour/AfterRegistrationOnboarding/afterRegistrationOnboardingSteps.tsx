/*
 * Builds the twelve steps of the newcomer's tour in the order in which OnboardingTour walks
 * through them. The texts are translated during the call, so another language needs a new call.
 * Spotlight looks each target up in the page again and again, and a step whose target is absent or
 * has no size stands in the middle of the window. The room steps point into the first list item
 * (index 0) and the final step at the second (index 1), so with a single room the final step is
 * centred.
 */
import type { useTranslation } from '#locales/useTranslation.ts';
import type { TourStep } from '../TourStep.ts';
import { VortaxelSurvey } from './VortaxelSurvey.tsx';

/**
 * Taken from the hook itself, so the keys and arguments that t accepts here stay those of
 * useTranslation.
 */
type Translate = ReturnType<typeof useTranslation>['t'];

/** From the question what a newcomer is here for to the start of their first call. */
export const afterRegistrationOnboardingSteps = (t: Translate): TourStep[] => [
  {
    stepId: 'survey_0',
    title: t('onboarding.vortaxel.survey.title'),
    // The survey draws its own main button from primaryProps, whose onClick moves the tour on;
    // without hideFooter below, the tooltip would add a second one. The stepId is passed bare,
    // while OnboardingTour appends the position plus 2 when it reports: index 0 gives survey_0_2,
    // and the next step gives welcome_step_3. Moving or inserting a step therefore changes the
    // reported ids of those after it.
    content: (primaryProps) => <VortaxelSurvey stepId="survey_0" primaryProps={primaryProps} />,
    hideFooter: true,
  },
  {
    stepId: 'welcome_step',
    title: t('onboarding.vortaxel.welcome.title'),
    content: (
      <>
        <p>{t('onboarding.vortaxel.welcome.lead')}</p>
        <strong>{t('onboarding.vortaxel.welcome.in3minutes')}</strong>
        <ul>
          <li>{t('onboarding.vortaxel.welcome.bullet1')}</li>
          <li>{t('onboarding.vortaxel.welcome.bullet2')}</li>
          <li>{t('onboarding.vortaxel.welcome.bullet3')}</li>
        </ul>
      </>
    ),
  },
  {
    stepId: 'group_context_step',
    target: '#header-left-side-wrapper',
    margin: 8,
    content: (
      <>
        <p>{t('onboarding.vortaxel.groupContext.line1')}</p>
        <p>{t('onboarding.vortaxel.groupContext.line2')}</p>
      </>
    ),
  },
  {
    stepId: 'rooms_intro_step',
    target: '#rooms-list [data-item-index]',
    content: (
      <>
        <p>{t('onboarding.vortaxel.roomsIntro.line1')}</p>
        <ul>
          <li>{t('onboarding.vortaxel.roomsIntro.listItem1')}</li>
          <li>{t('onboarding.vortaxel.roomsIntro.listItem2')}</li>
        </ul>
        <p>{t('onboarding.vortaxel.roomsIntro.line2')}</p>
      </>
    ),
  },
  {
    stepId: 'room_settings_step',
    target: '[data-item-index="0"] #edit-room-icon-button',
    content: t('onboarding.vortaxel.roomSettings.description'),
  },
  {
    stepId: 'room_analytics_step',
    target: '[data-item-index="0"] #lesson-analytics-icon-button',
    content: t('onboarding.vortaxel.roomAnalytics.description'),
  },
  {
    stepId: 'room_recordings_step',
    target: '[data-item-index="0"] #download-records-icon-button',
    content: t('onboarding.vortaxel.roomRecordings.description'),
  },
  {
    stepId: 'create_button_step',
    target: '#create-room-icon-button',
    placement: 'bottom-start',
    content: (
      <>
        <p>{t('onboarding.vortaxel.createButton.line1')}</p>
        <ul>
          <li>{t('onboarding.vortaxel.createButton.listItem1')}</li>
          <li>{t('onboarding.vortaxel.createButton.listItem2')}</li>
          <li>{t('onboarding.vortaxel.createButton.listItem3')}</li>
          <li>{t('onboarding.vortaxel.createButton.listItem4')}</li>
          <li>{t('onboarding.vortaxel.createButton.listItem5')}</li>
        </ul>
      </>
    ),
  },
  {
    stepId: 'support_chat_step',
    target: '#support-icon-button',
    placement: 'top-end',
    isRound: true,
    content: t('onboarding.vortaxel.supportChat.description'),
  },
  {
    stepId: 'help_center_step',
    target: '#knowledge-base-icon-button',
    content: t('onboarding.vortaxel.helpCenter.description'),
  },
  {
    stepId: 'tariffs_step',
    target: '#tariffs-icon-button',
    placement: 'right-start',
    content: t('onboarding.vortaxel.trialInfo.description'),
  },
  {
    stepId: 'final_step_step',
    target: '[data-item-index="1"]',
    placement: 'top-end',
    content: t('onboarding.vortaxel.finalStep.description'),
    lastLabel: t('onboarding.vortaxel.finalStep.last'),
  },
];
