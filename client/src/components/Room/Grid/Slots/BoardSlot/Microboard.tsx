/*
 * Shows a board in a tile, under one of the two links that the slot carries. Both links have to be
 * there although one is used; if either is lacking, an error is logged and nothing is drawn. On a
 * mobile device the link is changed before BoardFrame gets it.
 */
import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import type { CustomSlotData } from '#modules/Grid/Slot.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { deviceDetector } from '#shared/deviceDetector.ts';
import type { DemoSlotType } from '#shared/ui.ts';
import { parseUrl } from '#shared/urlQueryService.ts';
import { logger } from '#modules/Telemetry/logger.ts';
import { SlotWithHeader } from '../SlotWithHeader/SlotWithHeader.tsx';
import { BoardFrame } from './BoardFrame.tsx';

/** Whoever started it works on the board; the others visit it. */
export const MicroboardSlot = observer(({ slotData }: { slotData: MicroboardData }) => {
  const { isStartedByMe } = useStores().roomStore.demoBoard;
  const { authorLink, visitorsLink } = slotData;
  const isComplete = Boolean(authorLink && visitorsLink);
  useEffect(() => {
    if (isComplete) return;
    // Logs whether the links exist, not the links themselves.
    const has = { hasAuthorLink: Boolean(authorLink), hasVisitorsLink: Boolean(visitorsLink) };
    logger.error('Microboard: invalid link', { case: 'Microboard component', ...has });
  }, [isComplete, authorLink, visitorsLink]);
  if (!isComplete) return null;

  const link = isStartedByMe ? authorLink : visitorsLink;
  return (
    <SlotWithHeader>
      <BoardFrame id="demo-board" title="microboard" link={deviceDetector.isMobileDevice ? withoutPanel(link) : link} />
    </SlotWithHeader>
  );
});

/** A phone has no room for the board's list of people. */
function withoutPanel(link: string) {
  // An existing userPanel is replaced, not doubled: '?userPanel=true' becomes '?userPanel=false'.
  // A link that does not parse is returned as it came.
  const url = parseUrl(link);
  url?.searchParams.set('userPanel', 'false');
  return url?.href ?? link;
}

type MicroboardData = Extract<CustomSlotData, { type: typeof DemoSlotType.Microboard }>;
