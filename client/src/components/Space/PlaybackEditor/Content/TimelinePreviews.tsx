import { useMemo } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import type { EventTimeline } from '#modules/Api/families/PlaybacksApi.ts';
import { buildAnnouncementsPreview, buildChatPreview } from '#modules/Event/timelinePreview.ts';
import { Avatar } from '#ui-kit/components/Avatar.tsx';
import { Badge } from '#ui-kit/components/Badge.tsx';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import styles from './PlaybackContent.module.css';

export const ChatPreview = ({ timeline }: { timeline: EventTimeline }) => {
  const groups = useMemo(() => buildChatPreview(timeline), [timeline]);
  return (
    <ul className={styles.list} data-testid="chat-preview">
      {groups.map(({ id, userName, entries }) => (
        <li key={id} className={styles.group}>
          <Avatar userName={userName} fixedSize avatarSize={32} />
          <div className={styles.bubbles}>
            <FigmaTypography size="label-text-bold">{userName}</FigmaTypography>
            {entries.map(({ text, time }, index) => (
              <div key={index} className={styles.bubble}>
                {text}
                <time>{time}</time>
              </div>
            ))}
          </div>
        </li>
      ))}
    </ul>
  );
};

export const AnnouncementsPreview = ({ timeline }: { timeline: EventTimeline }) => {
  const { t } = useTranslation();
  const announcements = useMemo(() => buildAnnouncementsPreview(timeline), [timeline]);
  return (
    <ul className={styles.list} data-testid="announcements-preview">
      {announcements.map(({ id, startTime, endTime, title, text }) => (
        <li key={`${id}-${startTime}`} className={styles.announcement}>
          <Badge>
            {t('events.showTime')} {startTime}—{endTime}
          </Badge>
          <FigmaTypography size="main-text-bold">{title}</FigmaTypography>
          {text}
        </li>
      ))}
    </ul>
  );
};
