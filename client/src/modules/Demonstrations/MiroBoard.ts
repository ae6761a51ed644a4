/*
 * Adapts the common board class to Miro: the start and stop requests, the picker with its client
 * id and token, and the data of the tile. A chosen board goes out through onChosen, and what the
 * service reports comes back through makeSlotData. It also tells the rest of the client when
 * somebody else ended the participant's own board.
 */
import { settings } from '../../settings.ts';
import { pelQuintApiClient } from '../Api/PelQuintApiClient.ts';
import type { AuthStore } from '../Auth/AuthStore.ts';
import { eventBus } from '../Bus/eventBus.ts';
import type { RoomStore } from '../Room/RoomStore.ts';
import { CallEvent } from '#shared/busEvents.ts';
import { DemoSlotType } from '#shared/ui.ts';
import { DemoBoard, type OpenBoardPicker } from './DemoBoard.ts';
import { DemonstrationType } from './DemonstrationType.ts';
import type { Demonstration } from '../OutsideData/activeCall.ts';
import { textOf } from './RoomDemonstration.ts';

export class MiroBoard extends DemoBoard {
  constructor(room: RoomStore, authStore: AuthStore) {
    super(room, authStore, {
      boardType: DemonstrationType.Miro,
      boardApi: {
        startBoard: (board) => pelQuintApiClient.room.startMiro(board),
        stopBoard: (board) => pelQuintApiClient.room.stopMiro(board),
      },
      boardName: 'Miro',
      logName: 'MiroBoard',
      pickerScript: settings.miroPickerScript,
    });
  }

  protected override findPicker(): OpenBoardPicker | undefined {
    // Undefined until the picker's script has set the global, and read anew on each call.
    const { miroBoardsPicker: picker } = globalThis;
    if (!picker) return undefined;
    return (onChosen, onError) =>
      picker.open({
        clientId: settings.miroClientId,
        allowCreateAnonymousBoards: true,
        action: 'access-link',
        // Passed as a function, so the token is requested when the picker asks for it and not when
        // it opens.
        getToken: () => pelQuintApiClient.integrations.getMiroToken(),
        success: ({ id, accessLink, viewLink, name }) =>
          onChosen({ id, accessLink, type: DemoSlotType.MiroBoard, viewLink, name }),
        error: onError,
      });
  }

  /**
   * Two ids meet here: meta.id is that of the board, while the demonstration's own id is the one
   * that stopping and removing go by.
   */
  protected override makeSlotData({ id, meta, startedUserId }: Demonstration) {
    return {
      type: DemoSlotType.MiroBoard,
      id: textOf(meta.id),
      demonstrationId: id,
      accessLink: textOf(meta.accessLink),
      viewLink: textOf(meta.viewLink),
      // Whoever shares the board sends its name, of any length, and every page draws it.
      name: textOf(meta.name).slice(0, 200),
      startedUserId,
    };
  }

  /**
   * Called by removeSlot for a board that this participant started, unless endedByMe holds its id.
   * It runs before the tile is removed.
   */
  protected override onEndedByOthers() {
    eventBus.post(CallEvent.AdminTurnedOffMiroBoard, {});
  }
}

interface MiroBoardsPicker {
  open(options: {
    clientId: string;
    allowCreateAnonymousBoards: boolean;
    action: 'access-link';
    getToken(): Promise<string>;
    success(board: { id: string; accessLink: string; viewLink: string; name: string }): void;
    error(error: unknown): void;
  }): void;
}

declare global {
  // oxlint-disable-next-line no-var
  var miroBoardsPicker: MiroBoardsPicker | undefined;
}
