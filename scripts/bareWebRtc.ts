/* oxlint-disable unicorn/require-post-message-target-origin -- the channel has none */
// Both run in pages of one origin: what the browser alone needs to bring a camera from one to the other.

interface Message {
  /**
   * The fields are tested one by one. After the last candidate the browser reports null, which
   * goes out as a message without a value and is passed over on the other side.
   */
  isCall?: boolean;
  description?: RTCSessionDescriptionInit;
  candidate?: RTCIceCandidateInit;
}

/** Sends camera and microphone to whoever calls. */
export async function offerCamera() {
  // The camera is opened before anybody can call, so its start-up does not count in the time that
  // the caller measures.
  const stream = await navigator.mediaDevices.getUserMedia({ video: true, audio: true });
  const line = new BroadcastChannel('bare');
  let connection: RTCPeerConnection | undefined;
  line.addEventListener('message', async ({ data }: MessageEvent<Message>) => {
    if (data.isCall) {
      // One caller at a time: a new call ends the connection of the one before.
      connection?.close();
      connection = new RTCPeerConnection();
      connection.addEventListener('icecandidate', ({ candidate }) =>
        line.postMessage({ candidate: candidate?.toJSON() }),
      );
      // The tracks come before the description, because the offer tells only of tracks that have
      // been added by then.
      for (const track of stream.getTracks()) connection.addTrack(track, stream);
      await connection.setLocalDescription();
      line.postMessage({ description: connection.localDescription!.toJSON() });
    }
    // A channel does not deliver to its own sender, so this is the caller's answer and not the
    // offer from above.
    if (data.description) await connection?.setRemoteDescription(data.description);
    if (data.candidate) await connection?.addIceCandidate(data.candidate);
  });
}

/** How long the first picture takes, in milliseconds. */
export async function waitForCamera() {
  const start = performance.now();
  const line = new BroadcastChannel('bare');
  const connection = new RTCPeerConnection();
  // Muted, because browsers may refuse to start a video with sound that nobody has clicked.
  const video = Object.assign(document.createElement('video'), { muted: true, autoplay: true });
  document.body.append(video);
  connection.addEventListener('track', ({ track, streams }) => {
    if (track.kind === 'video') video.srcObject = streams[0]!;
  });
  connection.addEventListener('icecandidate', ({ candidate }) => line.postMessage({ candidate: candidate?.toJSON() }));
  line.addEventListener('message', async ({ data }: MessageEvent<Message>) => {
    if (data.description) {
      // The order decides: with the offer already set, `setLocalDescription` without an argument
      // makes an answer. A candidate may arrive meanwhile; the connection queues its operations,
      // so it is added after the offer.
      await connection.setRemoteDescription(data.description);
      await connection.setLocalDescription();
      line.postMessage({ description: connection.localDescription!.toJSON() });
    }
    if (data.candidate) await connection.addIceCandidate(data.candidate);
  });
  // Comes last, once both the channel and the connection are listened to, as the offer may follow
  // at once.
  line.postMessage({ isCall: true });
  // The width is 0 until the video knows the size of its picture. It is looked at once a frame, so
  // the result is exact to about one frame.
  while (!video.videoWidth) await new Promise(requestAnimationFrame);
  const time = performance.now() - start;
  connection.close();
  line.close();
  video.remove();
  return time;
}
