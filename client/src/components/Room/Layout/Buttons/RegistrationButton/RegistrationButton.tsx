/*
 * Opens the product's site from either of two shapes, a toolbar button with the brand's icon or a
 * menu item. Both take their id, statistics name and click handler from one object, so they act
 * alike, and the address carries the room's id and type.
 */
import LogOut from 'lucide-react/icons/log-out';
import { observer } from 'mobx-react-lite';
import { useMediaQuery } from '#ui-kit/hooks/useMediaQuery.ts';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { buildParticipantUtmQuery } from '#shared/campaign.ts';
import { PRODUCT_SITE_ORIGIN } from '#shared/constants.ts';
import { useTheme } from '#ui-kit/AppliedTheme.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { MenuItem } from '#ui-kit/components/MenuItem.tsx';
import { ToolbarIconButton } from '#ui-kit/components/ToolbarButtons.tsx';
import { MediaQuery } from '#ui-kit/constants.ts';

/** Leads guests to the product's site, where they can sign up. */
export const RegistrationButton = observer(({ subVariant = 'toolbar' }: { subVariant?: 'toolbar' | 'menuItem' }) => {
  const { t } = useTranslation();
  const { Icon: BrandIcon } = useTheme();
  const { roomStore, uiStore } = useStores();
  const isNarrow = useMediaQuery(MediaQuery.WIDTH_640);
  // Both queries run at every render, as hooks must; which one counts is chosen below.
  const isNarrowBesidePanel = useMediaQuery(MediaQuery.WIDTH_1024);

  const register = () => {
    const query = buildParticipantUtmQuery({ roomId: roomStore.id, roomType: roomStore.type, content: 'registration' });
    // A new tab leaves the call open, and noopener keeps the new page from reaching this window.
    window.open(`${PRODUCT_SITE_ORIGIN}?${query}`, '_blank', 'noopener');
  };
  const common = { id: 'registration', 'data-stats': 'ui_room_register', onClick: register } as const;

  if (subVariant === 'menuItem') {
    return (
      <MenuItem {...common} icon={<Icon of={LogOut} />}>
        {t('common.registration')}
      </MenuItem>
    );
  }
  // With the side panel open the 1024 query decides whether the text is hidden, without it the 640
  // one.
  return (
    <ToolbarIconButton
      {...common}
      icon={<BrandIcon width={24} height={24} aria-hidden />}
      text={t('common.registration')}
      hideText={uiStore.isSidePanelVisible ? isNarrowBesidePanel : isNarrow}
    />
  );
});
