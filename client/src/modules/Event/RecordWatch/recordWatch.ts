import { getAnalyticsApiBaseUrl } from '../../Api/httpBase.ts';
import { pelQuintAnalyticsApiClient } from '../../Telemetry/PelQuintAnalyticsApiClient.ts';

const RECORD_WATCH_PATH = '/analytics/record-watch';

/** What was played since the report before. */
export interface RecordWatchSample {
  /** Whole seconds of the recording. */
  bins: number[];
  /** Those that somebody could see. */
  qualifiedBins: number[];
  /** How long it played unseen. */
  backgroundSec: number;
  /** How often the recording ran ahead of the clock. */
  anomalyQuantaCount: number;
  maxPlaybackRate: number;
  durationSec: number;
}

/** Who watched what. */
export interface RecordWatchIdentity {
  accountId: string;
  project: string;
  recordId: string;
  spaceId: string;
  clientUniqueId: string;
  userId?: string;
  externalUserId?: string;
  tokenGroupId?: string;
  userName?: string;
  email?: string;
  phone?: string;
  playbackEventId?: string;
  playbackEventSessionId?: string;
}

export interface RecordWatchHeartbeat extends RecordWatchIdentity, RecordWatchSample {
  /** One per video element that was watched. */
  viewSessionId: string;
  seq: number;
  clientTs: number;
  version?: string;
}

export async function sendRecordWatchBatch(items: readonly RecordWatchHeartbeat[]) {
  const { error } = await pelQuintAnalyticsApiClient.analytics.sendRecordWatchHeartbeats(items);
  if (error) throw new Error(error);
}

/** Also works while the page goes. Whether the browser took it. */
export function sendRecordWatchBeacon(items: readonly RecordWatchHeartbeat[]): boolean {
  if (!navigator.sendBeacon) return false;
  const body = new Blob([JSON.stringify({ items })], { type: 'application/json' });
  return navigator.sendBeacon(`${getAnalyticsApiBaseUrl()}${RECORD_WATCH_PATH}`, body);
}
