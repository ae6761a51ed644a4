import { action, observableRef, runInAction } from 'mobx';
import { pelQuintApiClient } from '../Api/PelQuintApiClient.ts';
import { logger } from '../Telemetry/logger.ts';

export interface PastCall {
  id: string;
  startedAt: string;
  finishedAt?: string | null;
  uniqueParticipantsCount?: number;
  [field: string]: unknown;
}

/** The calls of a room, listed for its statistics. */
export class CallStore {
  @observableRef accessor calls: PastCall[] | null = null;

  @action async loadCalls(spaceId: string, roomId: string, date: Date, dateTo?: Date) {
    if (!spaceId || !roomId) {
      logger.error('RoomCalls: Failed to load calls: roomId or spaceId not provided');
      return;
    }
    this.calls = null;
    const { data } = await pelQuintApiClient.calls.fetchCalls(spaceId, roomId, date, dateTo);
    if (data) runInAction(() => (this.calls = data as PastCall[]));
  }
}
