/*
 * Draws one session of a playback as a card whose look and buttons depend on whether it is over,
 * running or still to come. The state is worked out from the session's dates and the clock at each
 * render, and `looks` turns it into a badge and texts. A past session offers its analytics report,
 * the others a link for viewers, and a running one also a button to join. Continuous sessions go
 * without badges, participants and report.
 */
import ChartColumn from 'lucide-react/icons/chart-column';
import LinkIcon from 'lucide-react/icons/link';
import LogIn from 'lucide-react/icons/log-in';
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import { PlaybackSessionFrequency, type PlaybackEventSession } from '#modules/Api/families/PlaybackEventsApi.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { copyText } from '#shared/clipboard.ts';
import { CURRENT_ORIGIN } from '#shared/constants.ts';
import { formatStart } from '#modules/Event/showingForm.ts';
import { MetricsGoal } from '#modules/Telemetry/MetricsGoal.ts';
import { timeZonesStore } from '#modules/TimeZones/TimeZonesStore.ts';
import { Badge } from '#ui-kit/components/Badge.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { tellLinkCopied } from '../Buttons/linkNotice.ts';
import { ScheduleBadges, ShowingCard } from '../ShowingCard/ShowingCard.tsx';

type PlaybackSessionState = 'past' | 'now' | 'future';

interface PlaybackEventSessionsListItemProps {
  session: PlaybackEventSession;
  onDownloadAnalyticsReport(playbackEventId: string, sessionId: string): void;
}

export const PlaybackEventSessionsListItem = observer((props: PlaybackEventSessionsListItemProps) => {
  const { session } = props;
  const { t } = useTranslation();
  // A session without a `playbackEventId` uses its own id instead, both in the viewer link and in
  // the report request.
  const { id, playbackEventId = id, startDate, timezone = '', uniqueParticipantsCount } = session;
  const state = getSessionState(session);
  const isContinuous = session.frequency === PlaybackSessionFrequency.Permanent;
  // The map may not be there yet or may lack this zone. The card then shows no zone title, and
  // `formatStart` is called with an undefined zone.
  const zone = timeZonesStore.timeZonesMap?.get(timezone);
  // A continuous session gets no start even if it carries a date. Any other session without a
  // start date is also titled as continuous, but keeps its state badge.
  const start = isContinuous || !startDate ? null : formatStart(startDate, zone?.id);
  const { badge, badgeText, participants } = looks[state];

  return (
    <ShowingCard
      isRunning={state === 'now'}
      title={start ? t('events.eventDate', start) : t('events.continuous')}
      zone={zone?.titleWithOffset}
      badges={
        !isContinuous && (
          <>
            <Badge variant={badge}>{t(badgeText)}</Badge>
            {start && <ScheduleBadges {...session} {...start} />}
          </>
        )
      }
      note={
        !isContinuous && (
          <>
            {t(participants)} {state !== 'future' && <b>{uniqueParticipantsCount}</b>}
          </>
        )
      }
      buttons={
        state === 'past' ? (
          !isContinuous && (
            <IconButton
              id="session-analytics"
              icon={<Icon of={ChartColumn} />}
              aria-label={t('common.download2')}
              onClick={() => props.onDownloadAnalyticsReport(playbackEventId, id)}
            />
          )
        ) : (
          <ViewerLinkButtons address={`${CURRENT_ORIGIN}/event/${playbackEventId}`} isOpen={state === 'now'} />
        )
      }
    />
  );
});

/**
 * Copying is offered for running and coming sessions, joining only when `isOpen` is set. The join
 * button is a real link to a new tab, so the browser opens it and the click handler only reports
 * the goal.
 */
const ViewerLinkButtons = ({ address, isOpen }: { address: string; isOpen: boolean }) => {
  const { t } = useTranslation();
  const { marketing } = useStores().rootStore.metrics;
  const copy = async () => {
    await copyText(address);
    tellLinkCopied();
  };
  return (
    <>
      <IconButton
        id={isOpen ? 'link' : 'session-link'}
        icon={<Icon of={LinkIcon} />}
        aria-label={t('common.copyLink')}
        onClick={() => void copy()}
      />
      {isOpen && (
        <IconButton
          as="a"
          id="open-session"
          variant="primary"
          href={address}
          target="_blank"
          rel="noreferrer"
          icon={<Icon of={LogIn} />}
          aria-label={t('common.join')}
          onClick={() => marketing.reachGoal(MetricsGoal.StartAutowebinar)}
        />
      )}
    </>
  );
};

/**
 * The keys must cover every `PlaybackSessionState`, as the card looks its state up without a
 * fallback. `as const` keeps the variants and translation keys as literal types.
 */
const looks = {
  past: { badge: 'red', badgeText: 'events.completedBadge', participants: 'events.participantsPast' },
  now: { badge: 'green', badgeText: 'events.ongoingBadge', participants: 'events.participantsNow' },
  future: { badge: 'primary', badgeText: 'events.notStartedBadge', participants: 'events.participantsFeature' },
} as const;

/**
 * The end is checked first, so a session that has ended is past whatever its start. A missing date
 * never matches, so a session without dates is running. At 12:00, one from 10:00 to 11:00 is past,
 * one from 11:00 to 13:00 is now and one from 13:00 on is future.
 */
function getSessionState({ startDate, endDate }: PlaybackEventSession): PlaybackSessionState {
  const now = new Date();
  if (endDate && endDate < now) return 'past';
  return startDate && startDate > now ? 'future' : 'now';
}
