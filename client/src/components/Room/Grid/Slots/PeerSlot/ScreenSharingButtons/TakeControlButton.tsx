/*
 * Chooses what a tile offers for remote control: nothing, the button that ends it, a waiting
 * notice with cancel, or the button that asks. The choice is made anew on each render from the
 * room store and the shared remote control actions, and the first case that fits wins. A click
 * only starts an action; the next look follows from the state which that action changes.
 */
import MousePointerClick from 'lucide-react/icons/mouse-pointer-click';
import X from 'lucide-react/icons/x';
import { observer } from 'mobx-react-lite';
import { useRemoteControlActions } from '#hooks/useRemoteControlActions.ts';
import { useTranslation } from '#locales/useTranslation.ts';
import { getTakeControlTooltipKey } from '#modules/RemoteControl/remoteInput.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { isFirstClick } from '#shared/isFirstClick.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { MediaQuery } from '#ui-kit/constants.ts';
import { SlotButton } from '../../SlotButton.tsx';
import { RemoteInputButton } from './RemoteInputButton.tsx';
import styles from './ScreenSharingButtons.module.css';

interface TakeControlButtonProps {
  /** Whose screen the tile shows. */
  peerId: string;
  /** Somebody controls it already. */
  isRemoteControlled: boolean;
  /**
   * Hides the button altogether, unlike isRemoteControlled, which only disables it.
   */
  inUnavailable: boolean;
}

/** Asks for mouse and keyboard of the computer that the tile shows, and gives them back. */
export const TakeControlButton = observer(({ peerId, isRemoteControlled, inUnavailable }: TakeControlButtonProps) => {
  const { t } = useTranslation();
  const { myPeer, roomScreenVideoTracks, roomCustomVideoTracks } = useStores().roomStore;
  const actions = useRemoteControlActions();
  // Nobody takes control of their own computer, and before the own peer is known there is nothing
  // to compare with.
  if (!myPeer || myPeer.peerId === peerId || inUnavailable) return null;
  // Either of the two features is enough.
  if (!myPeer.features.canRemoteController() && !myPeer.features.canRegionRemoteController()) return null;

  // Comes before the waiting state, so that running control shows its own button even if a request
  // is still marked as open.
  if (actions.isController || actions.isControlled) return <RemoteInputButton />;

  if (actions.isRemoteControlRequested) {
    return (
      <>
        {/* A button of its own: the one that asks never hides its text. */}
        <SlotButton
          key="waiting"
          id="in-slot-waiting-for-demo-control"
          fullWidth
          disabled
          icon={<Icon of={MousePointerClick} />}
          text={t('remoteControl.waitingForPermission')}
          hideTextBreakPoint={MediaQuery.WIDTH_568}
        />
        <SlotButton
          id="in-slot-cancel-waiting-for-demo-control"
          variant="red"
          aria-label={t('common.cancel')}
          icon={<Icon of={X} />}
          onClick={(event) => isFirstClick(event) && void actions.abortRemoteControlRequest()}
        />
      </>
    );
  }

  // Screens and files count together: one screen and one file make 2, so asking is disabled; a
  // single demonstration makes 1 and leaves it possible. The same flag goes into the choice of the
  // tooltip.
  const hasSeveralDemos = roomScreenVideoTracks.length + roomCustomVideoTracks.length > 1;
  return (
    <SlotButton
      id="in-slot-take-demo-control"
      containerProps={{ id: 'in-slot-take-demo-control-container' }}
      icon={<Icon of={MousePointerClick} />}
      disabled={isRemoteControlled || hasSeveralDemos || actions.isBusy}
      tooltip={t(getTakeControlTooltipKey(isRemoteControlled, !inUnavailable, hasSeveralDemos))}
      tooltipProps={{ tooltipContainerProps: { className: styles.tooltip } }}
      onClick={(event) => isFirstClick(event) && void actions.requestRemoteControl(peerId)}
    />
  );
});
