/*
 * Turns the facts about one device into button props and wraps its press handler. The facts yield
 * a toggle state and a disabled flag, and colours, icon, title and tooltip follow from these. The
 * caller supplies the action itself through `run`, which shares the `isBusy` state with the looks,
 * so a running press also feeds into the disabled flag.
 */
import { type SyntheticEvent, useState } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { useTheme } from '#ui-kit/AppliedTheme.tsx';
import {
  type DeviceButtonColors,
  type DeviceFacts,
  type DeviceIcons,
  DeviceToggleState,
  getDeviceLockColor,
  getDeviceToggleColors,
  getDeviceToggleDisabledColor,
  getDeviceToggleState,
  isDeviceToggleDisabled,
  pickDeviceToggleIcon,
} from './deviceToggle.ts';
import { getDeviceTitle } from './getDeviceTitle.ts';
import { TooltipTitleContent } from './TooltipTitleContent.tsx';

/** What the buttons of cameras and microphones have in common: their looks, and that a press is carried out once. */
export function useDeviceButton(
  device: 'camera' | 'microphone',
  facts: DeviceFacts,
  icons: DeviceIcons,
  givenColors: DeviceButtonColors = {},
) {
  const { t } = useTranslation();
  const { isMe, isModerator, hasPermission, hasDeviceProblem } = facts;
  const theme = useTheme();
  const [isBusy, setBusy] = useState(false);

  const state = getDeviceToggleState(facts);
  const disabled = isDeviceToggleDisabled({ ...facts, isBusy });
  const isOn = state === DeviceToggleState.On;

  const title = t(getDeviceTitle(device, facts));
  // The key hint appears only on one's own usable button, as `hasHotKey` drops it for others,
  // without permission, on a device problem or while disabled.
  const hasHotKey = isMe && hasPermission && !hasDeviceProblem && !disabled;
  const hotKey = t(device === 'camera' ? 'common.cBtn' : 'common.spaceBtn');

  const run = async (press: () => Promise<unknown>, event?: SyntheticEvent) => {
    // The event is stopped before the busy check, so a dropped press does not reach the
    // surrounding elements either.
    event?.preventDefault();
    event?.stopPropagation();
    if (isBusy) return;
    setBusy(true);
    try {
      await press();
    } finally {
      // Runs when `press` throws as well; otherwise one failure would leave the button busy for
      // good. The error still passes on to whoever called `run`.
      setBusy(false);
    }
  };

  // `givenColors` is spread last, so a colour from the caller replaces the value of the same name.
  // The label stays the plain title even when the tooltip is an element with the key in it.
  const look = {
    ...getDeviceToggleColors({ isMe, isModerator, state, disabled, theme, ...givenColors }),
    icon: pickDeviceToggleIcon({ state, ...icons }),
    iconLockColor: getDeviceLockColor(theme, givenColors.lockColor),
    iconColorHover: isOn ? undefined : theme.colors.error04,
    disabledColor: getDeviceToggleDisabledColor({ isMe, disabled, theme, state }),
    'aria-label': title,
    tooltip: hasHotKey ? <TooltipTitleContent text={title} hotKey={hotKey} /> : title,
    isVisible: true,
    isDisabled: disabled,
    isClearButton: isModerator || (isMe && state !== DeviceToggleState.OffLock),
  };
  return { look, run };
}
