/*
 * Renders the small button that opens the extra menu of a participant, passing the peer and the
 * bag straight through to the menu.
 */
import EllipsisVertical from 'lucide-react/icons/ellipsis-vertical';
import { DropDownButton, type DropDownButtonProps } from '#ui-kit/components/DropDownButton.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { ParticipantExtraMenu, type ParticipantExtraMenuProps } from './ParticipantExtraMenu.tsx';

/**
 * Callers may set only the class and the visibility callback, through which the card learns that
 * the menu is open.
 */
type ParticipantExtraMenuButtonProps = Pick<DropDownButtonProps, 'className' | 'isVisibleCallback'> &
  Pick<ParticipantExtraMenuProps, 'peer' | 'bag'>;

export const ParticipantExtraMenuButton = ({ peer, bag, ...buttonProps }: ParticipantExtraMenuButtonProps) => (
  <DropDownButton
    id="participant-extra-menu"
    size="small"
    subVariant="clear"
    aria-label={peer.name}
    icon={<Icon of={EllipsisVertical} />}
    menu={<ParticipantExtraMenu peer={peer} bag={bag} />}
    {...buttonProps}
  />
);
