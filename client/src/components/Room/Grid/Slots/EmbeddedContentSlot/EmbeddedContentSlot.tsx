import Link from 'lucide-react/icons/link';
import { createElement, useMemo } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { getWebAddress, isEmbeddableAddress } from '#modules/Demonstrations/embeddedAddress.ts';
import type { CustomSlotData } from '#modules/Grid/Slot.ts';
import { hotkeysManager } from '#modules/Hotkeys/HotkeysManager.ts';
import { getProductDomain } from '#shared/deployment.ts';
import type { DemoSlotType } from '#shared/ui.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { SlotWithHeader } from '../SlotWithHeader/SlotWithHeader.tsx';

/**
 * A web page that somebody shows to all. Most sites refuse to stand in a frame, so it is a guest page of the desktop
 * application, which has no part in ours; browsers have no such thing and leave the tile empty. So does an address that
 * the dialog would have refused: its tile can still be closed.
 */
export const EmbeddedContentSlot = ({ slotData }: { slotData: EmbeddedContentData }) => {
  const { t } = useTranslation();
  const { url } = slotData;
  const address = useMemo(() => (isEmbeddableAddress(url) ? getWebAddress(url) : undefined), [url]);
  return (
    <SlotWithHeader icon={<Icon of={Link} size={20} />} title={t('room.demo.embeddedContent')}>
      {address &&
        createElement('webview', {
          ref: hotkeysManager.watchFrame,
          src: address,
          // The application looks only whether these are there.
          allowpopups: 'true',
          allowfullscreen: 'true',
          httpreferrer: `https://${getProductDomain()}/`,
          partition: 'persist:embedded-content',
          style: { display: 'flex', width: '100%', height: '100%', border: 'none' },
        })}
    </SlotWithHeader>
  );
};

type EmbeddedContentData = Extract<CustomSlotData, { type: typeof DemoSlotType.EmbeddedContent }>;
