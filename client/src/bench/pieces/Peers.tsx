/*
 * Runs a call directly on the media client and shows the peers and their video tiles. BenchCall
 * takes the place of the room store: client events feed its peers, and its getters derive tracks
 * and the current page from them. The component puts that object into the stores context, where
 * components such as ParticipantsAudio get it as their room. There is one call per page load, kept
 * outside React; it is joined first and published to afterwards.
 */
import { action, observable, observableRef, reaction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useEffect, useRef } from 'react';
import { createMediaClient } from '#media-client/createMediaClient.ts';
import type { LocalTrack } from '#media-client/types.ts';
import { ParticipantsAudio } from '#components/Room/ParticipantsAudio/ParticipantsAudio.tsx';
import { videoElementPool } from '#modules/MediaElements/VideoElementPool.ts';
import { CallPeers } from '#modules/Peers/CallPeers.ts';
import type { MediaTrack } from '#modules/Peers/MediaTrack.ts';
import { VideoFitOption } from '#modules/Peers/videoLayerSelector.ts';
import { PeersMedia, type PeersMediaRoom } from '#modules/PeersMedia/PeersMedia.ts';
import { StoresContext, useStores } from '#modules/Root/StoresContext.ts';
import { getSignalingApiBaseUrl } from '#shared/deployment.ts';
import { RoomType } from '#shared/rooms.ts';
import { getQueryParam } from '#shared/urlQueryService.ts';

/**
 * A call without a room: `/bench/Peers?token=<join token>&name=Anna&publish=camera,microphone`. Shows the tiles of the
 * others, six to a page.
 */
class BenchCall implements PeersMediaRoom {
  readonly type = RoomType.Lesson;
  readonly client = createMediaClient({ signalingServerUrl: getSignalingApiBaseUrl(), getStatsInterval: 500 });
  /**
   * Initializers run from top to bottom, so `client` has to stand above. The fields below do not
   * exist yet when CallPeers gets `this`, so its constructor must not read them.
   */
  readonly peers = new CallPeers({ client: this.client, room: this });
  readonly own: LocalTrack[] = [];
  @observable accessor pageNumber = 0;
  @observable accessor isConnectionLost = false;
  @observable accessor tileWidth = 320;
  /** How long the peers took to load, in milliseconds. */
  loadTime = 0;
  /** How often the list of people changed for those who watch it. */
  listChanges = 0;
  /** The speaker that is chosen in this call. */
  @observableRef accessor deviceStore: { currentAudioOutputDeviceId?: string } = {};
  readonly grid;
  readonly peersMedia: PeersMedia;

  constructor() {
    // Inside the getter below, `this` would be the pagination object; the arrow function keeps the
    // call.
    const pageOf = () => this.slotsOnPage;
    this.grid = {
      slots: {
        pagination: {
          paginatedSlotsViewType: null,
          // Worked out at each read, so that whoever observes it follows the page number and the
          // peers. All slots of the page count as small.
          get page() {
            return { allSlots: pageOf(), bigSlots: [], smallSlots: pageOf(), miniSlots: [] };
          },
        },
        forPiP: [],
      },
      pictureInPicture: { isPiPOpen: false },
    };
    // Comes last because it gets the whole call, including the grid made above.
    this.peersMedia = new PeersMedia(this, {});
  }

  get allPeers() {
    return this.peers.all;
  }
  get myPeer() {
    return this.peers.myPeer;
  }
  get roomAudioTracks() {
    return this.peers.participantsWithAudioTracks.flatMap(({ audioTracks }) => audioTracks);
  }
  get roomVideoTracks() {
    return this.peers.participantsWithVideoTracks.flatMap(({ videoTracks }) => videoTracks);
  }
  get slotsOnPage() {
    const others = this.peers.sortedPeers.filter(({ isMe }) => !isMe);
    // A page counts slots, not people, as one person can have several. Page 0 takes slots 0 to 5
    // and page 1 takes 6 to 11; with eight slots page 1 shows two and page 2 none.
    return others.flatMap(({ slots }) => slots.all).slice(this.pageNumber * 6, this.pageNumber * 6 + 6);
  }

  @action turnPage() {
    this.pageNumber += 1;
  }
  @action chooseSpeaker(currentAudioOutputDeviceId: string) {
    // Only the reference is observed, so a new object is needed; a new id inside the old one would
    // go unnoticed.
    this.deviceStore = { currentAudioOutputDeviceId };
  }
  @action setTileWidth(width: number) {
    this.tileWidth = width;
  }

