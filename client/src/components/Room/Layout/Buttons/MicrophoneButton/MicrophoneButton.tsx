/*
 * Draws the toolbar control for a person's own microphone and ties it to the push-to-talk key. The
 * outer component waits for a peer; the inner one takes icon, tooltip, disabled state and toggle
 * from useMicrophoneButtonBag and gives that one toggle to the click, the device menu and
 * usePushToTalk. PushToTalkHotkey reports back with a single flag: a press runs the toggle, the
 * end of a long hold turns the sound off. Whether the microphone is on, or still opening, is read
 * from participantStore in both paths, so button and key work on the same state.
 */
import { when } from 'mobx';
import { observer } from 'mobx-react-lite';
import { type CSSProperties, useEffect, useEffectEvent, useRef } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { hotkeysManager } from '#modules/Hotkeys/HotkeysManager.ts';
import type { MyPeer } from '#modules/Peers/MyPeer.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { deviceDetector } from '#shared/deviceDetector.ts';
import { TrackToggleSource } from '#shared/media.ts';
import { logger } from '#modules/Telemetry/logger.ts';
import { ToolbarDropDownButton } from '#ui-kit/components/ToolbarButtons.tsx';
import { colors } from '#ui-kit/palettes.ts';
import { MicrophoneButtonLevel } from '../../../../Devices/MicrophoneButtonLevel.tsx';
import { useMicrophoneButtonBag } from '../../../../UsersList/ParticipantCard/useMicrophoneButtonBag.ts';
import type { DeviceToolbarButtonProps } from '../CameraButton/CameraButton.tsx';
import { MicMenu } from './MicMenu.tsx';
import { PushToTalkHotkey } from './PushToTalkHotkey.ts';

/** The own microphone during a call. The space bar does the same, or lets the person talk while it is held. */
export const MicrophoneButton = observer((props: DeviceToolbarButtonProps) => {
  // Without a peer nothing is mounted, so the hooks of ButtonOfPeer, the key's registration among
  // them, run only while there is one.
  const { peer } = useStores().participantStore;
  return peer && <ButtonOfPeer {...props} peer={peer} />;
});

const ButtonOfPeer = observer(
  ({ peer, withOutMenu = false, ...buttonProps }: DeviceToolbarButtonProps & { peer: MyPeer }) => {
    const { t } = useTranslation();
    const { participantStore } = useStores();
    const { deviceStore, isAudioDisabled, isEnableAudioLock } = participantStore;
    const { hasMicrophonePermission } = peer;
    const { icon, isDisabled, onMicrophoneToggle, tooltip } = useMicrophoneButtonBag(peer);
    usePushToTalk(() => onMicrophoneToggle(undefined, TrackToggleSource.Hotkey));

    // The microphone of somebody who comes in with it on is just being opened: only a permission that is missing ends it.
    useEffect(() => {
      // This runs on mount as well: a button that appears without the permission turns the sound
      // off at once.
      if (!hasMicrophonePermission) void participantStore.disableAudio(TrackToggleSource.PermissionLost);
    }, [hasMicrophonePermission, participantStore]);

    // As an effect event it reads the newest device list and permission without being a
    // dependency, so a log line is tied to the button becoming disabled and not to a change of
    // devices.
    const logDisabled = useEffectEvent(() => {
      const { availableAudioDevices, microphoneError: lastError } = deviceStore;
      if (lastError) return;
      const context = {
        hasPermission: hasMicrophonePermission,
        lastError,
        devicesNumber: availableAudioDevices.length,
      };
      logger.info('Microphone button disabled', context);
    });
    useEffect(() => {
      if (isDisabled) logDisabled();
    }, [isDisabled]);

    // One microphone leaves nothing to choose: a length of 1 gives no menu, 2 does.
    const hasMenu = !withOutMenu && !deviceDetector.isMobileDevice && deviceStore.availableAudioDevices.length > 1;
    return (
      <ToolbarDropDownButton
        id="Microphone"
        wrapperId="microphone-button-container"
        data-stats="ui_room_microphone_state"
        data-qa-enable={!isAudioDisabled}
        aria-label="mic"
        aria-pressed={!isAudioDisabled}
        variant="mute"
        icon={
          <>
            {icon}
            <MicrophoneButtonLevel isActive={!isAudioDisabled} isDisabled={isDisabled} />
          </>
        }
        tooltip={tooltip}
        tooltipProps={{ id: 'microphone-button-tooltip-wrapper' }}
        disabled={isDisabled}
        disabledIndicator={false}
        disabledColor={colors.error01}
        loading={isEnableAudioLock}
        isSelected={isAudioDisabled}
        indicatorMenu={
          hasMenu ? <MicMenu toggleMic={onMicrophoneToggle} isAudioDisabled={isAudioDisabled} /> : undefined
        }
        menuTooltip={t('room.microphone.settings')}
        indicatorButtonProps={{ 'aria-label': t('room.microphone.settings') }}
        onClick={onMicrophoneToggle}
        {...buttonProps}
        style={{ '--lock-color': colors.secondaryBase, ...buttonProps.style } as CSSProperties}
      />
    );
  },
);

/**
 * Keeps one hotkey for as long as the stores stay the same. The toggle goes through an effect
 * event, so a new function at each render does not register the key anew.
 */
function usePushToTalk(toggle: () => Promise<void>) {
  const { participantStore, roomStore } = useStores();
  const toggleNow = useEffectEvent(toggle);
  const lastPress = useRef<Promise<void>>(undefined);

  useEffect(() => {
    let stopWatching = () => {};
    const press = () => {
      if (!participantStore.peer?.hasMicrophonePermission || participantStore.isEnableAudioLock) return;
      // Read before the toggle: a microphone that is off now is about to go on.
      logger.info(message, { on: participantStore.isAudioDisabled });
      lastPress.current = toggleNow();
      // The people of the next room are not those for whom the key is held. The button has gone by then.
      const { id } = roomStore;
      // At most one watcher waits at a time. It outlives the release, which does no harm: letGo
      // does nothing while no key is held.
      stopWatching();
      stopWatching = when(() => roomStore.id !== id, hotkey.letGo);
    };
    // Runs after a long hold, a lost focus or a change of room. A microphone still opening goes
    // straight to disableAudio. Otherwise the toggle of the press is awaited first, or its result
    // would not be known yet. If the hold began with the microphone on, the press has turned it
    // off, and the early return is taken.
    const release = async () => {
      // A microphone that is still opening is turned off before it is heard.
      if (!participantStore.isEnableAudioLock) await lastPress.current;
      if (participantStore.isAudioDisabled && !participantStore.isEnableAudioLock) {
        // On the way into another call it is off, and would go on there as the press left it.
        participantStore.deviceStore.setShouldEnableMicrophoneAfterJoin(false);
        return;
      }
      logger.info(message, { on: false });
      await participantStore.disableAudio(TrackToggleSource.Hotkey);
    };
    const hotkey = new PushToTalkHotkey(hotkeysManager, (isRelease) => (isRelease ? void release() : press()));
    // Only the registration ends here. A key still held keeps its window listeners and the room
    // watcher, so letting it go turns the microphone off even after the button has left the page.
    return () => hotkey.dispose();
  }, [participantStore, roomStore]);
}

const message = 'Toggle microphone in room by hot key';
