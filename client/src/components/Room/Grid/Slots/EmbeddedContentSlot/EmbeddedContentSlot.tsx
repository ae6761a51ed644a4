import ExternalLink from 'lucide-react/icons/external-link';
import Link from 'lucide-react/icons/link';
import { createElement, useMemo } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { getWebAddress, isEmbeddableAddress } from '#modules/Demonstrations/embeddedAddress.ts';
import type { CustomSlotData } from '#modules/Grid/Slot.ts';
import { getProductDomain } from '#shared/deployment.ts';
import type { DemoSlotType } from '#shared/ui.ts';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { Flex } from '#ui-kit/components/Flex.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { SlotWithHeader } from '../SlotWithHeader/SlotWithHeader.tsx';

/**
 * A web page that somebody shows to all. Most sites refuse to stand in a frame, so it is a guest page of the desktop
 * application, which has no part in ours; browsers have no such thing and show what it holds, a link. The tile stays
 * empty for an address that the dialog would have refused, and can still be closed.
 */
export const EmbeddedContentSlot = ({ slotData }: { slotData: EmbeddedContentData }) => {
  const { t } = useTranslation();
  const { url } = slotData;
  const address = useMemo(() => (isEmbeddableAddress(url) ? getWebAddress(url) : undefined), [url]);
  return (
    <SlotWithHeader icon={<Icon of={Link} size={20} />} title={t('room.demo.embeddedContent')}>
      {address &&
        createElement(
          'webview',
          {
            src: address,
            // The application looks only whether these are there.
            allowpopups: 'true',
            allowfullscreen: 'true',
            httpreferrer: `https://${getProductDomain()}/`,
            partition: 'persist:embedded-content',
            style: { display: 'flex', width: '100%', height: '100%', border: 'none' },
          },
          <LinkInstead address={address} />,
        )}
    </SlotWithHeader>
  );
};

const LinkInstead = ({ address }: { address: string }) => {
  const { t } = useTranslation();
  return (
    <Flex flexDirection="column" alignItems="center" gap={12} padding={8} margin="auto">
      <FigmaTypography center>{t('room.demo.embeddedContentInTab')}</FigmaTypography>
      <IconButton
        as="a"
        id="embedded-content-open"
        icon={<Icon of={ExternalLink} size={20} />}
        text={t('common.openInNewTab')}
        href={address}
        target="_blank"
        rel="noreferrer"
      />
    </Flex>
  );
};

type EmbeddedContentData = Extract<CustomSlotData, { type: typeof DemoSlotType.EmbeddedContent }>;
