/*
 * Offers the steps that fit the state of the broadcast. While it runs, these are stopping and the
 * settings; before that, with saved settings, starting and the settings; with nothing saved, just
 * the setup. Starting goes through startSavedBroadcast and stopping through the broadcast's own
 * method, while the settings only raise a flag in the UI store.
 */
import Radio from 'lucide-react/icons/radio';
import Settings from 'lucide-react/icons/settings';
import Square from 'lucide-react/icons/square';
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import { startSavedBroadcast } from '../../../../Dialogs/RecordBroadcastSettingsDialog/startSavedBroadcast.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { Menu, MenuHeader } from '#ui-kit/components/Menu.tsx';
import { MenuItem } from '#ui-kit/components/MenuItem.tsx';
import { NewPopup, type NewPopupProps } from '#ui-kit/components/NewPopup.tsx';

/**
 * The props of whoever opens the menu are spread last on the popup and win over the values set
 * here.
 */
export const RecordBroadcastMenu = observer((props: NewPopupProps) => {
  const { t } = useTranslation();
  const { roomStore, uiStore } = useStores();
  const { isCompact } = uiStore;
  const { recordBroadcast } = roomStore;
  // The first two flags choose which items exist, the last two only disable them. A broadcast that
  // has started but can't be stopped yet keeps its stop item in sight, greyed out.
  const { isStarted, hasSavedSettings, canStart, canStop } = recordBroadcast;
  // Settings and setup share this handler and one id; they never stand in the menu together, so
  // the id stays unique in it.
  const openSettings = () => uiStore.setIsRecordBroadcastSettingsDialogOpen(true);

  // The compact form leaves out the fixed width of 280 and the header inside the menu. The popup
  // gets the title in both forms.
  return (
    <NewPopup
      alignment="bottom-right"
      isCompact={isCompact}
      title={t('records.broadcast.menu.title')}
      showSwipeIndicator
      {...props}
    >
      <Menu isCompact={isCompact} style={{ width: isCompact ? undefined : 280 }}>
        {!isCompact && <MenuHeader subtitle={t('records.broadcast.menu.title')} />}
        {isStarted && (
          <MenuItem
            id="broadcast-stop"
            variant="red"
            icon={<Icon of={Square} />}
            disabled={!canStop}
            onClick={() => void recordBroadcast.stopBroadcast()}
          >
            {t('records.broadcast.menu.stop')}
          </MenuItem>
        )}
        {!isStarted && hasSavedSettings && (
          <MenuItem
            id="broadcast-start"
            icon={<Icon of={Radio} />}
            disabled={!canStart}
            data-stats="room_startBroadcast"
            data-goal="retranslation_start"
            onClick={() => startSavedBroadcast(recordBroadcast)}
          >
            {t('records.broadcast.menu.start')}
          </MenuItem>
        )}
        {isStarted || hasSavedSettings ? (
          <MenuItem
            id="broadcast-settings"
            icon={<Icon of={Settings} />}
            data-stats="billing_tariff_click"
            data-stats-value="broadcast_disabled_tooltip"
            data-goal="plans"
            onClick={openSettings}
          >
            {t('records.broadcast.menu.settings')}
          </MenuItem>
        ) : (
          <MenuItem
            id="broadcast-settings"
            icon={<Icon of={Radio} />}
            data-stats="ui_room_record_broadcast_settings"
            onClick={openSettings}
          >
            {t('records.broadcast.menu.setup')}
          </MenuItem>
        )}
      </Menu>
    </NewPopup>
  );
});
