/*
 * The menu beside the camera button: choice of camera, Full HD, visual effects, and the camera
 * switch itself. What it shows comes from the stores, except for the switch, whose state and
 * handler are passed in by the owner of the button. A chosen camera goes to deviceStore, with a
 * measurement started first if video is on. FullHD and VisualEffects are observers of their own,
 * so a change that only they read doesn't draw the whole menu again.
 */
import RefreshCw from 'lucide-react/icons/refresh-cw';
import Sparkles from 'lucide-react/icons/sparkles';
import Video from 'lucide-react/icons/video';
import VideoOff from 'lucide-react/icons/video-off';
import { observer } from 'mobx-react-lite';
import type { MouseEvent, SyntheticEvent } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { DeviceChangeReason, rum, RumMeasurementId } from '#modules/Telemetry/rum.ts';
import { isByKey } from '#shared/isByKey.ts';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { LoaderIcon } from '#ui-kit/components/Loader.tsx';
import { Menu, MenuDivider } from '#ui-kit/components/Menu.tsx';
import { MenuItem } from '#ui-kit/components/MenuItem.tsx';
import { Popup, type PopupProps } from '#ui-kit/components/Popup.tsx';
import { Toggle } from '#ui-kit/components/Toggle.tsx';
import { Tooltip } from '#ui-kit/components/Tooltip.tsx';
import { clearOfEdges, DevicesMenu } from '../DevicesMenu/DevicesMenu.tsx';
import { ToggleMenuItem } from '../DevicesMenu/ToggleMenuItem.tsx';
import styles from './CamMenu.module.css';

interface CamMenuProps extends PopupProps {
  /**
   * The same handler as that of the camera button, so both ways of switching behave alike.
   */
  toggleCam(event: SyntheticEvent): void;
  isVideoDisabled: boolean;
}

/** Which camera sends, and how its picture looks. */
export const CamMenu = observer(({ toggleCam, isVideoDisabled, ...popupProps }: CamMenuProps) => {
  const { t } = useTranslation();
  const { participantStore } = useStores();
  const { deviceStore, peer } = participantStore;
  // Empty until the devices are loaded. The entry for changing the camera needs at least two, as
  // with one there is nothing to choose.
  const cameras = deviceStore.isDevicesLoaded ? deviceStore.availableVideoDevices : [];

  const changeCamera = (deviceId: string) => {
    // An empty id would name no device, so it changes nothing.
    if (!deviceId) return;
    // The measurement starts before the device is set, so that it covers the whole change. With
    // the video off no picture is to come, and nothing is measured.
    if (!participantStore.isVideoDisabled) {
      rum.startMeasurement(RumMeasurementId.CameraEnable, {
        clientUniqueId: participantStore.clientUniqueId,
        action: DeviceChangeReason.ChangeCamera,
        deviceLabel: cameras.find((camera) => camera.deviceId === deviceId)?.label,
      });
    }
    // Not awaited: the menu doesn't depend on the outcome.
    void deviceStore.setCurrentVideoDevice(deviceId);
  };

  return (
    <Popup alignment="top-center" alignmentOptions={{ yOffset: 4 }} style={clearOfEdges} {...popupProps}>
      <Menu style={{ maxWidth: 'min(430px, 100%)' }}>
        {cameras.length > 1 && (
          <>
            <MenuItem
              id="change-input-video"
              data-stats="ui_room_change_camera_menu"
              icon={<Icon of={RefreshCw} />}
              menu={
                <DevicesMenu
                  devices={cameras}
                  currentDeviceId={deviceStore.currentVideoDeviceId}
                  setDevice={changeCamera}
                />
              }
            >
              {t('room.camera.changeInput')}
            </MenuItem>
            <MenuDivider />
          </>
        )}
        {(peer?.isModerator || peer?.isSpeaker) && <FullHD />}
        <VisualEffects />
        <ToggleMenuItem
          id="toggle-camera"
          data-stats="ui_room_toggle_camera_menu_item"
          isDisabled={isVideoDisabled}
          onIcon={<Icon of={Video} />}
          offIcon={<Icon of={VideoOff} />}
          hotKey="C"
          onClick={toggleCam}
        >
          {t(isVideoDisabled ? 'room.camera.turnOnCamera' : 'room.camera.turnOffCamera')}
        </ToggleMenuItem>
      </Menu>
    </Popup>
  );
});

/**
 * Drawn for moderators and speakers only. It brings its own divider, so that no stray line is left
 * in the menu when it is absent.
 */
const FullHD = observer(() => {
  const { t } = useTranslation();
  // isUrlCameraFullHD locks the toggle, which still shows the value in force through
  // isCameraFullHD.
  const { videoConfigStore } = useStores().participantStore;
  return (
    <>
      <MenuItem id="fhd-camera-toggle-menu-item" noWrap={false}>
        <Toggle
          id="fhd-camera-toggle"
          label={<span className={styles.label}>{t('room.camera.fhdCameraToggle')}</span>}
          labelPosition="left"
          checked={videoConfigStore.isCameraFullHD}
          disabled={videoConfigStore.isUrlCameraFullHD}
          onChange={() => void videoConfigStore.toggleUiCameraFullHD()}
        />
      </MenuItem>
      <FigmaTypography as="li" size="label-text-medium" className={styles.hint}>
        {t('room.camera.fhdCameraInfo')}
      </FigmaTypography>
      <MenuDivider />
    </>
  );
});

/**
 * The entry stays in the menu even when it can't be used. It is disabled without access to a video
 * device or before the effects SDK has loaded; the tooltip explains only the second case and has
 * an empty title otherwise.
 */
const VisualEffects = observer(() => {
  const { t } = useTranslation();
  const { participantStore, roomStore, uiStore } = useStores();
  // The two flags are separate: isBusy only swaps the icon for a loader, while isLoaded decides
  // whether the entry can be pressed.
  const { isBusy, isLoaded } = roomStore.effectsSDK;

  // Clicks that isByKey recognises are ignored, so the panel isn't toggled by them.
  const open = (event: MouseEvent) => {
    if (!isByKey(event)) uiStore.toggleEffectsPanel();
  };
  return (
    <>
      <Tooltip
        title={isLoaded ? '' : t('errors.effectsSdkNotLoaded')}
        placement="right"
        component={
          <MenuItem
            id="visual-effects-toggle"
            data-stats="ui_room_effects_panel_open"
            icon={isBusy ? <LoaderIcon /> : <Icon of={Sparkles} />}
            disabled={!participantStore.deviceStore.canAccessVideoDevice || !isLoaded}
            onClick={open}
          >
            {t('admin.videoEffects.visualEffects')}
          </MenuItem>
        }
      />
      <MenuDivider />
    </>
  );
});
