import { useEffect, useState } from 'react';
import { generatePath, useNavigate } from 'react-router';
import { useFeatureFlag } from '#hooks/useFeatureFlag.ts';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { CURRENT_ORIGIN } from '#shared/constants.ts';
import { AppRoute } from '#shared/routes.ts';
import { getJourneyExperiment } from '#modules/Telemetry/journeyExperiment.ts';
import { logger } from '#modules/Telemetry/logger.ts';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { InviteModal } from '../Invite/InviteModal/InviteModal.tsx';
import type { PostCallSummary } from '../Room/leaving/endCallPage.ts';
import styles from './Feedback.module.css';

interface PostCallModalProps {
  summary: Pick<PostCallSummary, 'peakPeers' | 'hadRecording' | 'roomAlias'>;
  onReturnClick(): void;
}

/** What to do next after the first call of one's own. */
export const PostCallModal = ({ summary, onReturnClick }: PostCallModalProps) => {
  const { t } = useTranslation();
  const { rootStore, spaceStore, uiStore } = useStores();
  const { marketing } = rootStore.metrics;
  const navigate = useNavigate();
  const [isInviteOpen, setInviteOpen] = useState(false);
  const { peakPeers, hadRecording, roomAlias } = summary;
  const outcome = peakPeers < 2 ? 'noShow' : hadRecording ? 'recorded' : 'successful';
  const isMissed = outcome === 'noShow';

  useFirstCallFacts(peakPeers);
  useEffect(() => marketing.trackAbEvent(screenEvents[outcome], getJourneyExperiment()), [marketing, outcome]);

  const report = (goal: Parameters<typeof marketing.reachGoal>[0]) => {
    marketing.trackAbEvent(goal, getJourneyExperiment());
    marketing.reachGoal(goal);
  };
  const openSpace = () => {
    report('ui_journey_post_call_cta_create_meeting');
    const spaceId = spaceStore.space?.id;
    if (spaceId) void navigate(generatePath(AppRoute.Space, { spaceId }));
    else logger.error('Room: Space not available');
  };
  const invite = () => {
    report(isMissed ? 'ui_journey_post_call_cta_save_link' : 'ui_journey_post_call_cta_schedule');
    setInviteOpen(true);
  };
  const openRecords = () => {
    report('ui_journey_post_call_cta_share_recording');
    void navigate(generatePath(AppRoute.RoomRecords, { roomAlias }));
  };

  return (
    <>
      <FigmaTypography size="h3" center>
        {t(`userJourney.postCall.${outcome}.title`)}
      </FigmaTypography>
      <div className={styles.column}>
        <IconButton
          id="post-call-new-meeting"
          fullWidth
          size="large"
          variant="primary"
          text={t('userJourney.postCall.noShow.newMeeting')}
          onClick={openSpace}
        />
        <IconButton
          id="post-call-secondary"
          className={styles.wrapped}
          fullWidth
          size="large"
          text={t(isMissed ? 'userJourney.postCall.noShow.saveLink' : 'userJourney.postCall.scheduleWithParticipant')}
          onClick={invite}
        />
        {/* The page of the recordings leads phones back to the rooms. */}
        {outcome === 'recorded' && !uiStore.isPhoneView && (
          <IconButton
            id="post-call-share-recording"
            fullWidth
            size="large"
            text={t('userJourney.postCall.recorded.shareRecording')}
            onClick={openRecords}
          />
        )}
      </div>
      <IconButton
        id="feedback-return"
        data-stats="ui_room_feedback_return"
        subVariant="link"
        text={t('feedback.returnToMeeting')}
        onClick={onReturnClick}
      />
      <FigmaTypography size="label-text-medium" center className={styles.footer}>
        {t('userJourney.postCall.footerNote')}
      </FigmaTypography>
      <InviteModal
        isOpen={isInviteOpen}
        showCalendar={!isMissed}
        title={t(`userJourney.postCall.newMeetingModal.${isMissed ? 'titleNoShow' : 'titleValid'}`)}
        roomLink={`${CURRENT_ORIGIN}${generatePath(AppRoute.Room, { roomAlias })}`}
        onClose={() => setInviteOpen(false)}
      />
    </>
  );
};

/** Counts the call for the experiment; the way to the first call is not offered again. */
function useFirstCallFacts(peakPeers: number) {
  const { rootStore, userStore } = useStores();
  const { marketing } = rootStore.metrics;
  const hasJourney = useFeatureFlag('vqFirstVisitNewPath');
  useEffect(() => {
    if (!hasJourney) return;
    marketing.trackAbEvent('ui_journey_post_call_call_fact', getJourneyExperiment());
    if (peakPeers >= 2) marketing.trackAbEvent('ui_journey_post_call_valid_call_fact', getJourneyExperiment());
    userStore.updateUserMeta({ hasAnyCall: true });
  }, [hasJourney, marketing, peakPeers, userStore]);
}

const screenEvents = {
  recorded: 'ui_journey_post_call_screen_valid_with_recording',
  successful: 'ui_journey_post_call_screen_valid_without_recording',
  noShow: 'ui_journey_post_call_screen_invalid',
} as const;
