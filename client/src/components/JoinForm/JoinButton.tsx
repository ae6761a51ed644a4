/*
 * Draws the join button with the text, click handler and blocked state that useJoinClick supplies.
 * The caller's props are spread first, so size, variant, text and loading can't be overridden. A
 * blocked join also shows the loader; the caller's own "disabled" doesn't.
 */
import { observer } from 'mobx-react-lite';
import { IconButton, type IconButtonProps } from '#ui-kit/components/IconButton.tsx';
import { useJoinClick } from './useJoinClick.ts';

/** Starts the join, unless it was given another click. */
export const JoinButton = observer(({ id = 'join', onClick, disabled = false, ...buttonProps }: IconButtonProps) => {
  const { handleJoinClick, disabled: isJoinBlocked, joinButtonText } = useJoinClick();
  return (
    <IconButton
      {...buttonProps}
      id={id}
      data-stats="ui_room_screen2_click_start_call"
      data-goal="callsettings_start"
      size="large"
      variant="primary"
      text={joinButtonText}
      loading={isJoinBlocked}
      disabled={isJoinBlocked || disabled}
      onClick={onClick ?? handleJoinClick}
    />
  );
});
