/*
 * Asks the service to switch off given kinds of tracks for given peers. The four public shortcuts
 * only choose the labels and share `turnOffDevices`, which sends the request, logs a refusal and
 * leaves a text key in `error`. That key stays, even after a later success, until `resetError` is
 * called.
 */
import { action, observable } from 'mobx';
import { pelQuintApiClient } from '../Api/PelQuintApiClient.ts';
import { serializeApiError } from '../Api/serializeApiError.ts';
import { TrackLabel } from '#shared/media.ts';
import { logger } from '../Telemetry/logger.ts';
import type { RoomStore } from './RoomStore.ts';

/** Switches the devices of other participants off, as a moderator may. */
export class DevicesController {
  /** The key of the text that tells why the last switching off failed. */
  @observable accessor error: 'errors.turnOffDevicesError' | null = null;

  constructor(readonly room: RoomStore) {}

  turnOffPeersCamera(peerIds: string[]) {
    return this.turnOffDevices([TrackLabel.Camera], peerIds);
  }
  turnOffPeersMicrophone(peerIds: string[]) {
    return this.turnOffDevices([TrackLabel.Microphone], peerIds);
  }
  /**
   * Picture and sound of a shared screen are separate tracks, so both labels go into one request.
   */
  turnOffPeersScreenSharing(peerIds: string[]) {
    return this.turnOffDevices([TrackLabel.ScreenVideo, TrackLabel.ScreenAudio], peerIds);
  }
  turnOffPeersCustomTracksSharing(peerIds: string[]) {
    return this.turnOffDevices([TrackLabel.CustomVideo, TrackLabel.CustomAudio], peerIds);
  }

  /**
   * Rejects if the room has no ids yet; a failure that the service reports does not reject but
   * ends up in `error`.
   */
  async turnOffDevices(labels: TrackLabel[], peerIds: string[]) {
    const { spaceId, id: roomId } = this.room;
    if (!spaceId || !roomId) throw new Error('Missing spaceId or roomId');

    const failure = await pelQuintApiClient.room.turnOffDevices(spaceId, roomId, labels, peerIds);
    if (!failure) return;
    // The original error is preferred, where there is one, over the wrapper around it.
    const error = serializeApiError(failure.errorDetails?.originalError ?? failure.error);
    logger.error('RoomCall: Failed to turn off devices', { labels, peerIds, error });
    this.setError('errors.turnOffDevicesError');
  }

  resetError() {
    this.setError(null);
  }

  /**
   * The code after an `await` no longer runs inside an action, so the change needs one of its own.
   */
  @action private setError(error: typeof this.error) {
    this.error = error;
  }
}
