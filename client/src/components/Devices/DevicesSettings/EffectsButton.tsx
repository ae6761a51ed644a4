/*
 * Draws the button that opens the video effects by setting a flag in the UI store. It stays
 * disabled until the effects SDK is loaded, and also while there is nothing to apply effects to or
 * something else is under way.
 */
import Sparkles from 'lucide-react/icons/sparkles';
import { observer } from 'mobx-react-lite';
import type { MouseEvent } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { isByKey } from '#shared/isByKey.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';

/** Opens the effects for the own picture. */
export const EffectsButton = observer(() => {
  const { t } = useTranslation();
  const { participantStore, roomStore, uiStore } = useStores();
  const { isBusy, isLoaded } = roomStore.effectsSDK;
  // One of these is enough to block the button: the SDK isn't loaded, the effects panel is already
  // visible, the camera can't be used, the room is being joined, or the video is just being
  // changed.
  const isDisabled =
    !isLoaded ||
    uiStore.isEffectsPanelVisible ||
    !participantStore.deviceStore.canAccessVideoDevice ||
    roomStore.isRoomJoining ||
    participantStore.isEnableVideoLock;

  // The space bar belongs to the microphone.
  const open = (event: MouseEvent) => {
    // A click that was made by a key is dropped, so the dialog opens by pointer only.
    if (!isByKey(event)) uiStore.setIsVideoEffectsDialogOpen(true);
  };
  return (
    <IconButton
      id="effects"
      aria-label="effects"
      data-stats="ui_room_effects_dialog_open"
      icon={<Icon of={Sparkles} />}
      outerBorderOnHover
      loading={isBusy}
      disabled={isDisabled}
      tooltip={t('admin.videoEffects.visualEffects')}
      tooltipDisabled={!isLoaded || isBusy}
      tooltipProps={{ placement: 'left' }}
      onClick={open}
    />
  );
});
