/*
 * Draws the header above a playback's sessions: a way back to the playbacks of the space, the
 * name, the schedule counts by kind, and links to edit and preview. It loads nothing and keeps no
 * state. The provider is only handed on to `SessionsDateRange`, which narrows the list below
 * through it.
 */
import ArrowLeft from 'lucide-react/icons/arrow-left';
import Eye from 'lucide-react/icons/eye';
import SquarePen from 'lucide-react/icons/square-pen';
import { Link } from 'react-router';
import { useTranslation } from '#locales/useTranslation.ts';
import type { Playback } from '#modules/Api/families/PlaybacksApi.ts';
import type { SessionsProvider } from '#modules/Event/SessionsProvider.ts';
import { Badge } from '#ui-kit/components/Badge.tsx';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { MediaQuery } from '#ui-kit/constants.ts';
import { wholeWords } from '#ui-kit/wholeWords.ts';
import styles from './PlaybackSessions.module.css';
import { SessionsDateRange } from './SessionsDateRange.tsx';

/**
 * This is not an observer, so it redraws with its parent and does not track changes inside the
 * same playback object.
 */
export const SessionsHeader = ({ playback, provider }: { playback: Playback; provider: SessionsProvider }) => {
  const { t } = useTranslation();
  // `counters` may be missing, and each badge then shows 0, just as for a playback without entries
  // of that kind.
  const { spaceId, name, counters } = playback;
  // The base of the edit and preview links: space `a` and playback `b` give `/space/a/playback/b`,
  // followed by `/edit` or `/preview`.
  const page = `/space/${spaceId}/playback/${playback.id}`;
  // `Link` makes the buttons navigate within the app, without a page reload. Edit and preview
  // repeat their text as a label, because the text can be hidden at the given breakpoint and leave
  // only the icon.
  return (
    <header className={styles.header}>
      <IconButton
        as={Link}
        id="events-back"
        size="large"
        to={`/space/${spaceId}/playbacks`}
        icon={<Icon of={ArrowLeft} />}
        aria-label={t('common.back')}
      />
      <div className={styles.about}>
        <FigmaTypography size="h2" as="h1" multilineWithEllipsis={2} style={wholeWords} className={styles.name}>
          {name}
        </FigmaTypography>
        <div className={styles.schedule}>
          {t('common.schedule')}
          <Badge>{t('admin.playbacks.withRepeating', { value: counters?.recurring ?? 0 })}</Badge>
          <Badge>{t('admin.playbacks.withoutRepeating', { value: counters?.nonRecurring ?? 0 })}</Badge>
          <Badge>{t('admin.playbacks.constant', { value: counters?.persistent ?? 0 })}</Badge>
        </div>
      </div>
      <div className={styles.buttons}>
        <SessionsDateRange provider={provider} />
        <IconButton
          as={Link}
          id="edit-playback"
          size="large"
          to={`${page}/edit`}
          icon={<Icon of={SquarePen} />}
          text={t('events.edit')}
          aria-label={t('events.edit')}
          hideTextBreakPoint={MediaQuery.WIDTH_1280}
        />
        <IconButton
          as={Link}
          id="preview-playback"
          size="large"
          to={`${page}/preview`}
          icon={<Icon of={Eye} />}
          text={t('common.preview')}
          aria-label={t('common.preview')}
          hideTextBreakPoint={MediaQuery.WIDTH_1280}
        />
      </div>
    </header>
  );
};
