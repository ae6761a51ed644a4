/*
 * Holds the rows about the window: full screen, picture-in-picture and its automatic opening.
 * Their state lives in the stores, and they render again when it changes. The full screen row
 * stays visible but disabled when it cannot act, whereas the picture-in-picture rows vanish when
 * the feature is not available.
 */
import Maximize from 'lucide-react/icons/maximize';
import Minimize from 'lucide-react/icons/minimize';
import PictureInPicture from 'lucide-react/icons/picture-in-picture';
import PictureInPicture2 from 'lucide-react/icons/picture-in-picture-2';
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { isRoomPage } from '#shared/address.ts';
import { logger } from '#modules/Telemetry/logger.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { MenuItem } from '#ui-kit/components/MenuItem.tsx';
import { Tooltip } from '#ui-kit/components/Tooltip.tsx';
import { GridViewMenuItemWithToggle } from './GridViewMenuItemWithToggle.tsx';

const texts = 'room.gridViewMenu.windowView.items';

export const PageFullScreenMenuItem = observer(() => {
  const { t } = useTranslation();
  const { uiStore } = useStores();
  const { isPageFullScreen, isSystemFullscreen } = uiStore;
  // Only the browser takes back what was entered with its own control.
  const isBrowsers = isSystemFullscreen && !isPageFullScreen;
  // The page's own full screen wins: with both flags true the row offers to stop. With only the
  // system's flag true the state is 'isSystem', and the row is disabled with a hint that explains
  // it.
  const state = isPageFullScreen ? 'stop' : isBrowsers ? 'isSystem' : 'start';

  const toggle = () => {
    logger.debug('Toggle page fullscreen');
    void uiStore.togglePageFullScreen();
  };
  return (
    <Tooltip
      title={t(`${texts}.pageFullScreen.${isBrowsers ? 'isSystemHint' : 'hint'}`)}
      placement="left"
      component={
        <MenuItem
          id="page-full-screen"
          data-stats="ui_room_full_screen_state"
          data-qa-enable={isPageFullScreen}
          icon={<Icon of={state === 'start' ? Maximize : Minimize} />}
          disabled={isBrowsers}
          onClick={toggle}
        >
          {t(`${texts}.pageFullScreen.${state}`)}
        </MenuItem>
      }
    />
  );
});

export const PipMenuItem = observer(() => {
  const { t } = useTranslation();
  const { eventStore, roomStore } = useStores();
  // A room and an event each have a picture-in-picture object of their own. The rest of the
  // component treats them alike.
  const pictureInPicture = isRoomPage() ? roomStore.grid.pictureInPicture : eventStore.pictureInPicture;
  const { isAvailable, isPiPOpen } = pictureInPicture;
  // Stands after the hooks, which must run in the same order on every render.
  if (!isAvailable) return null;

  const toggle = () => {
    logger.info(['Toggle PiP', isPiPOpen ? 'close' : 'open', 'in room by button'].join(' '));
    // The direction comes from the state at the last render, the same one that chose the icon and
    // the text, so a click does what the row says.
    void (isPiPOpen ? pictureInPicture.closePiP() : pictureInPicture.openPiP());
  };
  return (
    <Tooltip
      title={t(`${texts}.pip.hint`)}
      placement="left"
      component={
        <MenuItem
          id="pip"
          aria-label="pip"
          data-stats="ui_room_pip_state"
          data-qa-enable={isPiPOpen}
          icon={<Icon of={isPiPOpen ? PictureInPicture : PictureInPicture2} />}
          onClick={toggle}
        >
          {t(`${texts}.pip.${isPiPOpen ? 'stop' : 'start'}`)}
        </MenuItem>
      }
    />
  );
});

export const PipAutoOpenToggle = observer(() => {
  const { participantStore, roomStore } = useStores();
  const { isAvailable, autoPiP } = roomStore.grid.pictureInPicture;
  // Both are needed: picture-in-picture itself and its automatic opening. This row looks only at
  // the room's grid, so the menu shows it on the room page alone.
  if (!isAvailable || !autoPiP.isAvailable) return null;

  const toggle = () => {
    autoPiP.toggle();
    // Must come after the toggle, because it saves the value that the toggle has just set. The
    // other way round, the old value would be stored.
    participantStore.userSettings.setAutoPip(autoPiP.isEnabled);
  };
  return (
    <GridViewMenuItemWithToggle
      id="pip-auto-open"
      l10nKey={`${texts}.pipAutoReopenControl`}
      checked={autoPiP.isEnabled}
      onClick={toggle}
    />
  );
});
