/*
 * Shows a board under its access link in a tile that bears the board's name, and logs its coming
 * and going. A slot without an id is logged but not drawn.
 */
import Presentation from 'lucide-react/icons/presentation';
import { useEffect } from 'react';
import type { CustomSlotData } from '#modules/Grid/Slot.ts';
import type { DemoSlotType } from '#shared/ui.ts';
import { logger } from '#modules/Telemetry/logger.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { SlotWithHeader } from '../SlotWithHeader/SlotWithHeader.tsx';
import { BoardFrame } from './BoardFrame.tsx';

export const MiroBoardSlot = ({ slotData }: { slotData: MiroBoardData }) => {
  useEffect(() => {
    // No more than that: the links open the board to whoever has them, and its name is the author's.
    const context = { id: slotData.id, startedUserId: slotData.startedUserId };
    logger.info('MiroBoard: slot added', context);
    // Holds the context of its own run, so a removal carries the same ids as its addition. A new
    // slotData object logs a removal and then an addition.
    return () => logger.info('MiroBoard: slot removed', context);
  }, [slotData]);
  if (!slotData.id) return null;
  return (
    <SlotWithHeader icon={<Icon of={Presentation} size={20} />} title={slotData.name}>
      <BoardFrame title="miro" link={slotData.accessLink} />
    </SlotWithHeader>
  );
};

type MiroBoardData = Extract<CustomSlotData, { type: typeof DemoSlotType.MiroBoard }>;
