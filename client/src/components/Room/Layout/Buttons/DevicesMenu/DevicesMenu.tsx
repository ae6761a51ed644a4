import Check from 'lucide-react/icons/check';
import { useTranslation } from '#locales/useTranslation.ts';
import type { Device } from '#modules/Devices/Device.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { Menu } from '#ui-kit/components/Menu.tsx';
import { MenuItem } from '#ui-kit/components/MenuItem.tsx';
import { Popup, type PopupProps } from '#ui-kit/components/Popup.tsx';

interface DevicesMenuProps extends PopupProps {
  devices: readonly Device[];
  currentDeviceId?: string;
  setDevice(deviceId: string): void;
}

const statsIds: Record<MediaDeviceKind, StatsId> = {
  audioinput: 'ui_room_microphone_change',
  videoinput: 'ui_room_camera_change',
  audiooutput: 'ui_room_output_change',
};

/** Opens from a row of another menu and lets the person choose one of the devices. */
export const DevicesMenu = ({ devices, currentDeviceId, setDevice, ...popupProps }: DevicesMenuProps) => {
  const { t } = useTranslation();
  return (
    <Popup alignment="right-bottom" alignmentOptions={{ xOffset: 10, yOffset: 10 }} {...popupProps}>
      <Menu isChildMenu aria-label={t('common.devices')}>
        {devices.map(({ deviceId, label }) => (
          <MenuItem
            key={deviceId}
            id={`device-${deviceId}`}
            data-stats={statsIds[devices[0]!.kind]}
            icon={deviceId === currentDeviceId ? <Icon of={Check} /> : <span />}
            onClick={() => setDevice(deviceId)}
          >
            {label}
          </MenuItem>
        ))}
      </Menu>
    </Popup>
  );
};

/** For the menus around it: the buttons stand near the window's edge, where a popup would touch it. */
export const clearOfEdges = { padding: '0 8px' };
