import type { MouseEvent } from 'react';
import { ToggleSourceIconButton, type DeviceButtonProps } from '../ToggleSourceIconButton.tsx';

export interface ParticipantCameraButtonProps extends DeviceButtonProps {
  onCameraToggle(event: MouseEvent): void;
}

export const ParticipantCameraButton = ({ onCameraToggle, ...props }: ParticipantCameraButtonProps) => (
  <ToggleSourceIconButton
    id="toggle-camera"
    data-stats="ui_room_users_list_camera_state"
    {...props}
    onClick={onCameraToggle}
  />
);
