import { lock } from '../Api/lock.ts';
import type { RoomApi } from '../Api/families/RoomApi.ts';
import type { AuthStore } from '../Auth/AuthStore.ts';
import { SpecialSlotId } from '../Grid/slotViews.ts';
import type { RoomStore } from '../Room/RoomStore.ts';
import { loadScriptWithRetries } from '../Chunks/loadScript.ts';
import { DemoType } from '#shared/media.ts';
import { logger } from '../Telemetry/logger.ts';
import type { DemonstrationType } from './DemonstrationType.ts';
import { RoomDemonstration } from './RoomDemonstration.ts';

export type BoardType = typeof DemonstrationType.Miro | typeof DemonstrationType.Microboard;

interface BoardParams {
  boardType: BoardType;
  boardApi: { startBoard: RoomApi['startMiro']; stopBoard: RoomApi['stopMiro'] };
  /** Of the service whose board it is. */
  boardName: string;
  /** What the log calls it. */
  logName: string;
  /** Brings the window in which a person chooses a board. */
  pickerScript: string;
}

/** Opens the window in which a person chooses a board. Who closes it without a choice is not heard of again. */
export type OpenBoardPicker = (onChosen: (meta: object) => void, onError: (error: unknown) => void) => void;

/** An online whiteboard of another service in a tile. */
export abstract class DemoBoard extends RoomDemonstration<
  | 'room.demo.boardStartError'
  | 'room.demo.boardStopError'
  | 'errors.boardPickerError'
  | (typeof obstacleTexts)[keyof typeof obstacleTexts]
> {
  constructor(
    room: RoomStore,
    authStore: AuthStore,
    private readonly params: BoardParams,
  ) {
    super(room, authStore, {
      type: params.boardType,
      slotId: SpecialSlotId.Board,
      demoType: DemoType.Board,
      inUse: obstacleTexts.running,
      log: {
        store: 'DemoBoard',
        subject: 'Board',
        updated: 'Board updated',
        missing: 'DemoBoard: Demonstration not found',
        cases: { start: 'startBoard', stop: 'stopBoard', updated: 'handleDemonstrationsUpdate' },
      },
    });
    this.stopWithPermission(() => this.stopBoard());
  }

  get boardType() {
    return this.params.boardType;
  }
  get boardName() {
    return this.params.boardName;
  }
  get canStartBoard() {
    return this.canStart;
  }
  get canStopBoard() {
    return this.canStop;
  }

  /** Lets the person choose a board and shows it to all, in place of one that they showed before. */
  async openBoard() {
    const { logName: name } = this.params;
    if (!this.room.myPeer) return;
    if (this.slot && !this.isStartedByMe) {
      logger.error(`${name}: already have a board`, { case: 'openBoard' });
      return;
    }
    if (this.slot) {
      this.resetError();
      await this.stopBoard();
      if (this.error) return;
    }

    if (!this.findPicker()) await this.init();
    const openPicker = this.findPicker();
    if (!openPicker) {
      logger.error(`${name}: picker not loaded`, { case: 'openBoard' });
      return;
    }
    const { roomCall } = this.room;
    openPicker(
      (meta) => {
        // The people of another room were not meant.
        if (this.room.roomCall === roomCall) void this.startBoard(meta);
      },
      (error) => {
        this.handleError('errors.boardPickerError');
        logger.error(`${name}: board picker error`, { case: 'openBoard', error });
      },
    );
  }

  /** Loads the picker. Never fails. */
  async init() {
    const { logName, pickerScript } = this.params;
    if (this.findPicker()) return;
    try {
      await loadScriptWithRetries(pickerScript);
    } catch (error) {
      logger.error(`${logName}: failed to load picker`, { case: 'init', error });
    }
  }

  @lock('isStarting')
  async startBoard(meta: object) {
    if (this.obstacle) {
      this.handleError(obstacleTexts[this.obstacle]);
      return;
    }
    const { error } = await this.params.boardApi.startBoard({ ...this.requireRoom('start'), meta });
    if (error) this.handleError('room.demo.boardStartError');
  }

  @lock('isStopping')
  async stopBoard() {
    const room = this.requireRoom('stop');
    const { demonstrationId } = this;
    if (!demonstrationId || !this.canStop) return;
    await this.requestStop({ ...room, demonstrationId }, this.params.boardApi.stopBoard, 'room.demo.boardStopError');
  }

  protected abstract findPicker(): OpenBoardPicker | undefined;
}

const obstacleTexts = {
  running: 'room.demo.boardInUse',
  limit: 'room.demo.boardLimitNoBoard',
} as const;
