/*
 * Lets somebody choose camera, microphone and speaker, look at the camera's picture and watch the
 * microphone's level. Lists, choices and errors live in the device store; the page renders them
 * and calls the store's methods. Detection starts on mount without waiting for a session, while
 * the room is prepared after authentication. The preview button stays disabled until the room's
 * type is known.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useRef } from 'react';
import type { Device } from '#modules/Devices/Device.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { AudioLevel } from '#shared/media.ts';

/** The devices of this computer, a look through the camera and the level of the microphone, at the door of a room. */
export default observer(function Devices() {
  const { authStore, participantStore, roomStore } = useStores();
  const { isAuthenticated } = authStore;
  const { deviceStore, cameraPreviewTrack } = participantStore;
  // A stream can be given to a video only through its `srcObject` property, which has no HTML
  // attribute, so an effect sets it by way of this ref.
  const picture = useRef<HTMLVideoElement>(null);

  // `void` turns the promise into undefined; React would take a returned value for the cleanup.
  useEffect(() => void deviceStore.detectDevices(), [deviceStore]);
  useEffect(() => {
    // The kind of room decides how large the picture is.
    if (isAuthenticated) void roomStore.prepareToJoinCall('demo');
  }, [isAuthenticated, roomStore]);
  useEffect(() => {
    const capture = cameraPreviewTrack?.mediaStreamTrack;
    // The element plays streams, not single tracks, so the track gets a stream of its own. Without
    // a track, null removes the last picture.
    if (picture.current) picture.current.srcObject = capture ? new MediaStream([capture]) : null;
  }, [cameraPreviewTrack]);

  // Joined by commas below, with the unset ones left out: a microphone error alone shows just its
  // own text.
  const { cameraError, microphoneError, detectDevicesError } = deviceStore;
  return (
    <>
      <Choice
        name="Camera"
        devices={deviceStore.availableVideoDevices}
        chosenId={deviceStore.currentVideoDeviceId}
        onChoose={deviceStore.setCurrentVideoDevice}
      />
      <Choice
        name="Microphone"
        devices={deviceStore.availableAudioDevices}
        chosenId={deviceStore.currentAudioDeviceId}
        onChoose={deviceStore.setCurrentAudioDevice}
      />
      <Choice
        name="Speaker"
        devices={deviceStore.availableAudioOutputDevices}
        chosenId={deviceStore.currentAudioOutputDeviceId}
        onChoose={deviceStore.setCurrentAudioOutputDevice}
      />
      <p>
        <button disabled={!roomStore.type} onClick={() => participantStore.toggleCameraPreview()}>
          Preview
        </button>
        <button onClick={() => deviceStore.watchMicAudioLevel()}>Listen</button>
        <button onClick={() => deviceStore.unWatchMicAudioLevel()}>Stop listening</button>
      </p>
      <meter aria-label="Level" max={AudioLevel.MAX} value={deviceStore.microphoneAudioLevel} />
      <p role="alert">{[cameraError, microphoneError, detectDevicesError].filter(Boolean).join(', ')}</p>
      <video ref={picture} width={320} autoPlay muted playsInline />
    </>
  );
});

interface ChoiceProps {
  name: string;
  devices: readonly Device[];
  chosenId?: string;
  /**
   * The store's methods come here without their object, so they must not rely on the caller for
   * `this`.
   */
  onChoose: (deviceId: string) => unknown;
}

/**
 * The select shows what the store holds, so a choice stays visible only if `onChoose` leads to a
 * new `chosenId`. The empty default keeps the select controlled by React while nothing is chosen
 * yet.
 */
function Choice({ name, devices, chosenId = '', onChoose }: ChoiceProps) {
  return (
    <p>
      <label>
        {name}{' '}
        <select value={chosenId} onChange={({ target }) => onChoose(target.value)}>
          {devices.map(({ deviceId, label }) => (
            <option key={deviceId} value={deviceId}>
              {label}
            </option>
          ))}
        </select>
      </label>
    </p>
  );
}
