import { formatDuration } from '#shared/dates.ts';
import type { EventTimeline } from '../OutsideData/timeline.ts';

/** What one person writes in a row. */
export interface ChatPreviewItem {
  id: number;
  userId?: string;
  userName: string;
  entries: { text: string; time: string }[];
}

/** The chat as viewers would see it if the show began now. */
export function buildChatPreview({ chat }: EventTimeline): ChatPreviewItem[] {
  const names = new Map(chat.users.map(({ id, displayName }) => [String(id), displayName]));
  const start = Date.now();
  // One for all: to make one takes longer than to write a thousand times with it.
  const clock = new Intl.DateTimeFormat([], { hour: '2-digit', minute: '2-digit' });
  const groups: ChatPreviewItem[] = [];
  chat.messages.forEach(({ offset, data }, id) => {
    const userId = data.userId ? String(data.userId) : undefined;
    const time = clock.format(start + offset);
    const entry = { text: data.text, time };
    const previous = groups.at(-1);
    if (userId && previous?.userId === userId) previous.entries.push(entry);
    else groups.push({ id, userId, userName: (userId && names.get(userId)) || 'Guest', entries: [entry] });
  });
  return groups;
}

export interface AnnouncementPreviewItem {
  id: string;
  title?: string;
  text: string;
  /** "00:01:30" from the beginning. */
  startTime: string;
  endTime: string;
}

/** Each announcement stands until the next entry, the last one until the end. */
export function buildAnnouncementsPreview({
  announcements: items,
  duration,
}: EventTimeline): AnnouncementPreviewItem[] {
  return items.flatMap(({ offset, data }, index) => {
    if (!data) return [];
    const { id, title, description: text = '' } = data;
    const endTime = formatDuration(items[index + 1]?.offset || duration);
    return [{ id, title, text, startTime: formatDuration(offset), endTime }];
  });
}
