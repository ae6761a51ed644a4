/*
 * Fits the shared source button to the camera of a participant card.
 */
import type { MouseEvent } from 'react';
import { ToggleSourceIconButton, type DeviceButtonProps } from '../ToggleSourceIconButton.tsx';

export interface ParticipantCameraButtonProps extends DeviceButtonProps {
  onCameraToggle(event: MouseEvent): void;
  /** For the controls of the call; nothing marks it here. */
  isAttentionIconVisible?: boolean;
}

/**
 * isAttentionIconVisible is taken out so that it doesn't reach the button below. Callers may
 * replace the id and data-stats, but onClick stands after the spread and always is onCameraToggle.
 */
export const ParticipantCameraButton = ({
  onCameraToggle,
  isAttentionIconVisible: _isAttentionIconVisible,
  ...props
}: ParticipantCameraButtonProps) => (
  <ToggleSourceIconButton
    id="toggle-camera"
    data-stats="ui_room_users_list_camera_state"
    {...props}
    onClick={onCameraToggle}
  />
);
