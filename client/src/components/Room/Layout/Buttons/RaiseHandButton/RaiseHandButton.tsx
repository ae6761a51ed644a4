import Hand from 'lucide-react/icons/hand';
import { observer } from 'mobx-react-lite';
import { type MouseEvent, useRef } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { PUT_HAND_DOWN_TOAST } from '#modules/Room/PutHandDownAutomaticallyStore.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { EmitReactionWrapper } from '#ui-kit/components/EmitReactionWrapper.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import type { IconButtonProps } from '#ui-kit/components/IconButton.tsx';
import { ToolbarIconButton } from '#ui-kit/components/ToolbarButtons.tsx';
import { dismissToast } from '#ui-kit/toasts.tsx';

/** A click so soon after another one, or after its answer, is a slip: it must not take the hand down again. */
const REST_MS = 700;

export const RaiseHandButton = observer((props: IconButtonProps) => {
  const { t } = useTranslation();
  const { myPeer } = useStores().roomStore;
  const isRaised = Boolean(myPeer?.appData.isHandRaised);
  const restsSince = useRef(-REST_MS);

  const toggle = async ({ timeStamp }: MouseEvent) => {
    if (timeStamp - restsSince.current < REST_MS) return;
    restsSince.current = timeStamp;
    // It offers to keep the hand up.
    if (isRaised) dismissToast(PUT_HAND_DOWN_TOAST);
    await myPeer?.toggleRaiseHand();
    // Over a slow line people press again just as the hand goes up.
    restsSince.current = performance.now();
  };
  return (
    <ToolbarIconButton
      id="raise-hand"
      data-stats="ui_room_raise_hand"
      data-qa-enable={isRaised}
      // "Put hand down, pressed" would say that it is down.
      aria-label={t('common.raiseHand')}
      aria-pressed={isRaised}
      icon={
        <EmitReactionWrapper reactionAnchorName="raise-hand">
          <Icon of={Hand} />
        </EmitReactionWrapper>
      }
      tooltip={t(isRaised ? 'common.putHandDown' : 'common.raiseHand')}
      isSelected={isRaised}
      onClick={(event) => void toggle(event)}
      {...props}
    />
  );
});
