import Monitor from 'lucide-react/icons/monitor';
import MonitorOff from 'lucide-react/icons/monitor-off';
import { useState } from 'react';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { Tooltip } from '#ui-kit/components/Tooltip.tsx';
import { colors } from '#ui-kit/palettes.ts';
import type { useScreenButtonBag } from './useScreenButtonBag.ts';

/** Takes a participant of a webinar off the viewers' screen, or puts them there. */
export const ScreenButton = ({
  tooltip,
  isVisible,
  isDisabled,
  isOutOfScreen,
  onScreenShare,
}: ReturnType<typeof useScreenButtonBag>) => {
  const [isBusy, setBusy] = useState(false);
  if (!isVisible) return null;

  const toggle = async () => {
    setBusy(true);
    try {
      await onScreenShare();
    } finally {
      setBusy(false);
    }
  };

  const color = isOutOfScreen ? colors.errorBase : colors.accent04;
  return (
    // Around the button: a disabled one tells nobody that the pointer is over it.
    <Tooltip title={tooltip}>
      <IconButton
        id="toggle-off-screen"
        data-stats="ui_room_off_screen_state"
        data-qa-enable={!isOutOfScreen}
        aria-label={tooltip}
        size="small"
        subVariant="clear"
        icon={<Icon of={isOutOfScreen ? MonitorOff : Monitor} size={18} />}
        iconColor={color}
        disabled={isDisabled || isBusy}
        onClick={() => void toggle()}
      />
    </Tooltip>
  );
};
