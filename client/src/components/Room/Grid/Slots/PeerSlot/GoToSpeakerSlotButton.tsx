import LocateFixed from 'lucide-react/icons/locate-fixed';
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { useGoToPeerControl } from '../../pagination/useGoToPeerControl.ts';
import { SlotButton } from '../SlotButton.tsx';

/** On the tile that follows the speaker: the way to the speaker's own tile when it is on another page. */
export const GoToSpeakerSlotButton = observer(() => {
  const { t } = useTranslation();
  const { lastActiveSpeaker } = useStores().roomStore.activeSpeakers;
  const { isGoToControlVisible, onGoToControlClick } = useGoToPeerControl(lastActiveSpeaker);
  if (!isGoToControlVisible) return null;
  return (
    <SlotButton
      id="dynamic-slot-go-to-peer"
      icon={<Icon of={LocateFixed} />}
      tooltip={t('room.dynamicSlot.goToPeer')}
      tooltipProps={{ placement: 'bottom-end' }}
      onClick={onGoToControlClick}
    />
  );
});
