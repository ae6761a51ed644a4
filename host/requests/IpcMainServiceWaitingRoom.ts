/*
 * Shows a question box for one waiting person or for the whole crowd, and sends the choice to the
 * main window as a message of its own. Both kinds go through `ask`, which keeps an abort
 * controller for each open box, so that a hide request can close it from outside. A box that ends
 * without a choice sends nothing.
 */
import { IpcWaitingRoomNames } from '../bridge/channels.ts';
import { aBoolean, aText, optional } from './checks.ts';
import type { IpcMainService } from './IpcMainService.ts';
import type { LoggerComponent } from '../app/LoggerComponent.ts';
import type { PageRequests } from './PageRequests.ts';
import { text } from '../texts.ts';
import type { PageBox } from '../windows/pageBox.ts';
import type { WindowComponent } from '../windows/WindowComponent.ts';

/** Asks whether people who wait may join, in boxes of its own: while the screen is shared the page's notices are not seen. */
export class IpcMainServiceWaitingRoom {
  private readonly logger: LoggerComponent;
  /** Of the open boxes, by the wait that each is about. */
  private readonly abortControllers = new Map<string, AbortController>();

  constructor(
    private readonly windows: WindowComponent,
    private readonly ipcMainService: IpcMainService,
    logger: LoggerComponent,
    private readonly requests: PageRequests,
  ) {
    this.logger = logger.scope('IpcMainServiceWaitingRoom');
  }

  initIpcHandlers() {
    const { requests } = this;
    const { showJoinRequest, hideJoinRequest, showCrowdJoinRequest, hideCrowdJoinRequest } = IpcWaitingRoomNames;
    requests.answer(showJoinRequest, (peerId, peerName) => this.showJoinRequest(peerId, peerName), aText, aText);
    // `optional` turns null into undefined as well, so either of them closes every box.
    requests.answer(hideJoinRequest, (peerId?: string) => this.hideJoinRequest(peerId), optional(aText));
    requests.answer(showCrowdJoinRequest, (isWebinar) => this.showCrowdJoinRequest(isWebinar), aBoolean);
    requests.answer(hideCrowdJoinRequest, () => this.hideCrowdJoinRequest());
  }

  /** Answers when the box has closed, as `showCrowdJoinRequest` does. */
  async showJoinRequest(peerId: string, peerName: string) {
    this.log('showJoinRequest', { peerId });
    const isAllowed = await this.ask(peerId, text('moderator.participantAwaits', { name: peerName }), [
      text('common.allow'),
      text('common.ignore'),
    ]);
    // False is an answer too and must be sent; only undefined means that nobody chose.
    if (isAllowed !== undefined) this.answer(peerId, isAllowed);
  }

  async showCrowdJoinRequest(isWebinar: boolean) {
    this.log('showCrowdJoinRequest', { isWebinar });
    // Completes the name of the text: true gives `waitingRoom.crowdWaitingSnackbarWebinar`. A
    // search for that full name does not lead here.
    const kind = isWebinar ? 'Webinar' : 'Conference';
    const isAllowed = await this.ask(CROWD, text(`waitingRoom.crowdWaitingSnackbar${kind}`), [
      text('waitingRoom.allowAll'),
      text('waitingRoom.ignoreAll'),
    ]);
    if (isAllowed !== undefined) this.answer(CROWD, isAllowed, true);
  }

  /** Without an id every box closes, that for the crowd included. */
  hideJoinRequest(peerId?: string) {
    this.log('hideJoinRequest', { peerId });
    const ended = peerId === undefined ? [...this.abortControllers.keys()] : [peerId];
    for (const key of ended) this.hide(key);
  }

  hideCrowdJoinRequest() {
    this.log('hideCrowdJoinRequest');
    this.hide(CROWD);
  }

  private hide(key: string) {
    this.abortControllers.get(key)?.abort('canceled');
    this.abortControllers.delete(key);
  }

  /** Undefined when the box was closed without an answer of the person. */
  private async ask(key: string, message: string, buttons: [allow: string, ignore: string]) {
    // A second request about the same wait replaces the first box, so there is at most one for
    // each key.
    this.hide(key);
    const abortController = new AbortController();
    this.abortControllers.set(key, abortController);
    // Button 1 is the one that ignores, and it is both default and cancel, so nobody is let in by
    // a hasty key.
    const question: PageBox = { kind: 'question', message, buttons, defaultButton: 1, cancelButton: 1 };
    try {
      const pressed = await this.ipcMainService.showBox(
        text('moderator.participantRequest'),
        question,
        abortController,
      );
      // The buttons count from 0, with allowing first: 0 gives true, 1 gives false. Their order in
      // the callers must stay.
      return pressed === undefined ? undefined : pressed === 0;
    } finally {
      // A replaced box may end after its successor has been entered under the same key. Without
      // the comparison it would delete the newer controller, and `hide` could no longer close that
      // box.
      if (this.abortControllers.get(key) === abortController) this.abortControllers.delete(key);
    }
  }

  private answer(...values: [peerId: string, isAllowed: boolean, isCrowd?: true]) {
    this.windows.mainWindow.window?.send(IpcWaitingRoomNames.joinRequestCallback, ...values);
  }

  private log(operation: string, values: object = {}) {
    this.logger.debug(`${operation}()`, { case: `IpcMainServiceWaitingRoom.${operation}`, ...values });
  }
}

/**
 * Stands where a person's id would, both as key in the map and as first value sent to the page.
 */
const CROWD = 'crowd';
