/*
 * Plays a broadcast in a tile with a header, in a player whose address is built from the slot's
 * embedAlias. Without an alias there is nothing to play: a warning is logged and the tile stays
 * empty.
 */
import Play from 'lucide-react/icons/play';
import { useEffect } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import type { CustomSlotData } from '#modules/Grid/Slot.ts';
import { DemoSlotType } from '#shared/ui.ts';
import { logger } from '#modules/Telemetry/logger.ts';
import { settings } from '../../../../../settings.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { KinescopePlayer } from '../../../../KinescopePlayer/KinescopePlayer.tsx';
import { SlotWithHeader } from '../SlotWithHeader/SlotWithHeader.tsx';

/** The stream that a participant broadcasts into the call. */
export const BroadcastSlot = ({ slotData }: { slotData: BroadcastData }) => {
  const { t } = useTranslation();
  const { id: demonstrationId, embedAlias, streamId } = slotData;
  // Depends on the three values rather than on slotData, so a new object with the same values does
  // not repeat the warning.
  useEffect(() => {
    if (embedAlias) return;
    const context = { case: 'broadcast.missingEmbedAlias', demonstrationId, streamId };
    logger.warn('Broadcast: slot has no embedAlias', context);
  }, [embedAlias, demonstrationId, streamId]);
  // Has to come after the effect, or the warning would never be sent. Below, the alias is encoded
  // to stay one segment of the path: 'a/b' becomes 'a%2Fb'.
  if (!embedAlias) return null;

  return (
    <SlotWithHeader icon={<Icon of={Play} size={20} />} title={t('room.demo.broadcast')}>
      <KinescopePlayer
        url={`${settings.kinescopeOrigin}/embed/${encodeURIComponent(embedAlias)}`}
        autoPlay
        title="Broadcast"
        place="broadcast-slot"
        allow="autoplay; fullscreen; picture-in-picture; encrypted-media;"
        style={{ height: '100%', aspectRatio: 'auto', background: '#000' }}
      />
    </SlotWithHeader>
  );
};

type BroadcastData = Extract<CustomSlotData, { type: typeof DemoSlotType.Broadcast }>;
