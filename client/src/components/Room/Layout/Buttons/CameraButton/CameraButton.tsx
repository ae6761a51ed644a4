/*
 * The toolbar button for the own camera, with its optional menu and hotkey. CameraButton waits for
 * the peer, and ButtonOfPeer takes the icon, the tooltip and the toggle from useCameraButtonBag. A
 * click, the menu and the key all end in the same onCameraToggle. While isEnableVideoLock holds,
 * the button shows that it is loading and the key does nothing.
 */
import { observer } from 'mobx-react-lite';
import { type CSSProperties, useEffect, useEffectEvent } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { hotkeysManager } from '#modules/Hotkeys/HotkeysManager.ts';
import type { MyPeer } from '#modules/Peers/MyPeer.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { AppState } from '#shared/busEvents.ts';
import { deviceDetector } from '#shared/deviceDetector.ts';
import { Hotkey } from '#shared/ui.ts';
import { logger } from '#modules/Telemetry/logger.ts';
import type { DropDownButtonProps } from '#ui-kit/components/DropDownButton.tsx';
import { ToolbarDropDownButton } from '#ui-kit/components/ToolbarButtons.tsx';
import { colors } from '#ui-kit/palettes.ts';
import { useCameraButtonBag } from '../../../../UsersList/ParticipantCard/useCameraButtonBag.ts';
import { CamMenu } from './CamMenu.tsx';

/**
 * The click handler is left out because the button supplies its own. Other props of the drop-down
 * button may be passed and are handed on.
 */
export interface DeviceToolbarButtonProps extends Omit<DropDownButtonProps, 'onClick'> {
  withOutMenu?: boolean;
}

interface CameraButtonProps extends DeviceToolbarButtonProps {
  /** The key C does the same. Only one camera button of the page may have it. */
  withKeyHandler?: boolean;
}

/** The own camera during a call. */
export const CameraButton = observer((props: CameraButtonProps) => {
  // The peer may still be missing. Hooks can't be called conditionally, so those that need a peer
  // live in a component of their own, which is mounted only once there is one.
  const { peer } = useStores().participantStore;
  return peer && <ButtonOfPeer {...props} peer={peer} />;
});

const ButtonOfPeer = observer(
  ({ peer, withOutMenu = false, withKeyHandler = false, ...buttonProps }: CameraButtonProps & { peer: MyPeer }) => {
    const { t } = useTranslation();
    const { participantStore } = useStores();
    const { deviceStore, isEnableVideoLock, isVideoDisabled } = participantStore;
    const { icon, isDisabled: isBagDisabled, onCameraToggle, tooltip } = useCameraButtonBag(peer);
    const isDisabled = isBagDisabled || isEnableVideoLock;

    // The disabled state of the button doesn't stop a key, so the lock is checked here again. The
    // log gives the state aimed at: on is true when the video is off at the moment of the press.
    const toggleByKey = useEffectEvent(() => {
      if (participantStore.isEnableVideoLock) return;
      logger.info('Toggle video in room by hot key', { on: participantStore.isVideoDisabled });
      void onCameraToggle();
    });
    // Unregistering needs the very function that was registered, hence the constant onKey. It
    // calls an effect event, which sees the latest state, so the hotkey is registered again only
    // when withKeyHandler changes.
    useEffect(() => {
      if (!withKeyHandler) return;
      const onKey = () => toggleByKey();
      hotkeysManager.registerHotkey(onKey, { key: Hotkey.Camera }, AppState.RoomJoined);
      return () => hotkeysManager.unregisterHotkey(onKey);
    }, [withKeyHandler]);

    const logDisabled = useEffectEvent(() => {
      logger.info('Camera button is disabled', {
        hasPermission: peer.hasCameraPermission,
        lastError: deviceStore.cameraError,
        devicesNumber: deviceStore.availableVideoDevices.length,
      });
    });
    // Depends on isDisabled alone: one entry is written each time the button becomes disabled, not
    // one for each change of the logged values.
    useEffect(() => {
      if (isDisabled) logDisabled();
    }, [isDisabled]);

    // Phones and tablets get no menu, whatever the caller asks for.
    const hasMenu = !withOutMenu && !deviceDetector.isMobileDevice;
    // The caller's props come after the defaults and win over them. The style is merged last, so a
    // caller who sets one doesn't lose --lock-color, yet can still override it.
    return (
      <ToolbarDropDownButton
        id="Camera"
        wrapperId="camera-button-container"
        data-stats="ui_room_camera_state"
        data-qa-enable={!isVideoDisabled}
        aria-label="cam"
        aria-pressed={!isVideoDisabled}
        variant="mute"
        icon={icon}
        tooltip={tooltip}
        tooltipProps={{ id: 'camera-button-tooltip-wrapper' }}
        disabled={isDisabled}
        disabledIndicator={false}
        disabledColor={colors.error01}
        loading={isEnableVideoLock}
        isSelected={isVideoDisabled}
        indicatorMenu={hasMenu ? <CamMenu toggleCam={onCameraToggle} isVideoDisabled={isVideoDisabled} /> : undefined}
        menuTooltip={t('room.camera.settings')}
        indicatorButtonProps={{ 'aria-label': t('room.camera.settings') }}
        onClick={onCameraToggle}
        {...buttonProps}
        style={{ '--lock-color': colors.secondaryBase, ...buttonProps.style } as CSSProperties}
      />
    );
  },
);
