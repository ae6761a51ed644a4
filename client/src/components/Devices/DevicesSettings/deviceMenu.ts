import type { NewPopupProps } from '#ui-kit/components/NewPopup.tsx';

export interface DeviceMenuProps extends NewPopupProps {
  /** The person is in the call, not before it. */
  inRoom: boolean;
}

/** Only phones have these menus. They stay open, so that one sees what a press does. */
export const sheet = { isCompact: true, closeOnClick: false } as const;
