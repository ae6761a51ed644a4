/*
 * Holds two independent groups of observable settings. `setAll` fills the first from an
 * application record, and `setHostFlags` fills the second from display flags, with `hostDefaults`
 * behind it. Neither touches the other's fields, so `displayHeader` and `showHeader` can differ.
 * `authMode` is derived from three access flags of the first group and follows them by itself.
 */
import { action, computed, observable, observableShallow } from 'mobx';
import type { AppSettingsRecord, TransportEndpointRecord } from './records.ts';

/** The ways into a chat of its own page, by what the application allows. */
export const AuthMode = {
  Mode1: 'mode1',
  Mode2: 'mode2',
  Mode3: 'mode3',
  Mode4: 'mode4',
  Mode5: 'mode5',
  Mode6: 'mode6',
  Mode7: 'mode7',
  Mode8: 'mode8',
} as const;
export type AuthMode = (typeof AuthMode)[keyof typeof AuthMode];

/** Settings of the chat application, and what the client wants to see of it. */
export class ChatAppSettings {
  @observable accessor createChannelAllowed = false;
  @observable accessor accessUnregisteredUsers = false;
  @observable accessor accessChatGuest = false;
  @observable accessor accessRegister = false;
  @observable accessor displayDirect = false;
  @observable accessor displayUserList = false;
  @observable accessor displayChannelList = false;
  @observable accessor displaySystemMessages = false;
  @observable accessor displayHeader = false;
  @observable accessor displayFooter = false;
  @observable accessor socketUrl = '';
  @observableShallow accessor socketTransportEndpoints: TransportEndpointRecord[] = [];
  @observable accessor socketEmulationEndpoint = '';

  /**
   * These initial values are read when an instance is built, so `hostDefaults` may stand below the
   * class, but no instance can be made before the module has run that far.
   */
  @observable accessor showCloseButton = hostDefaults.showCloseButton;
  @observable accessor showHeader = hostDefaults.showHeader;
  @observable accessor showMessageInput = hostDefaults.showMessageInput;
  @observable accessor showOpenInPopupButton = hostDefaults.showOpenInPopupButton;
  @observable accessor showPolls = hostDefaults.showPolls;
  @observable accessor showImagesPreview = hostDefaults.showImagesPreview;
  /** In bytes; larger pictures are shown as files. */
  @observable accessor previewImageMaxSize = hostDefaults.previewImageMaxSize;

  @computed get authMode(): AuthMode {
    const { accessRegister, accessUnregisteredUsers, accessChatGuest } = this;
    // Each flag is one binary digit, which gives 0 to 7. With register and guest on and
    // unregistered off, 4 + 0 + 1 = 5 picks the sixth entry, `mode6`; all off gives `mode1`. The
    // entries of `AuthMode` must therefore keep their order.
    const index = Number(accessRegister) * 4 + Number(accessUnregisteredUsers) * 2 + Number(accessChatGuest);
    return Object.values(AuthMode)[index]!;
  }

  /**
   * Replaces the whole group: a field that the record lacks is reset, not kept from the call
   * before.
   */
  @action setAll(record: AppSettingsRecord) {
    this.createChannelAllowed = record.createChannelAllowed ?? false;
    this.accessUnregisteredUsers = record.accessUnregisteredUsers ?? false;
    this.accessChatGuest = record.accessChatGuest ?? false;
    this.accessRegister = record.accessRegister ?? false;
    this.displayDirect = record.displayDirect ?? false;
    this.displayUserList = record.displayUserList ?? false;
    this.displayChannelList = record.displayChannelList ?? false;
    this.displaySystemMessages = record.displaySystemMessages ?? false;
    this.displayHeader = record.displayHeader ?? false;
    this.displayFooter = record.displayFooter ?? false;
    this.socketUrl = record.socketUrl ?? '';
    this.socketTransportEndpoints = record.socketTransportEndpoints ?? [];
    this.socketEmulationEndpoint = record.socketEmulationEndpoint ?? '';
  }

  /** Takes the given display flags over; a flag without a value falls back to its default. */
  @action setHostFlags(flags: Partial<HostFlags>) {
    // Walks the defaults, not the given flags, so unknown names are ignored. `??` keeps an
    // explicit `false` or 0.
    for (const [name, byDefault] of Object.entries(hostDefaults)) {
      Object.assign(this, { [name]: flags[name as keyof HostFlags] ?? byDefault });
    }
  }
}

/**
 * The keys must match the field names of the class, since `setHostFlags` assigns by name.
 */
const hostDefaults = {
  showCloseButton: true,
  showHeader: true,
  showMessageInput: true,
  showOpenInPopupButton: false,
  showPolls: true,
  showImagesPreview: true,
  previewImageMaxSize: 10 * 1024 * 1024,
};
export type HostFlags = typeof hostDefaults;
