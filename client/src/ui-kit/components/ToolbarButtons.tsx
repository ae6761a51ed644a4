import { MediaQuery } from '../constants.ts';
import { DropDownButton, type DropDownButtonProps } from './DropDownButton.tsx';
import { IconButton, type IconButtonProps } from './IconButton.tsx';

// The buttons of a call's toolbars: they turn small where the window leaves the toolbar little room.

const small = MediaQuery.COMMON_PANELS_VIEW_IN_ROOM_BP_SMALL_BUTTONS;

export const ToolbarIconButton = (props: IconButtonProps) => <IconButton autoSmallBreakPoint={small} {...props} />;

export const ToolbarDropDownButton = (props: DropDownButtonProps) => (
  <DropDownButton
    autoSmallBreakPoint={small}
    {...props}
    indicatorButtonProps={{ autoSmallBreakPoint: small, ...props.indicatorButtonProps }}
  />
);
