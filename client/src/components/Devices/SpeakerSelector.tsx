/*
 * Lets the person choose where sound is played and try it with a short test. The choice is kept in
 * the device store, and the test button plays through a hidden audio element of its own, which is
 * moved to the chosen output just before it plays. Safari gets only the system's speaker in the
 * list and no change of output.
 */
import Play from 'lucide-react/icons/play';
import { observer } from 'mobx-react-lite';
import { useRef } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { SYSTEM_DEVICE_ID } from '#modules/Devices/Device.ts';
import { Sounds } from '#modules/PeersMedia/sounds.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { isSafari } from '#shared/clientInfo.ts';
import { isMobileDevice } from '#shared/deviceDetector.ts';
import { logger } from '#modules/Telemetry/logger.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { Select } from '#ui-kit/components/Select.tsx';
import type { DeviceSelectorProps } from './DeviceSelect.tsx';
import { toOptions } from './useDeviceSelector.ts';

/** The speakers, and a sound to try them. */
export const SpeakerSelector = observer((props: DeviceSelectorProps) => {
  const { t } = useTranslation();
  const { deviceStore, peer } = useStores().participantStore;
  const { isDevicesLoaded, usedAudioOutputDeviceId } = deviceStore;
  const sound = useRef<HTMLAudioElement>(null);

  const speakers = isDevicesLoaded ? deviceStore.availableAudioOutputDevices : [];
  // Safari plays everything on the system's own.
  const options = toOptions(isSafari() ? speakers.filter(isSystemSpeaker) : speakers);
  // True only once loading is done, so that the placeholder for no devices doesn't flash up while
  // the list is still on its way.
  const isEmpty = isDevicesLoaded && !options.length;

  return (
    <>
      <Select
        {...props}
        id="audio-output"
        label={t('common.audioOutput')}
        data-stats={peer ? 'ui_room_devices_audiooutput_select' : 'ui_room_audiooutput_select'}
        options={options}
        value={options.find(({ value }) => value === (usedAudioOutputDeviceId ?? '')) ?? null}
        onChange={({ value }) => deviceStore.setCurrentAudioOutputDevice(value)}
        isDisabled={!options.length}
        isLoading={!isDevicesLoaded}
        {...(isEmpty && { placeholder: t('deviceSettings.noMic') })}
        afterSelectElement={
          <IconButton
            id="speaker-test"
            data-stats="ui_room_speakers_test"
            size="large"
            icon={<Icon of={Play} />}
            tooltip={t('deviceSettings.testSound')}
            onClick={() => void playTestSound(sound.current!, usedAudioOutputDeviceId ?? '')}
          />
        }
      />
      <audio ref={sound} id="test-audio" src={Sounds.RaiseHand} hidden>
        <track kind="captions" />
      </audio>
    </>
  );
});

/**
 * A speaker without an id counts as the system's own too.
 */
const isSystemSpeaker = ({ deviceId }: { deviceId: string }) => !deviceId || deviceId === SYSTEM_DEVICE_ID;

/**
 * Both steps catch their own errors, so a press on the test button never ends in an unhandled
 * rejection.
 */
async function playTestSound(sound: HTMLAudioElement, sinkId: string) {
  // Starts from the beginning, also when the last test is still playing.
  sound.currentTime = 0;
  // The output last set is remembered on the element itself, so repeated tests of one speaker
  // don't set it again. Mobile devices and Safari skip the change and play on the output they
  // have.
  if ((sound.dataset.sinkId ?? '') !== sinkId && !isMobileDevice && !isSafari()) {
    try {
      await sound.setSinkId(sinkId);
      // Noted only after the change has worked. If it fails, the old value stays and the next
      // press tries again.
      sound.dataset.sinkId = sinkId;
    } catch (error) {
      logger.warn('SpeakerSelector sink change error', { sinkId, error });
    }
  }
  // Reached even when the output couldn't be changed: the sound is then played on the element's
  // previous one.
  try {
    await sound.play();
  } catch (error) {
    logger.warn('SpeakerSelector test sound play error', { error });
  }
}
