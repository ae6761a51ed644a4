/*
 * Adds to Peer what only the local participant does: writing its own application data and reacting
 * to bus events that concern it. The setters pass attributes to the inherited application data
 * store, and the getters of Peer show them once the store has them in `data`, which can lag behind
 * the request. Network quality goes the same way, but only when the encoded report differs from
 * the last one sent. The object registers on the event bus in its constructor and stays there
 * until reset.
 */
import { compareStructural } from 'mobx';
import type { MediaPeer } from '#media-client/types.ts';
import { t } from '#locales/i18n.ts';
import { showInfoToast } from '#ui-kit/toasts.tsx';
import { eventBus, subscribe, type BusEvent } from '../Bus/eventBus.ts';
import { RoomEvent } from '../Realtime/roomEvents.ts';
import { CallEvent } from '#shared/busEvents.ts';
import { TrackLabel } from '#shared/media.ts';
import type { VideoTransform } from '#shared/page.ts';
import { logger } from '../Telemetry/logger.ts';
import { Peer, type PeerParams } from './Peer.ts';
import {
  OutboundConnectionQuality,
  type PeerAppData,
  type RemoteControlRole,
  type RemoteDrawingRole,
} from './peerAppData.ts';
import {
  encodeNetworkQuality,
  isNetworkQualityEnabled,
  toOutboundConnectionQuality,
  type NetworkQualityState,
} from './peerNetworkQuality.ts';

/** The local participant, who alone changes what the others are told of it. */
export class MyPeer extends Peer {
  readonly enginePeer: MediaPeer;
  /** Null after a failure: the next report is sent whatever it says. */
  sentNetworkQuality: Pick<PeerAppData, 'nq' | 'outboundConnectionQuality'> | null;

  constructor(params: PeerParams) {
    super(params);
    this.enginePeer = params.sdkPeer;
    // An absent quality counts as Good, so a first report that says Good with the same `nq` is no
    // news and is not sent.
    const { nq, outboundConnectionQuality = OutboundConnectionQuality.Good } = this.appData;
    this.sentNetworkQuality = { nq, outboundConnectionQuality };
    eventBus.register(this);
    // Needs the record set above to compare with. It is not awaited, since a constructor cannot
    // wait.
    void this.setNetworkQuality(params.client.networkQuality);
  }

  /** The name is the participant's own choice again, whatever a moderator called it before. */
  setName(name: string) {
    return this.appDataStore.setAttributes({ name, isChangeNameInCall: false, originalName: undefined });
  }

  setImage(image: string | null) {
    return this.appDataStore.setAttribute('image', image);
  }

  setTransformParams(transformParams: VideoTransform) {
    return this.appDataStore.setAttribute('transformParams', transformParams);
  }

  setIsNoMic(isNoMic: boolean) {
    return this.appDataStore.setAttribute('isNoMic', isNoMic);
  }

  setIsNoCam(isNoCam: boolean) {
    return this.appDataStore.setAttribute('isNoCam', isNoCam);
  }

  setDevicesState({ isNoCam, isNoMic }: { isNoCam: boolean; isNoMic: boolean }) {
    return this.appDataStore.setAttributes({ isNoCam, isNoMic });
  }

  setIsHandRaised(isHandRaised: boolean) {
    // Both attributes change together because `isHandRaised` in Peer is true when either is set; a
    // time left behind would keep the hand up.
    return this.appDataStore.setAttributes({ isHandRaised, handRaisedAt: isHandRaised ? Date.now() : null });
  }

  /** Asks once for the opposite of what is shown, however often it is pressed until then. */
  async toggleRaiseHand() {
    const { data, latest } = this.appDataStore;
    // `latest` already holds what was asked for, `data` what is shown. While they differ a change
    // is under way and the press is dropped. Boolean makes a missing value equal to false.
    const isOnItsWay = Boolean(latest.isHandRaised) !== Boolean(data.isHandRaised);
    if (!isOnItsWay) await this.setIsHandRaised(!data.isHandRaised);
  }

  setRemoteDrawingRole(role: RemoteDrawingRole) {
    return this.appDataStore.setAttribute('remoteDrawingRole', role);
  }

  setRemoteControlRole(role: RemoteControlRole) {
    return this.appDataStore.setAttribute('remoteControlRole', role);
  }

  /** Tells the others how this participant's connection is, when that is news to them. */
  async setNetworkQuality(state: NetworkQualityState) {
    if (!isNetworkQualityEnabled()) return;

    const quality = {
      nq: encodeNetworkQuality(state),
      outboundConnectionQuality: toOutboundConnectionQuality(state),
    };
    if (compareStructural(quality, this.sentNetworkQuality)) return;
    // Recorded before the await, so an equal report that comes meanwhile is not sent twice.
    this.sentNetworkQuality = quality;
    const isSent = await this.appDataStore.setAttributes(quality);
    // Compared by identity: if another report has taken the place of this one during the sending,
    // its record stands.
    if (!isSent && this.sentNetworkQuality === quality) this.sentNetworkQuality = null;
  }

  getMicrophoneProducersSnapshot(storeMicrophoneProducerId?: string) {
    const microphones = this.enginePeer.producers.filter(({ label }) => label === TrackLabel.Microphone);
    return {
      microphoneProducersCount: microphones.length,
      microphoneProducerIds: microphones.map(({ id }) => id),
      storeMicrophoneProducerId,
    };
  }

  checkMicrophoneProducers(caseName: string, storeMicrophoneProducerId?: string) {
    const snapshot = this.getMicrophoneProducersSnapshot(storeMicrophoneProducerId);
    // Only writes a warning; the surplus producers are left running.
    if (snapshot.microphoneProducersCount <= 1) return;
    logger.warn('Microphone: multiple producers detected', { ...snapshot, case: caseName });
  }

  @subscribe(CallEvent.PeerNameChanged)
  handlePeerNameChanged({ payload }: BusEvent<typeof CallEvent.PeerNameChanged>) {
    // setName clears the flag, so renaming oneself shows no notice.
    if (!payload.isMe || !payload.isChangeNameInCall) return;
    showInfoToast(t('participantRename.notification', { to: payload.name }), { toastId: 'renameToast' });
  }

  @subscribe(RoomEvent.UpdateRoomSettings)
  handleUpdateRoomSettings({ payload }: BusEvent<typeof RoomEvent.UpdateRoomSettings>) {
    // Only an explicit false counts: settings that come without this field leave the hand up.
    if (payload.room.isHandRaisingAllowed === false && this.isHandRaised) void this.setIsHandRaised(false);
  }

  /**
   * The base class drops the media listeners and tracks but knows nothing of the bus. Without the
   * second step the bus would go on calling a participant who has left.
   */
  override reset() {
    super.reset();
    eventBus.unregister(this);
  }
}
