import { action, observableRef, runInAction } from 'mobx';
import type { PastCall } from '../Api/families/CallsApi.ts';
import { pelQuintApiClient } from '../Api/PelQuintApiClient.ts';
import { logger } from '../Telemetry/logger.ts';

/** The calls of a room in a period, for its statistics. */
export class CallStore {
  /** Null while they load and when they could not be loaded. */
  @observableRef accessor calls: PastCall[] | null = null;
  private latestRequest: unknown;

  @action async loadCalls(spaceId: string, roomId: string, date: Date, dateTo?: Date) {
    if (!spaceId || !roomId) {
      logger.error('RoomCalls: Failed to load calls: roomId or spaceId not provided');
      return;
    }
    this.calls = null;
    const request = pelQuintApiClient.calls.fetchCalls(spaceId, roomId, date, dateTo);
    this.latestRequest = request;
    const { data } = await request;
    // The person may have chosen another period meanwhile.
    if (data && request === this.latestRequest) runInAction(() => (this.calls = data));
  }
}
