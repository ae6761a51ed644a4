import { action, observable } from 'mobx';
import type { CloudRecord } from '../Api/records.ts';

/** The recording that the service makes of the room. */
export class CloudRoomRecorder {
  /** The key of the text that tells why the last command failed. */
  @observable accessor errorText: string | null = null;

  @action resetError() {
    this.errorText = null;
  }

  // Not built yet: the room already tells it what it must know.
  /** On the recorder's own page: the tokens with which it joins the call. */
  readonly signalingToken: string | null = null;
  readonly centrifugeToken: string | null = null;
  readonly status: string = 'idle';

  setCurrentRecord(_record: CloudRecord | null | undefined) {}
  async loadCurrentRecord(_roomId: string, _spaceId: string) {}
}
