import type { ReactNode } from 'react';
import type { ButtonVariant } from '#ui-kit/components/IconButton.tsx';
import type { Theme } from '#ui-kit/themes.ts';

/** How the button of a participant's camera or microphone stands. */
export const DeviceToggleState = {
  On: 'on',
  Off: 'off',
  /** The participant may not use the device. */
  OffLock: 'off-lock',
  /** Off, and the viewer could lock it. */
  OffUnLock: 'off-unlock',
  /** Allowed, but the device has a problem. */
  OffAttention: 'off-attention',
} as const;
export type DeviceToggleState = (typeof DeviceToggleState)[keyof typeof DeviceToggleState];

export interface DeviceFacts {
  /** The participant is the viewer. */
  isMe: boolean;
  /** The viewer is a moderator. */
  isModerator: boolean;
  hasPermission: boolean;
  hasActiveTrack: boolean;
  hasDeviceProblem: boolean;
}

export function getDeviceToggleState(facts: DeviceFacts): DeviceToggleState {
  const { isMe, isModerator, hasPermission, hasActiveTrack, hasDeviceProblem } = facts;
  if (!hasPermission && (isMe || isModerator)) return DeviceToggleState.OffLock;
  if (hasDeviceProblem) return DeviceToggleState.OffAttention;
  if (hasPermission && hasActiveTrack) return DeviceToggleState.On;
  return isModerator && !isMe ? DeviceToggleState.OffUnLock : DeviceToggleState.Off;
}

export function pickDeviceToggleIcon({ state, ...icons }: DeviceIcons & { state: DeviceToggleState }): ReactNode {
  if (state === DeviceToggleState.On) return icons.onIcon;
  if (state === DeviceToggleState.OffLock) return icons.offIconLock;
  if (state === DeviceToggleState.OffUnLock) return icons.offIconUnLock;
  if (state === DeviceToggleState.OffAttention) return icons.offIconAttention;
  return icons.offIcon;
}

export interface DeviceIcons {
  onIcon: ReactNode;
  offIcon: ReactNode;
  offIconLock: ReactNode;
  offIconUnLock: ReactNode;
  offIconAttention: ReactNode;
}

/** Colours that replace the theme's. */
export interface DeviceButtonColors {
  onIconColor?: string;
  offIconColor?: string;
  lockColor?: string;
}

export function getDeviceToggleColors({
  isMe,
  isModerator,
  state,
  disabled,
  theme: { colors },
  onIconColor,
  offIconColor,
}: Pick<DeviceFacts, 'isMe' | 'isModerator'> &
  DeviceButtonColors & { state: DeviceToggleState; disabled: boolean; theme: Theme }): {
  iconColor: string;
  variant?: ButtonVariant;
} {
  if (state === DeviceToggleState.On) {
    return { iconColor: onIconColor ?? (isMe || isModerator ? colors.accent04 : colors.secondary03) };
  }
  return { iconColor: offIconColor ?? (disabled ? colors.secondary03 : colors.errorBase), variant: 'red' };
}

export const getDeviceLockColor = (theme: Theme, lockColor?: string) => lockColor ?? theme.colors.secondaryBase;

export function isDeviceToggleDisabled(facts: {
  isMe: boolean;
  isBusy: boolean;
  isModerator: boolean;
  hasPermission: boolean;
}): boolean {
  if (facts.isBusy) return true;
  return facts.isMe ? !facts.hasPermission : !facts.isModerator;
}

/** The ground of a disabled button whose device is off. */
export function getDeviceToggleDisabledColor({
  isMe,
  disabled,
  theme,
  state,
}: {
  isMe: boolean;
  disabled: boolean;
  theme: Theme;
  state: DeviceToggleState;
}): string | undefined {
  const isOff = disabled && state !== DeviceToggleState.On;
  return isOff && (!isMe || state === DeviceToggleState.OffLock) ? theme.colors.error01 : undefined;
}

/** The own camera counts by its track; of another participant's only the publication is known for sure. */
export const hasActiveCamera = (camera: {
  isMe: boolean;
  hasActiveCameraTrack: boolean;
  hasActiveCameraPublishers: boolean;
}) => (camera.isMe ? camera.hasActiveCameraTrack : camera.hasActiveCameraPublishers);
