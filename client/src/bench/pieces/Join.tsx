/*
 * Prepares a room after authentication and leaves the rest to two buttons, with the state, the
 * peers' names and the videos shown as plain elements. The markup reads the room store and so
 * follows the call by itself. Each video is put on the page by an effect, in an element from the
 * shared pool.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useRef } from 'react';
import { ParticipantsAudio } from '#components/Room/ParticipantsAudio/ParticipantsAudio.tsx';
import { videoElementPool } from '#modules/MediaElements/VideoElementPool.ts';
import type { MediaTrack } from '#modules/Peers/MediaTrack.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { getQueryParam } from '#shared/urlQueryService.ts';

/**
 * The way into a call without the screens around it: `/bench/Join?room=demo&participantName=Anna`. With `devices`, camera
 * and microphone are on from the start.
 */
export default observer(function Join() {
  const { authStore, roomStore, participantStore, uiStore } = useStores();
  const { isAuthenticated } = authStore;
  const { roomCall, waitingRoom } = roomStore;

  useEffect(() => {
    if (!isAuthenticated) return;
    const areDevicesOn = getQueryParam('devices') !== null;
    // Stored before the room is prepared, because Join can be pressed as soon as the room info is
    // there.
    participantStore.deviceStore.setShouldEnableCameraAfterJoin(areDevicesOn);
    participantStore.deviceStore.setShouldEnableMicrophoneAfterJoin(areDevicesOn);
    void roomStore.prepareToJoinCall(getQueryParam('room') ?? 'demo');
  }, [isAuthenticated, roomStore, participantStore]);

  // An error replaces the whole page. The check comes after the hooks, whose number must not
  // change between renders.
  if (uiStore.hasPageError) return <h1>{uiStore.errorPageData.error}</h1>;
  return (
    <>
      <h1>{roomStore.name}</h1>
      <p>
        <button
          disabled={!roomStore.isInitialRoomInfoFetched}
          onClick={() => roomStore.joinCall(participantStore.participantInfo)}
        >
          Join
        </button>
        <button onClick={() => roomStore.leave()}>Leave</button>
      </p>
      <p data-testid="state">
        {roomCall?.isJoinedCall ? 'joined' : 'outside'}
        {waitingRoom.hasUsernameToJoinRoom && waitingRoom.isJoinApprovalNeeded && ', waiting'}
      </p>
      <ul>
        {roomStore.sortedPeers.map(({ peerId, name }) => (
          <li key={peerId} data-testid="peer">
            {name}
          </li>
        ))}
      </ul>
      {roomStore.roomVideoTracks.map((track) => (
        <Picture key={track.track.id} track={track} />
      ))}
      <ParticipantsAudio />
    </>
  );
});

/**
 * React owns only the empty div. The video inside belongs to the pool and is put in by hand, so
 * React neither creates nor removes it.
 */
const Picture = observer(function Picture({ track }: { track: MediaTrack }) {
  const holder = useRef<HTMLDivElement>(null);
  useEffect(() => {
    // The element is given back under the same key, so the effect keeps it. The prefix sets it
    // apart from keys that others form from the same track.
    const key = `join-${track.track.id}`;
    const video = videoElementPool.acquireMedia(key, track.track);
    holder.current?.append(video);
    // The promise rejects when the browser refuses to play or the playback is interrupted; without
    // the catch that would be an unhandled rejection.
    video.play().catch(() => {});
    void track.unmute();
    // Runs before another track is shown as well as on unmount, so that each acquired element is
    // released.
    return () => videoElementPool.releaseMedia(key);
  }, [track]);
  return <div ref={holder} style={{ width: 320, height: 180, overflow: 'hidden' }} />;
});
