/*
 * Draws the button shared by camera and microphone inside a tooltip, from props that are already
 * worked out. It decides nothing about rights or state itself.
 */
import type { CSSProperties, ReactNode } from 'react';
import { IconButton, type ButtonVariant, type IconButtonProps } from '#ui-kit/components/IconButton.tsx';
import { Tooltip } from '#ui-kit/components/Tooltip.tsx';
import { useFocusAfterPause } from '#ui-kit/hooks/keyboardFocus.ts';

/** What the button of a device shows; `useMicrophoneButtonBag` and `useCameraButtonBag` answer it. */
export interface DeviceButtonProps extends Omit<IconButtonProps, 'onClick' | 'variant' | 'tooltip'> {
  icon: ReactNode;
  variant?: ButtonVariant;
  tooltip?: ReactNode;
  isVisible: boolean;
  isDisabled: boolean;
  /**
   * Reaches the styles as `--lock-color`, which colours the mark at the corner of the icon.
   */
  iconLockColor: string;
  hasActiveTrack: boolean;
  disabledColor?: string;
  isClearButton: boolean;
}

/** The small button of a participant's camera or microphone. */
export const ToggleSourceIconButton = ({
  tooltip,
  isVisible,
  isDisabled,
  iconColor,
  iconLockColor,
  hasActiveTrack,
  isClearButton,
  style,
  ...buttonProps
}: DeviceButtonProps & Pick<IconButtonProps, 'onClick'>) => {
  // Stands before the visibility check so that the hook also runs for a hidden button.
  useFocusAfterPause(isDisabled);
  if (!isVisible) return null;
  // `disabled` and the colours follow the spread and win over it, whereas `style` may override
  // `--lock-color`. A disabled button keeps its `iconColor`.
  return (
    <Tooltip title={tooltip}>
      <IconButton
        size="small"
        data-qa-enable={hasActiveTrack}
        {...buttonProps}
        disabled={isDisabled}
        textColor={iconColor}
        iconColor={iconColor}
        iconColorDisabled={isDisabled ? iconColor : undefined}
        subVariant={isClearButton ? 'clear' : undefined}
        style={{ '--lock-color': iconLockColor, ...style } as CSSProperties}
      />
    </Tooltip>
  );
};
