/*
 * Offers the choice of a phone's camera as a sheet: front, back or off when more than one camera
 * is known, otherwise a plain switch and off. Each press goes through change, which runs the
 * operation directly in a call and wraps it with the preview hook before one. The pressed row's
 * work is done by the participant and device stores, and the observer draws the rows again from
 * their tracks. While the video lock is held, the rows are disabled and show a loader.
 */
import Camera from 'lucide-react/icons/camera';
import ScanFace from 'lucide-react/icons/scan-face';
import SwitchCamera from 'lucide-react/icons/switch-camera';
import VideoOff from 'lucide-react/icons/video-off';
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { LoaderIcon } from '#ui-kit/components/Loader.tsx';
import { Menu } from '#ui-kit/components/Menu.tsx';
import { MenuItem } from '#ui-kit/components/MenuItem.tsx';
import { NewPopup } from '#ui-kit/components/NewPopup.tsx';
import { usePreviewChange } from '../usePreviewChange.ts';
import { type DeviceMenuProps, sheet } from './deviceMenu.ts';

const cameraFacingOptions = [
  { id: 'camera-front', text: 'deviceSettings.frontalCamera', facing: 'user', icon: ScanFace },
  { id: 'camera-back', text: 'deviceSettings.backCamera', facing: 'environment', icon: Camera },
] as const;

/** Which camera of the phone is used, if any. */
export const CameraMenu = observer(({ inRoom, ...popupProps }: DeviceMenuProps) => {
  const { t } = useTranslation();
  const { participantStore } = useStores();
  const { deviceStore, cameraTrack, cameraPreviewTrack, isEnableVideoLock: isBusy } = participantStore;
  const changePreview = usePreviewChange();
  const isOff = inRoom ? participantStore.isVideoDisabled : !cameraPreviewTrack;
  // Reads the store anew at each call. The facing below is fixed at the render, so after an await
  // it would still describe the camera from before the switch.
  const facingNow = () => getFacing(participantStore.cameraTrack ?? participantStore.cameraPreviewTrack);
  const facing = getFacing(cameraTrack ?? cameraPreviewTrack);

  const change = (isOn: boolean, operation: () => Promise<unknown>) =>
    void (inRoom ? operation() : changePreview(isOn, operation));

  const turnOff = () =>
    change(false, () => (inRoom ? participantStore.disableVideo() : participantStore.deleteCameraPreviewTrack()));

  // Turns the camera on first if it is off, then compares where it looks with what is wanted, and
  // moves to another device only if they differ.
  const show = (wanted: string) =>
    change(true, async () => {
      if (isOff && !inRoom) await deviceStore.createCameraPreview();
      // Where none went on there is nothing to switch.
      if (isOff && inRoom && !(await participantStore.enableVideoFacing(wanted))) return;
      // A camera that doesn't report its facing counts as right, so it is left alone. With 'user'
      // wanted, 'environment' gives true, while 'user' and undefined give false.
      const isOther = () => ![undefined, wanted].includes(facingNow());
      if (!isOther()) return;
      const { currentVideoDeviceId } = deviceStore;
      await deviceStore.switchToNextVideoDevice();
      // The search below runs only in a call, and only if the switch did move to another device
      // that still looks the wrong way.
      if (!inRoom || !isOther() || deviceStore.currentVideoDeviceId === currentVideoDeviceId) return;
      // Some phones open one camera at a time and don't tell where the others look: this one closes for the search.
      if (await participantStore.disableVideo()) await participantStore.enableVideoFacing(wanted);
    });

  // With the camera off, a press in a call also turns it on, while before a call only the chosen
  // device changes and the preview stays off.
  const switchCamera = () =>
    change(!isOff, async () => {
      await deviceStore.switchToNextVideoDevice();
      if (inRoom && isOff) await participantStore.enableVideo();
    });

  const rowProps = { disabled: isBusy };
  return (
    <NewPopup {...popupProps} {...sheet} title={t('common.camera')}>
      <Menu isCompact aria-label={t('common.camera')}>
        {deviceStore.availableVideoDevices.length > 1 ? (
          cameraFacingOptions.map((option) => (
            <MenuItem
              key={option.id}
              id={option.id}
              icon={isBusy ? <LoaderIcon /> : <Icon of={option.icon} />}
              isSelected={!isOff && facing === option.facing}
              onClick={() => show(option.facing)}
              {...rowProps}
            >
              {t(option.text)}
            </MenuItem>
          ))
        ) : (
          <MenuItem
            id="switch-camera"
            icon={isBusy ? <LoaderIcon /> : <Icon of={SwitchCamera} />}
            onClick={switchCamera}
            {...rowProps}
          >
            {t('deviceSettings.switchCamera')}
          </MenuItem>
        )}
        <MenuItem
          id="camera-off"
          icon={isBusy ? <LoaderIcon /> : <Icon of={VideoOff} />}
          isSelected={isOff}
          onClick={turnOff}
          {...rowProps}
        >
          {t('deviceSettings.offCamera')}
        </MenuItem>
      </Menu>
    </NewPopup>
  );
});

/**
 * Gives undefined both without a track and for a camera that doesn't tell its facing.
 */
const getFacing = (track: { mediaStreamTrack: MediaStreamTrack } | undefined) =>
  track?.mediaStreamTrack.getSettings().facingMode;
