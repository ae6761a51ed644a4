/*
 * Draws one playback of a space as a card: name and favourite star, schedule or unpublished mark,
 * figures, and links to its pages. It keeps no state and calls nothing; all it shows comes from
 * the playback it is given, and its buttons are router links. Parts that depend on the playback's
 * condition are left out or replaced rather than disabled.
 */
import Eye from 'lucide-react/icons/eye';
import SquarePen from 'lucide-react/icons/square-pen';
import Star from 'lucide-react/icons/star';
import { Link } from 'react-router';
import { useTranslation } from '#locales/useTranslation.ts';
import type { Playback } from '#modules/Api/families/PlaybacksApi.ts';
import { Badge } from '#ui-kit/components/Badge.tsx';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { MediaQuery } from '#ui-kit/constants.ts';
import { wholeWords } from '#ui-kit/wholeWords.ts';
import { SpaceListCard } from '../SpaceListCard.tsx';
import styles from './PlaybackCard.module.css';

/**
 * Only the status 'published' shows the schedule badges; any other status shows the red mark. The
 * figures are drawn in both cases. The preview link needs an assetId, while editing and the list
 * of events are offered without one. The edit and preview links repeat their text as aria-label,
 * so that they keep a name for screen readers where the text is hidden.
 */
export const PlaybackCard = ({ playback }: { playback: Playback }) => {
  const { t } = useTranslation();
  // May be missing, as may single numbers in it. Each use falls back to 0, so the card keeps its
  // layout and shows zeros.
  const { counters } = playback;
  // Base of the three links: space 7 and playback 12 give /space/7/playback/12, to which editing
  // adds /edit and the preview adds /preview.
  const page = `/space/${playback.spaceId}/playback/${playback.id}`;
  return (
    <SpaceListCard id={playback.id} data-qa="playbackCard">
      <div className={styles.header}>
        <FigmaTypography size="h3" as="h3" multilineWithEllipsis={2} style={wholeWords} className={styles.name}>
          {playback.name}
        </FigmaTypography>
        {playback.isFavorite && (
          <Icon
            of={Star}
            size={20}
            fill="currentColor"
            className={styles.star}
            aria-label={t('admin.playbacks.favorites')}
          />
        )}
      </div>
      <div className={styles.info}>
        {playback.readinessStatus === 'published' ? (
          <div className={styles.schedule}>
            {t('admin.playbacks.schedule')}
            <Badge>{t('admin.playbacks.withRepeating', { value: counters?.recurring ?? 0 })}</Badge>
            <Badge>{t('admin.playbacks.withoutRepeating', { value: counters?.nonRecurring ?? 0 })}</Badge>
            <Badge>{t('admin.playbacks.constant', { value: counters?.persistent ?? 0 })}</Badge>
          </div>
        ) : (
          <Badge variant="red">{t('admin.playbacks.notPublished')}</Badge>
        )}
        <dl className={styles.figures}>
          {figures.map(({ text, counter }) => (
            <div key={counter}>
              <dt>{t(text)}</dt>
              <dd>{counters?.[counter] ?? 0}</dd>
            </div>
          ))}
        </dl>
      </div>
      <div className={styles.buttons}>
        <IconButton
          as={Link}
          id="edit-playback"
          to={`${page}/edit`}
          size="small"
          icon={<Icon of={SquarePen} />}
          text={t('admin.playbacks.editPlayback')}
          aria-label={t('admin.playbacks.editPlayback')}
          hideTextBreakPoint={MediaQuery.WIDTH_1280}
        />
        {playback.assetId && (
          <IconButton
            as={Link}
            id="preview-playback"
            to={`${page}/preview`}
            size="small"
            icon={<Icon of={Eye} />}
            text={t('common.preview')}
            aria-label={t('common.preview')}
            hideTextBreakPoint={MediaQuery.WIDTH_1280}
          />
        )}
        <IconButton
          as={Link}
          id="to-playback-events-list"
          to={page}
          size="small"
          variant="primary"
          text={t('admin.playbacks.playbackEventsList')}
          className={styles.events}
        />
      </div>
    </SpaceListCard>
  );
};

/**
 * Order in which the figures appear. The counter is both the field read from the counters and the
 * React key, so it must not occur twice.
 */
const figures = [
  { text: 'admin.playbacks.nowPlaying', counter: 'sessionsRunning' },
  { text: 'admin.playbacks.totalStarted', counter: 'sessionsCompleted' },
  { text: 'admin.playbacks.totalMembers', counter: 'participated' },
] as const;
