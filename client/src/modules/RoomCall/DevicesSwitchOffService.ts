import { action, observable } from 'mobx';
import type { RoomApi } from '../Api/families/RoomApi.ts';
import { pelQuintApiClient } from '../Api/PelQuintApiClient.ts';
import { rootStore } from '../Root/RootStore.ts';
import { MediaKind } from '#shared/media.ts';

/** Switches the cameras or microphones of an audience off at once. Whoever shows `error` resets it. */
export class DevicesSwitchOffService {
  /** The key of the text that tells that the last switching off failed. */
  @observable accessor error: 'errors.switchOffDevicesError' | null = null;

  constructor(
    readonly roomApi: RoomApi,
    private readonly findRoom: () => { roomId: string; spaceId: string },
  ) {}

  switchOffCameras(audience: unknown) {
    return this.switchOffDevice(MediaKind.Camera, audience);
  }
  switchOffMics(audience: unknown) {
    return this.switchOffDevice(MediaKind.Microphone, audience);
  }

  async switchOffDevice(kind: MediaKind, audience: unknown) {
    const { spaceId, roomId } = this.findRoom();
    const { error } = await this.roomApi.switchOffDevices(spaceId, roomId, audience, [kind]);
    if (error) this.handleError('errors.switchOffDevicesError');
  }

  @action handleError(key: 'errors.switchOffDevicesError') {
    this.error = key;
  }
  @action resetError() {
    this.error = null;
  }
}

let instance: DevicesSwitchOffService | undefined;

/** The page's one service, made when somebody first asks for it. It follows the person into another room. */
export const devicesSwitchOffService = {
  getInstance: () =>
    (instance ??= new DevicesSwitchOffService(pelQuintApiClient.room, () => {
      const { id: roomId, spaceId } = rootStore.roomStore;
      if (!roomId || !spaceId) throw new Error('Room info is not available');
      return { roomId, spaceId };
    })),
};
