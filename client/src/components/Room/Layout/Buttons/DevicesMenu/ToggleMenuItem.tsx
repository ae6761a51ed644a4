import type { ReactNode } from 'react';
import { MenuItem, type MenuItemProps } from '#ui-kit/components/MenuItem.tsx';
import { TooltipTitleContent } from '../../../../UsersList/ParticipantCard/TooltipTitleContent.tsx';

interface ToggleMenuItemProps extends MenuItemProps {
  /** The device is off, so that a press turns it on. */
  isDisabled: boolean;
  onIcon: ReactNode;
  offIcon: ReactNode;
  /** The key that does the same. */
  hotKey: string;
}

/** Turns a device on or off. */
export const ToggleMenuItem = ({
  isDisabled,
  onIcon,
  offIcon,
  hotKey,
  children,
  ...itemProps
}: ToggleMenuItemProps) => (
  <MenuItem {...itemProps} icon={isDisabled ? onIcon : offIcon} variant={isDisabled ? undefined : 'red'}>
    <TooltipTitleContent text={children} hotKey={hotKey} />
  </MenuItem>
);
