/*
 * Adapts the common board class to Microboard: which requests start and stop one, which script
 * brings the picker and how it is opened. A choice in the picker goes to onChosen, and a
 * demonstration that the service reports is turned into the data of a tile by makeSlotData.
 */
import { settings } from '../../settings.ts';
import { pelQuintApiClient } from '../Api/PelQuintApiClient.ts';
import type { AuthStore } from '../Auth/AuthStore.ts';
import type { RoomStore } from '../Room/RoomStore.ts';
import { DemoSlotType } from '#shared/ui.ts';
import { DemoBoard, type OpenBoardPicker } from './DemoBoard.ts';
import { DemonstrationType } from './DemonstrationType.ts';
import type { Demonstration } from '../OutsideData/activeCall.ts';
import { textOf } from './RoomDemonstration.ts';

export class Microboard extends DemoBoard {
  constructor(room: RoomStore, authStore: AuthStore) {
    super(room, authStore, {
      boardType: DemonstrationType.Microboard,
      boardApi: {
        startBoard: (board) => pelQuintApiClient.room.startMicroboard(board),
        stopBoard: (board) => pelQuintApiClient.room.stopMicroboard(board),
      },
      boardName: 'Microboard',
      logName: 'Microboard',
      pickerScript: settings.microboardPickerScript,
    });
  }

  protected override findPicker(): OpenBoardPicker | undefined {
    // Looked up on each call, so a picker whose script arrived since the last one is found.
    const { microboardOpener: picker } = globalThis;
    if (!picker) return undefined;
    return (onChosen, onError) =>
      picker.selectBoard({
        // The picker gives two links and no id, so each board gets the same fixed one;
        // demonstrationId tells the tiles apart.
        success: ({ authorLink, visitorsLink }) =>
          onChosen({ id: 'microboard', authorLink, visitorsLink, type: DemoSlotType.Microboard }),
        error: onError,
        // Closing the picker without a choice calls neither onChosen nor onError.
        cancel() {},
      });
  }

  /**
   * The meta values are not known to be text: textOf turns a missing link, or a number, into ''.
   */
  protected override makeSlotData({ id, meta, startedUserId }: Demonstration) {
    return {
      type: DemoSlotType.Microboard,
      id: textOf(meta.id),
      demonstrationId: id,
      authorLink: textOf(meta.authorLink),
      visitorsLink: textOf(meta.visitorsLink),
      startedUserId,
    };
  }
}

interface MicroboardOpener {
  selectBoard(callbacks: {
    success(board: { authorLink: string; visitorsLink: string }): void;
    error(error: unknown): void;
    cancel(): void;
  }): void;
}

declare global {
  // oxlint-disable-next-line no-var
  var microboardOpener: MicroboardOpener | undefined;
}
