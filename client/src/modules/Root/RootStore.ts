/*
 * Builds the stores of the page in one object and exports that object, so importing the module is
 * what creates them. Field initialisers run from top to bottom, and several stores get `this`
 * while the fields below are still undefined. Such a store may keep the reference and read later
 * members once the root is built. `getStores` gives the finished stores as a plain record.
 */
import { pelQuintApiClient } from '../Api/PelQuintApiClient.ts';
import { AuthStore } from '../Auth/AuthStore.ts';
import { CallStore } from '../Calls/CallStore.ts';
import { AudioLevelWatcherStore } from '../Devices/AudioLevelWatcherStore.ts';
import { EventStore } from '../Event/EventStore.ts';
import { FeatureStore } from '../Features/FeatureStore.ts';
import { OAuth2ClientStore } from '../Integrations/OAuth2ClientStore.ts';
import { WebHookStore } from '../Integrations/WebHookStore.ts';
import { NetworkQualityStore } from '../NetworkQuality/NetworkQualityStore.ts';
import { ParticipantStore } from '../Participant/ParticipantStore.ts';
import { PaymentStore } from '../Payment/PaymentStore.ts';
import { RecordStore } from '../Record/RecordStore.ts';
import { RoomStore } from '../Room/RoomStore.ts';
import { SpaceStore } from '../Space/SpaceStore.ts';
import { CarrotQuest } from '../Telemetry/CarrotQuest.ts';
import { Metrics } from '../Telemetry/Metrics.ts';
import { pelQuintAnalyticsApiClient } from '../Telemetry/PelQuintAnalyticsApiClient.ts';
import { UiStore } from '../Ui/UiStore.ts';
import { UserStore } from '../User/UserStore.ts';

/**
 * The application root: makes every long-lived store once and wires them. The members stand in the order in which they
 * are built, and a store may read only the ones above it while it is being built.
 */
export class RootStore {
  readonly pelQuintApiClient = pelQuintApiClient;
  /**
   * Gets the root when just `pelQuintApiClient` is set, so its constructor can read no other
   * store.
   */
  readonly authStore = new AuthStore(this);
  readonly paymentStore = new PaymentStore();
  readonly callStore = new CallStore();
  readonly featureStore = new FeatureStore();
  readonly audioLevelWatcherStore = new AudioLevelWatcherStore();
  readonly userStore = new UserStore(this.authStore);
  readonly metrics = new Metrics(this);
  /**
   * Takes `metrics` itself and not the root, so it has to stay below that field.
   */
  readonly spaceStore = new SpaceStore(this.metrics);
  readonly recordStore = new RecordStore(pelQuintApiClient.record);
  readonly oauth2Client = new OAuth2ClientStore(pelQuintApiClient.space.oauth2client);
  readonly webHook = new WebHookStore(pelQuintApiClient.space.webhook);
  readonly eventStore = new EventStore(this);
  readonly participantStore: ParticipantStore = new ParticipantStore(this);
  readonly roomStore: RoomStore = new RoomStore(this);
  readonly networkQualityStore = new NetworkQualityStore(this);
  readonly uiStore: UiStore = new UiStore(this);
  readonly pelQuintAnalyticsApiClient = pelQuintAnalyticsApiClient;
  /**
   * Both stores are read at this point; placed above either of them, this line would pass
   * undefined.
   */
  readonly carrotQuest = new CarrotQuest(this.userStore, this.paymentStore);

  /** The stores that screens get from `useStores`. */
  getStores() {
    // Some names differ from the fields: `oauth2Client` becomes `oauth2ClientStore` and `webHook`
    // becomes `webHookStore`. Members left out, such as `metrics`, can be reached through
    // `rootStore`.
    return {
      rootStore: this,
      participantStore: this.participantStore,
      roomStore: this.roomStore,
      authStore: this.authStore,
      userStore: this.userStore,
      spaceStore: this.spaceStore,
      uiStore: this.uiStore,
      recordStore: this.recordStore,
      paymentStore: this.paymentStore,
      callStore: this.callStore,
      featureStore: this.featureStore,
      oauth2ClientStore: this.oauth2Client,
      webHookStore: this.webHook,
      audioLevelWatcherStore: this.audioLevelWatcherStore,
      eventStore: this.eventStore,
      networkQualityStore: this.networkQualityStore,
    };
  }
}

/**
 * Made at the first import and shared by later importers, since a module runs once.
 */
export const rootStore = new RootStore();
