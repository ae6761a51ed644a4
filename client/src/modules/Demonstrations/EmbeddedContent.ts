/*
 * Shows a web page to the room in a tile and runs the dialog that asks for its address.
 * startEmbeddedContent sends the address as the demonstration's meta; makeSlotData later reads it
 * back from the demonstration to fill the tile. The dialog and the start share one error field, so
 * opening, closing or a new attempt clears the last message. A failed start leaves the dialog open
 * with its error, a successful one closes it.
 */
import { action, observable, reaction, runInAction } from 'mobx';
import { lock } from '../Api/lock.ts';
import { pelQuintApiClient } from '../Api/PelQuintApiClient.ts';
import type { AuthStore } from '../Auth/AuthStore.ts';
import { eventBus } from '../Bus/eventBus.ts';
import { SpecialSlotId } from '../Grid/slotViews.ts';
import type { Demonstration } from '../OutsideData/activeCall.ts';
import type { RoomStore } from '../Room/RoomStore.ts';
import { CallEvent } from '#shared/busEvents.ts';
import { DemoType } from '#shared/media.ts';
import { DemoSlotType } from '#shared/ui.ts';
import { DemonstrationType } from './DemonstrationType.ts';
import { RoomDemonstration, textOf } from './RoomDemonstration.ts';

/** A web page in a tile. */
export class EmbeddedContent extends RoomDemonstration<
  | 'room.demo.embeddedContentStartError'
  | 'room.demo.embeddedContentStopError'
  | (typeof obstacleTexts)[keyof typeof obstacleTexts]
> {
  /** The dialog that asks for the address. */
  @observable accessor isDialogVisible = false;

  constructor(room: RoomStore, authStore: AuthStore) {
    super(room, authStore, {
      type: DemonstrationType.EmbeddedContent,
      slotId: SpecialSlotId.EmbeddedContent,
      demoType: DemoType.EmbeddedContent,
      inUse: obstacleTexts.running,
      log: {
        store: 'EmbeddedContent',
        subject: 'EmbeddedContent',
        updated: 'Embedded content updated',
        missing: 'EmbeddedContent: Demonstration not found',
        cases: { start: 'embeddedContent.start', stop: 'embeddedContent.stop', updated: 'embeddedContent.updated' },
      },
    });
    this.stopWithPermission(() => this.stopEmbeddedContent());
    // What is being written was meant for the people of the last room.
    this.reactionDisposers.push(
      reaction(
        () => room.id,
        () => this.closeDialog(),
        { name: 'EmbeddedContent room change' },
      ),
    );
  }

  get hasSlot() {
    return this.slot !== null;
  }
  get canStartEmbeddedContent() {
    return this.canStart;
  }
  get canStopEmbeddedContent() {
    return this.canStop;
  }

  @action openDialog() {
    this.error = null;
    this.isDialogVisible = true;
  }
  @action closeDialog() {
    this.error = null;
    this.isDialogVisible = false;
  }

  /** Closes the dialog when the page is on its way to the others. */
  @lock('isStarting')
  async startEmbeddedContent(url: string) {
    // Cleared first, so that a message seen afterwards belongs to this attempt.
    this.resetError();
    // The obstacle is itself the key of the text: 'running' gives the embeddedContentLimit text,
    // 'limit' the embeddedContentLimitNoSlot one. No request is sent.
    if (this.obstacle) {
      this.handleError(obstacleTexts[this.obstacle]);
      return;
    }
    // This id is the same for each page shown; the tile takes its id from the demonstration
    // instead.
    const meta = { id: 'embeddedContent', type: DemoSlotType.EmbeddedContent, url };
    const { error } = await pelQuintApiClient.room.startEmbeddedContent({ ...this.requireRoom('start'), meta });
    runInAction(() => {
      // closeDialog also clears the error, so it must not run after a failure: the message would
      // vanish with the dialog.
      if (error) this.handleError('room.demo.embeddedContentStartError');
      else this.closeDialog();
    });
  }

  @lock('isStopping')
  async stopEmbeddedContent() {
    const room = this.requireRoom('stop');
    const { demonstrationId } = this;
    // Ends quietly when nothing runs or the person may not stop it, so a needless call does no
    // harm.
    if (!demonstrationId || !this.canStop) return;
    await this.requestStop(
      { ...room, demonstrationId },
      (demonstration) => pelQuintApiClient.room.stopEmbeddedContent(demonstration),
      'room.demo.embeddedContentStopError',
    );
  }

  protected override makeSlotData({ id, meta, startedUserId }: Demonstration) {
    return { type: DemoSlotType.EmbeddedContent, id, url: textOf(meta.url), startedUserId };
  }

  protected override onEndedByOthers() {
    eventBus.post(CallEvent.AdminTurnedOffEmbeddedContent, {});
  }
}

/**
 * The keys must cover the values of `obstacle`, and `as const` makes the texts part of the class's
 * error type. The class stands above this constant, so it may be read in the constructor and
 * methods but not in a static field.
 */
const obstacleTexts = {
  running: 'room.demo.embeddedContentLimit',
  limit: 'room.demo.embeddedContentLimitNoSlot',
} as const;
