import type { PlaybackEvent, PlaybackEventsApi } from '../Api/families/PlaybackEventsApi.ts';
import { PlaybackScheduleBuilder } from './PlaybackScheduleBuilder.ts';

type Api = Pick<PlaybackEventsApi, 'fetchPlaybackEvents' | 'fetchPlaybackEvent' | 'updatePlaybackEvent'>;

/**
 * Gives a new name to the showings of a recorded show that are still to come: each got its own when it was planned.
 * Answers whether all of them have it.
 */
export async function renameShowings(api: Api, show: { spaceId: string; playbackId: string }, name: string) {
  const showings = await fetchAll(api, show);
  if (!showings) return false;
  const rename = async ({ id, spaceId }: PlaybackEvent) => {
    // Its dates travel along, and somebody may just have changed them.
    const { data } = await api.fetchPlaybackEvent({ id, spaceId });
    return Boolean(data && (await api.updatePlaybackEvent({ ...data, name })).data);
  };
  const answers = await Promise.all(showings.filter((one) => one.name !== name && isToCome(one)).map(rename));
  return answers.every(Boolean);
}

async function fetchAll(api: Api, show: { spaceId: string; playbackId: string }): Promise<PlaybackEvent[] | null> {
  const showings: PlaybackEvent[] = [];
  for (;;) {
    const { data } = await api.fetchPlaybackEvents({ ...show, offset: showings.length });
    if (!data) return null;
    showings.push(...data.items);
    if (!data.items.length || showings.length >= data.total) return showings;
  }
}

/** What has no start is always open. */
const isToCome = (showing: PlaybackEvent) =>
  !showing.startDate || new PlaybackScheduleBuilder({ events: [showing], limit: 1 }).nextSessions('asc').length > 0;
