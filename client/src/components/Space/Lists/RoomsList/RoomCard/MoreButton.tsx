/*
 * Gathers the secondary actions of a room card in a menu behind one button. The actions arrive as
 * an object from the card and are handed to the menu, whose three items each call one of them:
 * access links, settings or statistics. Nothing is opened or loaded here.
 */
import Ellipsis from 'lucide-react/icons/ellipsis';
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { DropDownButton, type MenuElementProps } from '#ui-kit/components/DropDownButton.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { Menu } from '#ui-kit/components/Menu.tsx';
import { NewPopup } from '#ui-kit/components/NewPopup.tsx';
import { AccessLinksButton, RoomAnalyticsButton, type RoomActions, RoomSettingsButton } from './SecondaryButtons.tsx';

/** On a narrow card all that has no room on it. */
export const MoreButton = ({ actions }: { actions: RoomActions }) => {
  // The button shows only an icon, so its aria-label is what names it to a screen reader.
  const { t } = useTranslation();
  return (
    <DropDownButton
      id="room-card-more"
      size="small"
      subVariant="clear"
      icon={<Icon of={Ellipsis} />}
      aria-label={t('common.settings')}
      menu={<MoreButtonMenu actions={actions} />}
    />
  );
};

/**
 * actions is taken out of the props, and the rest goes on to the popup.
 */
const MoreButtonMenu = observer(({ actions, ...popupProps }: MenuElementProps & { actions: RoomActions }) => {
  const { t } = useTranslation();
  // One flag sets the layout of both popup and menu, which keeps the two in step.
  const { isMobileDeviceOrCompactView } = useStores().uiStore;
  return (
    <NewPopup
      {...popupProps}
      isCompact={isMobileDeviceOrCompactView}
      title={t('common.settings')}
      alignment="bottom-right"
      showSwipeIndicator
    >
      <Menu isCompact={isMobileDeviceOrCompactView}>
        <AccessLinksButton compact onClick={actions.openAccessLinks} />
        <RoomSettingsButton compact onClick={actions.openSettings} />
        <RoomAnalyticsButton compact onClick={actions.openStatistics} />
      </Menu>
    </NewPopup>
  );
});
