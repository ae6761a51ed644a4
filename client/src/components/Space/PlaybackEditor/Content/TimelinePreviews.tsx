/*
 * Draws two previews of a timeline, its chat and its announcements. Each component turns the
 * timeline into flat rows, remembers them for as long as it gets the same timeline object, and
 * hands them with a function that draws one row to the shared list below, which puts them through
 * a virtualizer.
 */
import { type ReactElement, useMemo } from 'react';
import { Virtualizer } from 'virtua';
import { useTranslation } from '#locales/useTranslation.ts';
import type { EventTimeline } from '#modules/OutsideData/timeline.ts';
import { buildAnnouncementsPreview, buildChatPreview } from '#modules/Event/timelinePreview.ts';
import { Avatar } from '#ui-kit/components/Avatar.tsx';
import { Badge } from '#ui-kit/components/Badge.tsx';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import styles from './PlaybackContent.module.css';

/**
 * Flattens the groups by person into single rows, and only the first row of a group keeps the
 * name. A group of Ann with three entries gives rows with the authors Ann, undefined and
 * undefined; a group without entries gives no row.
 */
export const ChatPreview = ({ timeline }: { timeline: EventTimeline }) => {
  // A row for every message: one person may write thousands in a row.
  const messages = useMemo(
    () =>
      buildChatPreview(timeline).flatMap(({ userName, entries }) =>
        entries.map((entry, index) => ({ ...entry, author: index === 0 ? userName : undefined })),
      ),
    [timeline],
  );
  // An undefined author marks a row that goes on from the one before: it gets neither avatar, name
  // nor the `first` class.
  return (
    <PreviewList rows={messages} testId="chat-preview">
      {({ author, text, time }) => (
        <div className={`${styles.message} ${author === undefined ? '' : styles.first}`}>
          {author !== undefined && (
            <>
              <Avatar userName={author} fixedSize avatarSize={32} />
              <FigmaTypography size="label-text-bold">{author}</FigmaTypography>
            </>
          )}
          <div className={styles.bubble}>
            {text}
            <time>{time}</time>
          </div>
        </div>
      )}
    </PreviewList>
  );
};

export const AnnouncementsPreview = ({ timeline }: { timeline: EventTimeline }) => {
  const { t } = useTranslation();
  // Built anew only for another timeline object, so a change made within the same object would not
  // show up here.
  const announcements = useMemo(() => buildAnnouncementsPreview(timeline), [timeline]);
  return (
    <PreviewList rows={announcements} testId="announcements-preview">
      {({ startTime, endTime, title, text }) => (
        <div className={styles.announcement}>
          <Badge>
            {t('events.showTime')} {startTime}—{endTime}
          </Badge>
          <FigmaTypography size="main-text-bold">{title}</FigmaTypography>
          {text}
        </div>
      )}
    </PreviewList>
  );
};

/**
 * `Row` is inferred from `rows`, so the function that draws a row is checked against what the rows
 * hold.
 */
interface PreviewListProps<Row> {
  rows: Row[];
  testId: string;
  children(row: Row): ReactElement;
}

/** Draws only the rows in view: a timeline may have thousands. */
const PreviewList = <Row,>({ rows, testId, children }: PreviewListProps<Row>) => (
  <div className={styles.list} data-testid={testId}>
    <Virtualizer as="ul" item="li" data={rows}>
      {children}
    </Virtualizer>
  </div>
);
