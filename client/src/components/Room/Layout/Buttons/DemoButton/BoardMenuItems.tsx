/*
 * Builds the board section of the demonstration menu from the flags of roomStore.demoBoard. Those
 * flags decide which rows appear: change, stop, start, or a note on why nothing can be done.
 * Starting and changing share one handler that goes through useDemoStart, while stopping calls the
 * store directly.
 */
import Presentation from 'lucide-react/icons/presentation';
import RefreshCw from 'lucide-react/icons/refresh-cw';
import X from 'lucide-react/icons/x';
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import { DemonstrationType } from '#modules/Demonstrations/DemonstrationType.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { MenuDivider } from '#ui-kit/components/Menu.tsx';
import { MenuItem } from '#ui-kit/components/MenuItem.tsx';
import { DemoNote, DemoSectionTitle } from './DemoSectionTitle.tsx';
import { useDemoStart } from './useDemoStart.ts';

export const BoardMenuItems = observer(() => {
  const { t } = useTranslation();
  const { paymentStore, roomStore } = useStores();
  const { demoBoard, isDemoCountLimitExceed } = roomStore;
  const beginDemo = useDemoStart();
  const { boardName, boardType, canStartBoard, canStopBoard, isStartedByMe, isStopping, slot } = demoBoard;
  // Only the Miro board depends on the plan; with no plan loaded the feature counts as absent.
  const isBeyondPlan = boardType === DemonstrationType.Miro && !paymentStore.currentPlan?.features.miroBoard;
  // A board that already holds a slot keeps its section even beyond the plan, so the stop row
  // stays within reach. The change row is still held back by isBeyondPlan.
  if (isBeyondPlan && !slot) return null;

  const open = () => beginDemo(() => void demoBoard.openBoard());
  // Needed when there is neither a start nor a stop row, except when a board holds a slot and the
  // demo limit is reached as well. With no board and the limit reached, the note uses the
  // boardLimitNoBoard text; with a board slot and room left, boardLimit.
  const isNoteNeeded = !canStartBoard && !canStopBoard && (!slot || !isDemoCountLimitExceed);
  return (
    <>
      <DemoSectionTitle isUsedByMe={isStartedByMe} isAvailable={!slot}>
        {t('room.demo.board', { boardName })}
      </DemoSectionTitle>
      {isStartedByMe && !isBeyondPlan && (
        <MenuItem
          id="change-board"
          data-stats="ui_room_change_demo"
          icon={<Icon of={RefreshCw} />}
          disabled={isStopping}
          onClick={open}
        >
          {t('room.demo.boardChange', { boardName })}
        </MenuItem>
      )}
      {canStopBoard && (
        <MenuItem
          id="board-screensharing-stop"
          data-stats="ui_room_demo_board_state"
          icon={<Icon of={X} />}
          variant="red"
          disabled={isStopping}
          onClick={() => void demoBoard.stopBoard()}
        >
          {t('room.demo.boardStop', { boardName })}
        </MenuItem>
      )}
      {canStartBoard && (
        <MenuItem
          id="board-screensharing-start"
          data-stats="ui_room_demo_board_state"
          icon={<Icon of={Presentation} />}
          onClick={open}
        >
          {t('room.demo.boardStart', { boardName })}
        </MenuItem>
      )}
      {isNoteNeeded && (
        <DemoNote>
          {t(isDemoCountLimitExceed ? 'room.demo.boardLimitNoBoard' : 'room.demo.boardLimit', { boardName })}
        </DemoNote>
      )}
      <MenuDivider />
    </>
  );
});
