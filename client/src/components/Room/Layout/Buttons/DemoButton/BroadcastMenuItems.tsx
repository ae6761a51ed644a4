/*
 * Builds the broadcast section of the demonstration menu for the Broadcast it is given. A single
 * row both starts and stops: canStopBroadcast picks its icon, colour, text and handler, and a
 * start goes through useDemoStart first. Where neither is possible a note takes the place of that
 * row.
 */
import Info from 'lucide-react/icons/info';
import Play from 'lucide-react/icons/play';
import X from 'lucide-react/icons/x';
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import type { Broadcast } from '#modules/Demonstrations/Broadcast.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { MenuDivider } from '#ui-kit/components/Menu.tsx';
import { MenuItem } from '#ui-kit/components/MenuItem.tsx';
import { DemoNote, DemoSectionTitle } from './DemoSectionTitle.tsx';
import { useDemoStart } from './useDemoStart.ts';

export const BroadcastMenuItems = observer(({ broadcast }: { broadcast: Broadcast }) => {
  const { t } = useTranslation();
  const { isDemoCountLimitExceed } = useStores().roomStore;
  const beginDemo = useDemoStart();
  const { canStopBroadcast: canStop, hasBroadcastSlot, hasInfo, isStartedByMe } = broadcast;
  // Whoever can stop the broadcast never sees the note. Otherwise an occupied broadcast slot
  // brings it, and so does a reached demo limit, unless the broadcast was started by me. For
  // example, with no broadcast slot, the limit reached and isStartedByMe false, the note is shown
  // instead of a start that has no place left.
  const isTaken = !canStop && (hasBroadcastSlot || (isDemoCountLimitExceed && !isStartedByMe));

  return (
    <>
      <DemoSectionTitle isUsedByMe={hasInfo} isAvailable={!hasBroadcastSlot}>
        {t('room.demo.broadcast')}
      </DemoSectionTitle>
      {hasInfo && (
        <MenuItem
          id="broadcast-info"
          data-stats="ui_room_broadcast_info"
          icon={<Icon of={Info} />}
          onClick={() => broadcast.setIsBroadcastInfoDlgVisible(true)}
        >
          {t('room.demo.broadcastInfo')}
        </MenuItem>
      )}
      {isTaken ? (
        <DemoNote>{t('room.demo.broadcastLimit')}</DemoNote>
      ) : (
        <MenuItem
          id="broadcast"
          data-stats="ui_room_broadcast_state"
          data-goal={canStop ? undefined : 'translation_start'}
          icon={<Icon of={canStop ? X : Play} />}
          variant={canStop ? 'red' : undefined}
          disabled={broadcast.isStarting || broadcast.isStopping}
          onClick={() => (canStop ? void broadcast.stopBroadcast() : beginDemo(() => void broadcast.startBroadcast()))}
        >
          {t(canStop ? 'room.demo.broadcastStop' : 'room.demo.broadcastStart')}
        </MenuItem>
      )}
      <MenuDivider />
    </>
  );
});
