/*
 * Ends the control of another one's computer: a click hands the controlled id from the room store
 * to finishControl. OwnScreen shows this button in place of the demo button while the user is the
 * controller, with a label in the bar and without one in the menu.
 */
import MonitorX from 'lucide-react/icons/monitor-x';
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import type { IconButtonProps } from '#ui-kit/components/IconButton.tsx';
import { ToolbarIconButton } from '#ui-kit/components/ToolbarButtons.tsx';
import { MediaQuery } from '#ui-kit/constants.ts';

/** Gives mouse and keyboard back to the one whose computer it is. */
export const FinishRemoteControlButton = observer(
  ({ showText = false, ...props }: { showText?: boolean } & IconButtonProps) => {
    const { t } = useTranslation();
    const { remoteControl } = useStores().roomStore;
    const { controlledId } = remoteControl;
    const text = t('remoteControl.finishRemoteControl');
    // Without a controlled id a click does nothing. The caller's props come last and so replace
    // the defaults, onClick included.
    return (
      <ToolbarIconButton
        id="finish-remote-control"
        variant="primary-red"
        icon={<Icon of={MonitorX} />}
        text={showText && text}
        hideTextBreakPoint={MediaQuery.COMMON_PANELS_VIEW_IN_ROOM_BP_MOBILE}
        tooltip={text}
        onClick={() => controlledId && void remoteControl.finishControl(controlledId)}
        {...props}
      />
    );
  },
);
