/*
 * Holds the whole feedback flow: the step, the score, the picked category and the issues live
 * here, and the step components only report changes. A good score is sent at once, a poor one
 * leads through the category to the details, and a due survey replaces all of that. When the call
 * brings a summary, that is shown instead of any step. Sending leads through leaveAfter(), which
 * leaves the page once, while returnToMeeting() goes its own way and cancels that exit.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useRef, useState } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { sleep } from '#shared/timing.ts';
import { Dialog } from '#ui-kit/components/Dialog.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { CustomSurvey } from './CustomSurvey/CustomSurvey.tsx';
import { sendSurvey } from './CustomSurvey/sendSurvey.ts';
import type { SurveyAnswers } from './CustomSurvey/surveyQuestions.ts';
import styles from './Feedback.module.css';
import { buildFeedbackRecord, type CallToRate } from './feedbackRecord.ts';
import { IssueCategoryPick } from './IssueCategoryPick.tsx';
import { IssueDetails } from './IssueDetails.tsx';
import { IssueCategory, type Issues } from './issues.ts';
import { PostCallModal } from './PostCallModal.tsx';
import { RateCall } from './RateCall.tsx';
import type { EndCallExits } from './useEndCallExits.ts';

const FeedbackStep = { RateCall: 0, IssueCategoryPick: 1, IssueDetails: 2, CustomSurvey: 3 } as const;
type FeedbackStep = (typeof FeedbackStep)[keyof typeof FeedbackStep];

/** A rating up to this one is asked for its reasons. */
const POOR_SCORE = 3;
/** A service that doesn't answer must not keep anybody here. */
const LONGEST_SENDING_MS = 3000;

interface FeedbackDialogProps {
  call: CallToRate;
  exits: EndCallExits;
  /** The survey takes the place of the rating. */
  isSurveyDue: boolean;
}

/** Leads from the stars to what was wrong, and out of the page. */
export const FeedbackDialog = observer(({ call, exits, isSurveyDue }: FeedbackDialogProps) => {
  const { t } = useTranslation();
  const { rootStore, uiStore } = useStores();
  const isCompact = uiStore.isMobileDeviceOrCompactView;
  // Read on mounting only: a later change of isSurveyDue doesn't move the person to another step.
  const [step, setStep] = useState<FeedbackStep>(isSurveyDue ? FeedbackStep.CustomSurvey : FeedbackStep.RateCall);
  // Zero means that no star was picked, and closing the dialog then sends that zero.
  const [score, setScore] = useState(0);
  const [category, setCategory] = useState<IssueCategory>(IssueCategory.Other);
  const [issues, setIssues] = useState<Issues>({});
  // Never goes back to false: once leaving has begun, the buttons that send stay off.
  const [isLeaving, setLeaving] = useState(false);
  const hasLeft = useHasLeft();

  // Takes a request that is already running, and ignores a second call while leaving. A reply
  // after 200 ms lets the person go at once; without one, the sleep wins after 3000 ms. The
  // request isn't cancelled by that.
  const leaveAfter = async (sending: Promise<unknown>) => {
    if (isLeaving) return;
    setLeaving(true);
    await Promise.race([sending, sleep(LONGEST_SENDING_MS)]);
    if (!hasLeft.current) exits.exit();
  };
  // The flag is set before navigating, so a leaveAfter() still waiting for its request finds it
  // and doesn't call exit() on top.
  const returnToMeeting = () => {
    hasLeft.current = true;
    void exits.returnToMeeting();
  };
  const send = () =>
    rootStore.pelQuintAnalyticsApiClient.analytics.sendFeedback(buildFeedbackRecord(call, issues, score));
  // A score of 4 is sent straight away. A score of 3 sends nothing yet and asks for the category
  // first; it goes out later together with the issues.
  const rate = () => {
    if (score > POOR_SCORE) void leaveAfter(send());
    else setStep(FeedbackStep.IssueCategoryPick);
  };
  const pick = (picked: IssueCategory) => {
    setCategory(picked);
    setStep(FeedbackStep.IssueDetails);
  };
  // Closing still sends the score and the issues gathered so far. The check comes before the
  // tracking, so a second click doesn't count another close.
  const close = () => {
    if (isLeaving) return;
    const isRating = step === FeedbackStep.RateCall;
    rootStore.metrics.marketing.trackStatsEvent(isRating ? 'ui_room_feedback_close' : 'ui_room_feedback_details_close');
    void leaveAfter(send());
  };
  // A skipped survey has nothing to send, but passes through leaveAfter() with a resolved promise,
  // so both endings share the guard and the exit.
  const endSurvey = (answers: SurveyAnswers | null) =>
    leaveAfter(answers ? sendSurvey(call, answers) : Promise.resolve());

  const isSurvey = step === FeedbackStep.CustomSurvey;
  // Elements for all steps are created on each render, but only the one picked by steps[step] is
  // mounted. What must outlast a step therefore belongs in this component's state.
  const steps = {
    [FeedbackStep.RateCall]: <RateCall score={score} isSending={isLeaving} onScore={setScore} onSend={rate} />,
    [FeedbackStep.IssueCategoryPick]: <IssueCategoryPick onSelect={pick} />,
    [FeedbackStep.IssueDetails]: (
      <IssueDetails
        initialTab={category}
        issues={issues}
        isSending={isLeaving}
        onChange={setIssues}
        onSend={() => void leaveAfter(send())}
      />
    ),
    [FeedbackStep.CustomSurvey]: <CustomSurvey isSending={isLeaving} onEnd={(answers) => void endSurvey(answers)} />,
  };
  return (
    <Dialog
      title={isSurvey ? undefined : ' '}
      hideCloseButton={isSurvey}
      isUseClickOutsideDisabled
      noBackCover={!isCompact}
      className={isCompact ? '' : styles.aside}
      contentClassName={styles.panel}
      style={{ width: call.postCallSummary ? 420 : 400 }}
      onClose={close}
    >
      <div className={styles.content}>
        {call.postCallSummary ? (
          <PostCallModal summary={call.postCallSummary} onReturnClick={returnToMeeting} />
        ) : (
          <>
            {steps[step]}
            {!isSurvey && (
              <IconButton
                id="feedback-return"
                data-stats={
                  step === FeedbackStep.RateCall ? 'ui_room_feedback_return' : 'ui_room_feedback_details_return'
                }
                subVariant="link"
                text={t('feedback.returnToMeeting')}
                onClick={returnToMeeting}
              />
            )}
          </>
        )}
      </div>
    </Dialog>
  );
});

/** Whether the person took another way out while the rating was being sent: that one holds. */
function useHasLeft() {
  const hasLeft = useRef(false);
  useEffect(() => {
    // Set again on each mount, because React's Strict Mode runs the cleanup once and then the
    // effect again during development. Without this line the flag would stay true there, and
    // leaveAfter() would never exit.
    hasLeft.current = false;
    return () => void (hasLeft.current = true);
  }, []);
  return hasLeft;
}
