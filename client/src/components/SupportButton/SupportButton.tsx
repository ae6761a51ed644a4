/*
 * Renders a button that opens the support chat, either in line or floating in a corner of the
 * window through a portal. One hook decides whether it may be seen at all, another picks the
 * corner for the current view. Clicking passes the id of the current space, if there is one, to
 * the chat service and shows a loading state meanwhile. Nothing is rendered by the wrapper's
 * content until the visibility check has let it through.
 */
import CircleQuestionMark from 'lucide-react/icons/circle-question-mark';
import MessageCircle from 'lucide-react/icons/message-circle';
import MessagesSquare from 'lucide-react/icons/messages-square';
import { observer } from 'mobx-react-lite';
import { type CSSProperties, useState } from 'react';
import { useLocation } from 'react-router';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { isMobileProfilePage, isPromoPage } from '#shared/address.ts';
import { deviceDetector } from '#shared/deviceDetector.ts';
import { ZIndex } from '#ui-kit/constants.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton, type IconButtonProps } from '#ui-kit/components/IconButton.tsx';
import { Portal } from '#ui-kit/components/Portal.tsx';
import { useTimeout } from '#ui-kit/hooks/useTimer.ts';
import { NotWhiteLabelIFrame } from '../Common/Visibility/Visibility.tsx';

interface SupportButtonProps extends IconButtonProps {
  /** Round, in the corner of the window, and away where it would be in the way. */
  isFloating?: boolean;
  isPrimary?: boolean;
  /**
   * Wins over the icon that the floating or the in-line form would have.
   */
  isChatIcon?: boolean;
  /** Of a floating button: wins over its usual place. */
  style?: CSSProperties;
}

/** Opens the support chat. */
export const SupportButton = observer((props: SupportButtonProps) => {
  const { isFloating = false, isPrimary = false, isChatIcon = false, style, ...others } = props;
  const { t } = useTranslation();
  const { rootStore, spaceStore } = useStores();
  const { carrotQuest } = rootStore;
  const [isOpening, setOpening] = useState(false);
  // The window of the chat takes a moment to appear.
  const [calmSoon] = useTimeout(() => setOpening(false), 1000);
  const corner = useCorner();
  // Stands after the other hooks on purpose: React needs the same hooks in the same order on each
  // render, so no return may come before them.
  if (useIsHidden(isFloating)) return null;

  const open = async () => {
    // A second click during the opening is dropped.
    if (isOpening) return;
    setOpening(true);
    await carrotQuest.openChat(spaceStore.space?.id);
    // The loading state ends one second after the call has finished. If the call takes 300 ms, the
    // button is busy for about 1300 ms.
    calmSoon();
  };
  const floatingIcon = isFloating ? MessagesSquare : CircleQuestionMark;
  // The remaining props are spread after the defaults, so a caller can replace the tooltip, the
  // variant or the icon. The style and the click handler come after them and stay as set here.
  const button = (
    <IconButton
      id="support"
      data-stats="ui_room_help"
      variant={isPrimary || isFloating ? 'primary' : undefined}
      icon={<Icon of={isChatIcon ? MessageCircle : floatingIcon} />}
      tooltip={t('room.supportChat')}
      tooltipProps={{ placement: isFloating ? 'left' : 'bottom' }}
      loading={isOpening}
      disabled={isOpening}
      {...others}
      style={isFloating ? { borderRadius: 24 } : style}
      onClick={() => void open()}
    />
  );
  // The floating form sits one layer below dialogs, so that an open dialog covers it. The given
  // style is spread after the corner and can move it.
  return (
    <NotWhiteLabelIFrame>
      {isFloating ? (
        <Portal>
          <div style={{ position: 'fixed', zIndex: ZIndex.DIALOG - 1, ...corner, ...style }}>{button}</div>
        </Portal>
      ) : (
        <div id="support-button-container">{button}</div>
      )}
    </NotWhiteLabelIFrame>
  );
});

/** Clear of what stands in the corner of each view. */
function useCorner(): CSSProperties {
  const { uiStore } = useStores();
  // The first match wins, so the popup view is settled before the size of the window is looked at.
  if (uiStore.isChatPopupView) return { right: 62, bottom: 7 };
  if (!uiStore.isMobileDeviceOrCompactView) return { right: 27, bottom: 27 };
  // A tablet whose width is not compact gets 70 pixels from the bottom, other devices in this
  // branch get 7.
  return { right: 7, bottom: deviceDetector.isTablet && !uiStore.isCompactWidth ? 70 : 7 };
}

/**
 * The checks run from the general to the particular. The last one concerns only a missing plan:
 * the button then stays hidden on a room address or once a space is loaded, while other pages show
 * it without waiting for a plan.
 */
function useIsHidden(isFloating: boolean): boolean {
  const { rootStore, roomStore, eventStore, paymentStore, spaceStore } = useStores();
  // Lower case, so that "/Room/" in an address is recognised like "/room/".
  const path = useLocation().pathname.toLowerCase();
  if (rootStore.carrotQuest.isDisabled) return true;
  const { isBetweenCalls } = rootStore.participantStore;
  // Only the floating form gives way here. A button placed in line stays available during a call.
  if (isFloating && (roomStore.isRoomJoined || eventStore.isEventJoined || isBetweenCalls)) return true;
  if (isPromoPage() || isMobileProfilePage()) return true;
  // Who may ask depends on the plan.
  return !paymentStore.currentPlan && (path.includes('/room/') || Boolean(spaceStore.space?.id));
}