  /**
   * The listeners are in place before the client joins, so that no event of the join is missed.
   * The sync requested at the end leads to the event that loads the peers.
   */
  async join(token: string, name: string) {
    const { observer: events } = this.client;
    events.on('peer-joined', (peer) => this.peers.addPeer(peer));
    events.on('peer-left', (peerId) => this.peers.deletePeer(peerId));
    // A reaction does not fire for its first value, so only later changes are counted.
    reaction(
      () => this.peers.peers,
      () => (this.listChanges += 1),
    );
    events.on('channel-state-synced', () => {
      const start = performance.now();
      this.peers.loadPeers();
      // Measures the synchronous part of loadPeers and is overwritten at each sync. The audio is
      // subscribed afterwards, when the peers are loaded.
      this.loadTime = performance.now() - start;
      this.peersMedia.audioPlayback.subscribePublishers();
    });
    await this.client.join({ token, appData: { name, roleInRoom: 'role_room_user' } });
    await this.client.requestChannelStateSync();
  }

  /**
   * Any label other than "camera" gives a microphone track.
   */
  async publish(label: string) {
    // Three layers of the same picture: 1280×720 scaled down by 4, 2 and 1 gives 320×180, 640×360
    // and the full size, each with up to 2,000,000 bits per second.
    const encodings = [4, 2, 1].map((scaleResolutionDownBy) => ({ scaleResolutionDownBy, maxBitrate: 2_000_000 }));
    const track =
      label === 'camera'
        ? await this.client.createCameraVideoTrack({
            video: { width: 1280, height: 720 },
            encoderConfig: { encodings, preferredCodec: 'vp8' },
          })
        : await this.client.createMicrophoneAudioTrack({ audio: {} });
    this.own.push(track);
    await track.publish();
  }
}

const benchCall = new BenchCall();
// Lets scripts in the page reach what has no button here, such as `chooseSpeaker` and
// `setTileWidth`.
globalThis.benchCall = benchCall;
declare global {
  // Has to be `var`: `let` and `const` would not become properties of `globalThis` for the type
  // checker.
  var benchCall: BenchCall;
}

/**
 * Outlives the component, so that a second mount, as in React's strict mode, does not join again.
 * A start that failed is not repeated either.
 */
let joining: Promise<void> | undefined;
async function start() {
  await benchCall.join(getQueryParam('token') ?? '', getQueryParam('name') ?? 'Anna');
  // Tracks are published one after another. Splitting an empty text gives one empty label, which
  // the filter drops, so without `publish` nothing is sent.
  for (const label of (getQueryParam('publish') ?? '').split(',').filter(Boolean)) await benchCall.publish(label);
}

export default observer(function Peers() {
  const stores = useStores();
  useEffect(() => {
    joining ??= start();
  }, []);

  const { peers, slotsOnPage, myPeer, deviceStore } = benchCall;
  // The call has only part of what the real stores offer, and the cast hides that from the type
  // checker. Components below may read only what is there.
  const callStores = { ...stores, roomStore: benchCall, participantStore: { deviceStore } } as unknown as typeof stores;
  return (
    <StoresContext value={callStores}>
      <p>
        <button onClick={() => myPeer?.toggleRaiseHand()}>Hand</button>
        <button onClick={() => benchCall.turnPage()}>Next page</button>
        <button onClick={() => benchCall.client.leave()}>Leave</button>
      </p>
      <ul>
        {peers.sortedPeers.map(({ peerId, name, isHandRaised }) => (
          <li key={peerId} data-testid="peer">
            {name} {isHandRaised && '✋'}
          </li>
        ))}
      </ul>
      {slotsOnPage.map(({ slotId, peer, videoTrack }) => (
        <figure key={slotId} data-testid={slotId}>
          {videoTrack && <Picture track={videoTrack} width={benchCall.tileWidth} />}
          <figcaption>{peer.name}</figcaption>
        </figure>
      ))}
      <ParticipantsAudio />
    </StoresContext>
  );
});

const Picture = observer(function Picture({ track, width }: { track: MediaTrack; width: number }) {
  const holder = useRef<HTMLDivElement>(null);
  useEffect(() => {
    const key = `bench-${track.track.id}`;
    const video = videoElementPool.acquireMedia(key, track.track);
    holder.current?.append(video);
    video.play().catch(() => {});
    void track.unmute();
    return () => videoElementPool.releaseMedia(key);
  }, [track]);

  // Apart from the effect above, so that a new width adjusts the video without taking the element
  // out and putting it back. A width of 320 asks for a height of 180.
  useEffect(() => {
    const targetHeight = Math.round((width * 9) / 16);
    track.videoLayerController?.adjustVideoToParams({
      targetWidth: width,
      targetHeight,
      videoFitOption: VideoFitOption.Auto,
    });
  }, [track, width]);

  return <div ref={holder} style={{ width, height: (width * 9) / 16, overflow: 'hidden' }} />;
});
