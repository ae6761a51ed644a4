import { action, observableStruct } from 'mobx';
import type { AppData, MediaClient } from '#media-client/types.ts';
import { eventBus } from '../Bus/eventBus.ts';
import { CallEvent } from '#shared/busEvents.ts';
import { readFromOthers } from '#shared/schemas.ts';
import { logger } from '../Telemetry/logger.ts';
import { peerAppDataSchema } from '../OutsideData/peerAppData.ts';
import type { PeerAppData } from './peerAppData.ts';

/**
 * The application data of one peer. Only the own peer's store writes: what it sends comes back through `update`, like
 * everybody else's data.
 */
export class PeerAppDataStore {
  @observableStruct accessor data: PeerAppData;
  /** What was sent and has not come back: every write carries the whole record, so the next one must hold it too. */
  private unconfirmed: Write[] = [];

  constructor(
    readonly peerId: string,
    readonly client: MediaClient,
    appData: AppData,
  ) {
    this.data = readAppData(appData);
  }

  /** The record as it will be once everything sent has come back. */
  get latest(): PeerAppData {
    return Object.assign({}, this.data, ...this.unconfirmed.map(({ fields }) => fields)) as PeerAppData;
  }

  /** Takes the record that the service distributes, and tells the bus what it changes for others. */
  @action
  update(record: AppData) {
    const appData = readAppData(record);
    this.unconfirmed = this.unconfirmed.filter(({ isAccepted }) => !isAccepted);
    this.handleNameChange(appData);
    this.handleOutOfScreenChange(appData);
    this.handleRoleChange(appData);
    this.data = appData;
  }

  /** Answers whether the service took the change. */
  async setAttributes(fields: PeerAppData): Promise<boolean> {
    const write: Write = { fields, isAccepted: false };
    this.unconfirmed.push(write);
    try {
      await this.client.updateAppData(this.latest);
      write.isAccepted = true;
      return true;
    } catch (error) {
      this.unconfirmed = this.unconfirmed.filter((other) => other !== write);
      logger.error('RoomCall: Failed to update app data', { case: 'setAttributes', error });
      return false;
    }
  }

  /** Sends nothing when the field holds the value already. */
  async setAttribute<Name extends keyof PeerAppData>(name: Name, value: PeerAppData[Name]) {
    if (this.latest[name] !== value) await this.setAttributes({ [name]: value });
  }

  handleNameChange({ name, originalName, isChangeNameInCall = false }: PeerAppData) {
    if (name === this.data.name) return;
    const isMe = this.peerId === this.client.id;
    eventBus.post(CallEvent.PeerNameChanged, { isMe, name, originalName, isChangeNameInCall });
  }

  handleOutOfScreenChange({ isOutOfScreen }: PeerAppData) {
    if (isOutOfScreen === this.data.isOutOfScreen) return;
    eventBus.post(CallEvent.OutOfScreen, { peerId: this.peerId, isOutOfScreen });
  }

  handleRoleChange({ roleInRoom }: PeerAppData) {
    if (roleInRoom === this.data.roleInRoom) return;
    eventBus.post(CallEvent.PeerRoleChanged, { peerId: this.peerId });
  }
}

const readAppData = (record: AppData): PeerAppData =>
  readFromOthers('participant data', peerAppDataSchema, record) ?? {};

interface Write {
  fields: PeerAppData;
  /** The service has it, so that every record that comes from now on contains it or something newer. */
  isAccepted: boolean;
}
