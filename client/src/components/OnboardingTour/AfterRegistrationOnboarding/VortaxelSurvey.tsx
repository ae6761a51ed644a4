/*
 * Shows the tour's survey step and sends the ticked answers as an onboarding event. Ticks go into
 * a map, from which the selected list is derived on each render; the next button needs at least
 * one and is locked while sending. A press races the request against a time limit: success or the
 * limit moves the tour on, an error keeps the step open with a message, and the person can press
 * again.
 */
import { useEffect, useRef, useState } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { OnboardingEvent } from '#modules/Telemetry/analyticsEvents.ts';
import { sleep } from '#shared/timing.ts';
import { Checkbox } from '#ui-kit/components/Checkbox.tsx';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import type { IconButtonProps } from '#ui-kit/components/IconButton.tsx';
import { colors } from '#ui-kit/palettes.ts';
import { startStopwatch } from '../startStopwatch.ts';
import { StepFooter } from '../StepFooter.tsx';
import { useOnboardingTourControls } from '../tourControls.ts';
import styles from './VortaxelSurvey.module.css';

interface VortaxelSurveyProps {
  stepId: string;
  primaryProps: IconButtonProps;
}

/** In the order in which they are offered. */
const surveyUseCaseOptions = [
  'teaching',
  'corporate',
  'sales',
  'consulting',
  'events',
  'personal',
  'learning',
  'other',
] as const;
type UseCase = (typeof surveyUseCaseOptions)[number];

/** Browsers that block trackers let no answer through, and the request is tried for half a minute. */
const LONGEST_SENDING_MS = 3000;

/** Asks which meetings a newcomer plans. The tour goes on once the answer has arrived, or takes too long. */
export const VortaxelSurvey = ({ stepId, primaryProps }: VortaxelSurveyProps) => {
  const { t } = useTranslation();
  const { rootStore, userStore } = useStores();
  const tour = useOnboardingTourControls();
  const isShown = useIsShown();
  // Passed as an initialiser, so one stopwatch starts with the first render and lasts through
  // later ones; a second attempt reports the time since then too.
  const [clock] = useState(startStopwatch);
  /** What was ever ticked, the first one first. */
  const [answers, setAnswers] = useState<ReadonlyMap<UseCase, boolean>>(new Map());
  const [isSending, setSending] = useState(false);
  const [hasFailed, setFailed] = useState(false);
  // A map keeps a key in its place when it is set again: tick `sales`, tick `events`, untick and
  // retick `sales`, and the result is still `sales`, `events`. Unticked answers stay in the map as
  // false and are left out here.
  const selected = [...answers].flatMap(([useCase, isTicked]) => (isTicked ? [useCase] : []));

  const send = async () => {
    setSending(true);
    setFailed(false);
    // The catch turns a rejection into a value. The race can then tell it from success, and one
    // that comes after the limit does not surface as an unhandled rejection.
    const sending = rootStore.metrics
      .trackOnboardingEvent({
        type: OnboardingEvent.StartSurvey,
        stepId,
        durationInSeconds: clock.getSeconds(),
        meta: { question_id: 'use_cases', selected, account_id: userStore.accountId },
      })
      .catch((error: unknown) => ({ error }));
    // A failure after 1 second wins the race and shows the message. With no answer by 3000 ms the
    // sleep wins, there is no error to read and the tour goes on; a failure after 5 seconds then
    // changes nothing.
    const result = await Promise.race([sending, sleep(LONGEST_SENDING_MS)]);
    // Somebody may have closed the tour meanwhile.
    if (!isShown.current) return;
    setSending(false);
    if (result?.error === undefined) tour?.next();
    else setFailed(true);
  };

  return (
    <>
      <fieldset className={styles.question}>
        <legend>{t('onboarding.vortaxel.survey.heading')}</legend>
        {surveyUseCaseOptions.map((useCase) => (
          <Checkbox
            key={useCase}
            id={`vortaxel-survey-${useCase}`}
            label={t(`onboarding.vortaxel.survey.options.${useCase}`)}
            checked={answers.get(useCase) ?? false}
            onChange={({ target }) => setAnswers(new Map(answers).set(useCase, target.checked))}
          />
        ))}
      </fieldset>
      <FigmaTypography size="label-text-medium" color={colors.secondaryBase}>
        {t('onboarding.vortaxel.survey.hint')}
      </FigmaTypography>
      <StepFooter
        primaryProps={primaryProps}
        nextIsDisabled={!selected.length || isSending}
        nextIsLoading={isSending}
        onNextClick={() => void send()}
      />
      {hasFailed && (
        <FigmaTypography role="alert" size="label-text-medium" center color={colors.errorBase}>
          {t('onboarding.vortaxel.survey.error')}
        </FigmaTypography>
      )}
    </>
  );
};

/**
 * Tells code that has waited whether the component is still mounted. It is a ref because `send`
 * goes on with the values of the render it began in, where a state would be out of date. The
 * effect sets it to true, so it also recovers when React's Strict Mode runs effects a second time.
 */
function useIsShown() {
  const isShown = useRef(false);
  useEffect(() => {
    isShown.current = true;
    return () => void (isShown.current = false);
  }, []);
  return isShown;
}
