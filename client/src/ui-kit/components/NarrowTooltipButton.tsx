import Info from 'lucide-react/icons/info';
import { type ReactNode, useState } from 'react';
import { Icon } from './Icon.tsx';
import { IconButton, type IconButtonProps } from './IconButton.tsx';
import { Tooltip, type TooltipProps } from './Tooltip.tsx';

export interface NarrowTooltipButtonProps extends Omit<IconButtonProps, 'tooltip'> {
  id?: string;
  /** Without it there is no button either. */
  tooltip?: ReactNode;
  icon?: ReactNode;
  /** The tooltip gets no wider. */
  width?: number;
  /** Opens under the pointer instead of on a click. */
  byHover?: boolean;
  tooltipProps?: Partial<TooltipProps>;
}

/** An icon that explains what it stands beside; phones show the explanation too. */
export const NarrowTooltipButton = ({
  id,
  tooltip,
  icon = <Icon of={Info} />,
  width = 200,
  byHover = false,
  tooltipProps,
  ...buttonProps
}: NarrowTooltipButtonProps) => {
  const [isOpen, setOpen] = useState(false);
  if (!tooltip) return null;

  const close = () => setOpen(false);
  const byClick = byHover ? undefined : { isOpen, onClose: close };
  return (
    <Tooltip
      title={tooltip}
      placement="top-start"
      showOnMobile
      tooltipContainerProps={{ style: { maxWidth: width } }}
      {...byClick}
      {...tooltipProps}
    >
      <IconButton
        id={id && `${id}-tooltip`}
        size="small"
        subVariant="clear"
        icon={icon}
        aria-label={typeof tooltip === 'string' ? tooltip : undefined}
        {...(!byHover && { onClick: () => setOpen(!isOpen), onBlur: close })}
        {...buttonProps}
      />
    </Tooltip>
  );
};
