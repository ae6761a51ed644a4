/*
 * Opens a popup with the controls that ControlPanel hides at the current width. The menu renders
 * the same shared controls as the bar and leaves the choice to ToolbarHideRules in its menu form,
 * whose media queries are the reverse of the bar's. A control added to one of the two places
 * therefore has to be added to the other.
 */
import Ellipsis from 'lucide-react/icons/ellipsis';
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { Popup, type PopupProps } from '#ui-kit/components/Popup.tsx';
import { ToolbarDropDownButton } from '#ui-kit/components/ToolbarButtons.tsx';
import { ZIndex } from '#ui-kit/constants.ts';
import { isGuestInWebinar } from '../isGuestInWebinar.ts';
import styles from './ControlPanel.module.css';
import { OwnScreen, SharedControl } from './SharedControls.tsx';
import { ToolbarHideRules } from './ToolbarHideRules.tsx';

/** Leads to the controls that the window has no room for. */
export const MoreControlsButton = () => {
  const { t } = useTranslation();
  return (
    <ToolbarDropDownButton
      id="more-controls-button"
      aria-label={t('common.options')}
      icon={<Icon of={Ellipsis} />}
      menu={<MoreControlsMenu />}
    />
  );
};

export const MoreControlsMenu = observer((props: PopupProps) => {
  // In the compact view the cover lies at DIALOG - 2, the popup above it at DIALOG - 1, and
  // dialogs above both. Otherwise the spread of false adds nothing and Popup keeps its own layers.
  const { roomStore, uiStore } = useStores();
  // Dialogs that open from here come over it.
  const underDialogs = uiStore.isCompact && { zIndex: ZIndex.DIALOG - 1, zIndexCover: ZIndex.DIALOG - 2 };

  // At 700 px, for somebody who is no webinar guest, gridView and polls show up here, while
  // announcements, with its limit of 680, is hidden because the bar still has it.
  return (
    <Popup alignment="left-top" {...underDialogs} {...props}>
      <div id="more-controls-menu" className={styles.menu}>
        <ToolbarHideRules toolbarId="more-controls-menu" isMenu isGuestInWebinar={isGuestInWebinar(roomStore)} />
        <SharedControl of="settings" />
        <SharedControl of="gridView" />
        <SharedControl of="announcements" />
        <SharedControl of="chat" />
        <SharedControl of="polls" />
        <SharedControl of="users" />
        <OwnScreen />
      </div>
    </Popup>
  );
});
