/*
 * Gives the shared device button the identity of a microphone and its click handler.
 */
import type { MouseEvent } from 'react';
import { ToggleSourceIconButton, type DeviceButtonProps } from '../ToggleSourceIconButton.tsx';

export interface ParticipantMicrophoneButtonProps extends DeviceButtonProps {
  onMicrophoneToggle(event: MouseEvent): void;
}

/**
 * `onClick` follows the spread, so the props cannot replace it.
 */
export const ParticipantMicrophoneButton = ({ onMicrophoneToggle, ...props }: ParticipantMicrophoneButtonProps) => (
  <ToggleSourceIconButton
    id="toggle-microphone"
    data-stats="ui_room_users_list_microphone_state"
    {...props}
    onClick={onMicrophoneToggle}
  />
);
