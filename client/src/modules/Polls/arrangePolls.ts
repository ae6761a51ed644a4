import type { PollDto } from '#chat/boundary.ts';
import { PollStatus } from './polls.ts';

/**
 * Templates and their runs as a list with one row for each template: the run that goes on comes first, then what waits,
 * then what is done, each with the latest activity first. A template that has run stands there as its latest run.
 */
export function arrangePolls(records: readonly PollDto[]) {
  const ordered = records.toSorted(byState);
  const current = ordered.find(({ status }) => status === PollStatus.InProgress) ?? null;
  const templates = records.filter(({ templateId }) => !templateId);

  const rows = ordered
    .filter(({ id, templateId }) => !templateId && id !== current?.id && id !== current?.templateId)
    .map((template) => ordered.find(({ templateId }) => templateId === template.id) ?? template)
    .toSorted(byState);
  return { current, templates, polls: current ? [current, ...rows] : rows };
}

const byState = (one: PollDto, other: PollDto) =>
  Number(one.status === PollStatus.Done) - Number(other.status === PollStatus.Done) ||
  getMostRecentDate(other) - getMostRecentDate(one);

const getMostRecentDate = ({ createdAt, startedAt, stoppedAt, updatedAt }: PollDto) =>
  Math.max(...[createdAt, startedAt, stoppedAt, updatedAt].map((date) => (date ? Date.parse(date) : 0)));
