import { IpcWaitingRoomNames } from '../bridge/channels.ts';
import { aBoolean, aText, optional } from './checks.ts';
import type { IpcMainService } from './IpcMainService.ts';
import type { LoggerComponent } from '../app/LoggerComponent.ts';
import { PageRequests } from './PageRequests.ts';
import type { Runtime } from '../runtime/runtime.ts';
import { text } from '../texts.ts';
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
    private readonly runtime: Runtime,
  ) {
    this.logger = logger.scope('IpcMainServiceWaitingRoom');
  }

  initIpcHandlers() {
    const { mainWindow } = this.windows;
    const requests = new PageRequests(this.runtime, (sender) => mainWindow.isOwnPage(sender), this.logger);
    const { showJoinRequest, hideJoinRequest, showCrowdJoinRequest, hideCrowdJoinRequest } = IpcWaitingRoomNames;
    requests.answer(showJoinRequest, (peerId, peerName) => this.showJoinRequest(peerId, peerName), aText, aText);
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
    if (isAllowed !== undefined) this.answer(peerId, isAllowed);
  }

  async showCrowdJoinRequest(isWebinar: boolean) {
    this.log('showCrowdJoinRequest', { isWebinar });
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
    const title = text('moderator.participantRequest');
    const { window: parent, abortController } = this.ipcMainService.createMessageParentWindow(title);
    const { signal } = abortController;
    this.hide(key);
    this.abortControllers.set(key, abortController);
    try {
      const question = { message, buttons, defaultButton: 0, cancelButton: 1 };
      const answer = await this.runtime.showMessageBox({ kind: 'question', ...question, parent, signal });
      if (answer === 0) return true;
      return signal.aborted ? undefined : false;
    } finally {
      if (this.abortControllers.get(key) === abortController) this.abortControllers.delete(key);
      if (!parent.isClosed) parent.destroy();
    }
  }

  private answer(...values: [peerId: string, isAllowed: boolean, isCrowd?: true]) {
    this.windows.mainWindow.window?.send(IpcWaitingRoomNames.joinRequestCallback, ...values);
  }

  private log(operation: string, values: object = {}) {
    this.logger.debug(`${operation}()`, { case: `IpcMainServiceWaitingRoom.${operation}`, ...values });
  }
}

const CROWD = 'crowd';
