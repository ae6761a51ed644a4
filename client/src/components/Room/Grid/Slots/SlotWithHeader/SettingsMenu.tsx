/*
 * Builds the options popup of a demonstration tile: a reload item, then an item to stop what the
 * tile shows. The tile comes from the slot context, the right to stop and the progress of stopping
 * from the store of each kind of content. Reloading is left to the caller through onReload.
 */
import RefreshCw from 'lucide-react/icons/refresh-cw';
import X from 'lucide-react/icons/x';
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { Menu } from '#ui-kit/components/Menu.tsx';
import { MenuItem } from '#ui-kit/components/MenuItem.tsx';
import { Popup, type PopupProps } from '#ui-kit/components/Popup.tsx';
import { useGridSlot } from '../../useGridSlot.ts';

/** For a board, a broadcast or a web page: loads it again or ends it. */
export const SettingsMenu = observer(({ onReload, ...popupProps }: PopupProps & { onReload(): void }) => {
  const { t } = useTranslation();
  const { slot } = useGridSlot();
  const { demoBoard, broadcast, embeddedContent } = useStores().roomStore;
  // This stands below the hooks, as React needs them called in the same order in each render.
  if (!slot.isDemoSlot || slot.isPeerSlot()) return null;

  // An entry is false unless the tile is of its kind and the viewer may stop it. A board that may
  // be stopped gives [board, false, false], and the filter leaves one item.
  const stops = [
    slot.isDemoBoardSlot &&
      demoBoard.canStopBoard && {
        id: 'board-stop',
        text: t('room.demo.boardStop', { boardName: demoBoard.boardName }),
        isStopping: demoBoard.isStopping,
        // Called on the store, so that `this` still holds after the list below has taken stop out
        // of its entry.
        stop: () => demoBoard.stopBoard(),
      },
    slot.isBroadcastSlot &&
      broadcast.canStopBroadcast && {
        id: 'broadcast-stop',
        text: t('room.demo.broadcastStop'),
        isStopping: broadcast.isStopping,
        stop: () => broadcast.stopBroadcast(),
      },
    slot.isEmbeddedContentSlot &&
      embeddedContent.canStopEmbeddedContent && {
        id: 'embedded-content-stop',
        text: t('room.demo.embeddedContentStop'),
        isStopping: embeddedContent.isStopping,
        stop: () => embeddedContent.stopEmbeddedContent(),
      },
  ].filter((item) => item !== false);

  // A stop item is disabled while its store reports that stopping is under way, which keeps a
  // second click from starting it again.
  return (
    <Popup alignment="left-bottom" {...popupProps}>
      <Menu>
        <MenuItem id="reload" icon={<Icon of={RefreshCw} />} onClick={onReload}>
          {t('common.reload')}
        </MenuItem>
        {stops.map(({ id, text, isStopping, stop }) => (
          <MenuItem
            key={id}
            id={id}
            variant="red"
            icon={<Icon of={X} />}
            disabled={isStopping}
            onClick={() => void stop()}
          >
            {text}
          </MenuItem>
        ))}
      </Menu>
    </Popup>
  );
});
