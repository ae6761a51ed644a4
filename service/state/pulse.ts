import type { Call } from './calls.ts';

/** How lively calls are in every half minute, from what the pages of their participants report. */
export class Pulse {
  private readonly reports: UsageReport[] = [];

  take({ callId, clientUniqueId, ...usage }: Omit<UsageReport, 'at'>) {
    // The report of a page that has just joined holds no time yet.
    if (callId && usage.onlineDuration) this.reports.push({ ...usage, callId, clientUniqueId, at: Date.now() });
  }

  /** The half minutes of a call that touch the time asked for. */
  of({ id, startedAt, finishedAt, participantIds }: Call, from: number, to: number) {
    const end = Math.min(to, finishedAt ? Date.parse(finishedAt) : Date.now());
    const begin = Math.max(from, Date.parse(startedAt));
    const records = [];
    for (let slot = Math.floor(begin / SLOT_MS) * SLOT_MS; slot < end; slot += SLOT_MS) {
      const reports = this.reports.filter(({ callId, at }) => callId === id && at >= slot && at < slot + SLOT_MS);
      const count = (isMeant: (report: UsageReport) => unknown) =>
        new Set(reports.filter(isMeant).map(({ clientUniqueId }) => clientUniqueId)).size;
      records.push({
        timestamp: new Date(slot).toISOString(),
        // Without reports everybody who ever came counts as there.
        participantsInRoom: count(() => true) || participantIds.size,
        participantsWithActiveTab: count(({ onlineDurationWithActiveTab }) => onlineDurationWithActiveTab),
        participantsWithActivities: count(
          ({ reactionsCount, chatMessagesCount }) => reactionsCount || chatMessagesCount,
        ),
      });
    }
    return records;
  }
}

interface UsageReport {
  at: number;
  callId: string;
  clientUniqueId: string;
  onlineDuration?: number;
  onlineDurationWithActiveTab?: number;
  reactionsCount?: number;
  chatMessagesCount?: number;
}

const SLOT_MS = 30_000;
