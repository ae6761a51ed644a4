/*
 * Turns a participant's pointer and key requests into input on this computer. Mouse actions go
 * through lockMouseInput, which lets clicks pass through the main window, runs the action and then
 * takes clicks back; keys go straight to RemoteKeyboard. Positions arrive as fractions of the
 * shared picture, and moveMouseTo turns them into screen points with the source and frame that are
 * shared at that moment. What is held down is remembered, so that releaseAll can let go of it when
 * control ends or the page disappears. The question to the person runs beside this, in request,
 * and its answer goes back to the page.
 */
import { IpcRemoteControlNames } from '../bridge/channels.ts';
import type { KeyModifierName, MouseButton } from '../bridge/types.ts';
import { aBoolean, aNumber, aRecord, aText, listOf, oneOf, optional } from './checks.ts';
import type { DisplayService } from '../screen/DisplayService.ts';
import { sharedArea } from '../screen/frameBounds.ts';
import type { IpcMainService } from './IpcMainService.ts';
import type { LoggerComponent } from '../app/LoggerComponent.ts';
import type { PageRequests } from './PageRequests.ts';
import { RemoteKeyboard } from './RemoteKeyboard.ts';
import type { Display, Point, Rectangle, Runtime, RuntimeInput, RuntimeWindow } from '../runtime/runtime.ts';
import { text } from '../texts.ts';
import type { PageBox } from '../windows/pageBox.ts';
import type { WindowComponent } from '../windows/WindowComponent.ts';

const accessibilityPane = 'x-apple.systempreferences:com.apple.preference.security?Privacy_Accessibility';

/** How long the panel lets clicks through after one of somebody else's. */
const mouseLockMs = 50;

/**
 * Moves the mouse and presses keys for a participant whom the person gave control of their screen. The page decides who
 * that is, and passes on nobody else's input.
 */
export class IpcMainServiceRemoteControl {
  private readonly logger: LoggerComponent;
  /**
   * One state for all buttons. While it is "down", a move becomes a drag; every other value,
   * undefined included, gives a plain move.
   */
  private mouseControlBtnStatus?: 'down' | 'up' | 'dblclick';
  /**
   * Closes the latest question, when a new request comes or the page calls it off.
   */
  private remoteControlAbortController?: AbortController;
  /** macOS: input waits for the panel to let it through. */
  private mouseLock?: NodeJS.Timeout;
  /**
   * Outside macOS: gives clicks back to the panel a moment after the last input.
   */
  private mouseReturn?: NodeJS.Timeout;
  /** macOS: only a program that has asked can be allowed there. */
  private isInSystemList = false;
  /**
   * Pressed for the participant and not yet released. As a set it keeps one entry for a button
   * that is reported down twice.
   */
  private readonly buttonsDown = new Set<MouseButton>();
  private readonly keyboard: RemoteKeyboard;
  /** Where the page runs that passes the input on. */
  private watchedWindow?: RuntimeWindow;

  constructor(
    private readonly ipcMainService: IpcMainService,
    private readonly windows: WindowComponent,
    logger: LoggerComponent,
    private readonly displayService: DisplayService,
    private readonly runtime: Runtime,
    private readonly requests: PageRequests,
  ) {
    this.logger = logger.scope('IpcMainServiceRemoteControl');
    this.keyboard = new RemoteKeyboard({
      runtime,
      // Asked anew at each call, so it follows changes of focus and a replaced window. Without a
      // window the answer is false.
      isOwnWindowFocused: () => windows.mainWindow.window?.isFocused ?? false,
      onRefused: (operation, error) => this.logRefusal(operation, error),
    });
  }

  initIpcHandlers() {
    const { requests } = this;
    const names = IpcRemoteControlNames;
    requests.answer(names.mouseMove, (to) => this.mouseMove(to), aPoint);
    requests.answer(names.mouseDown, ({ button }) => this.mouseDown(button), aButton);
    requests.answer(names.mouseUp, ({ button }) => this.mouseUp(button), aButton);
    requests.answer(names.mouseClick, (click) => this.mouseClick(click), aClick);
    requests.answer(names.mouseDoubleClick, () => this.mouseDoubleClick());
    requests.answer(names.mouseWheel, ({ deltaX, deltaY }) => this.mouseWheel(deltaX, deltaY), aScroll);
    requests.answer(names.keyDown, (key) => this.keyDown(key), aKey);
    requests.answer(names.keyUp, (key) => this.keyUp(key), aKey);
    requests.answer(names.keyTap, (key) => this.keyTap(key), aKey);
    // Renamed so that the imported text function isn't hidden.
    requests.answer(names.typeText, ({ text: typed }) => this.typeText(typed), aTyping);
    requests.answer(names.request, (name) => this.request(name), aText);
    requests.answer(names.closeRequest, () => this.closeRequest());
  }

  private mouseMove(to: Point) {
    // The button state is read inside the action, when it runs. On macOS that can be 50 ms after
    // the request came in.
    this.lockMouseInput('mouseMove', (input) => this.moveMouseTo(input, to, this.mouseControlBtnStatus === 'down'));
  }

  private mouseDown(button: MouseButton) {
    this.log('mouseDown', { button });
    // Before the press, so that something is already listening for the page's end once a button is
    // held.
    this.watchPage();
    this.lockMouseInput('mouseDown', (input) => {
      // Set inside the action, because lockMouseInput may drop the request; a dropped press must
      // not turn later moves into drags.
      this.mouseControlBtnStatus = 'down';
      input.toggleButton(button, true);
      // Noted after the system has taken the press: if toggleButton throws, there is nothing to
      // release later.
      this.buttonsDown.add(button);
    });
  }

  private mouseUp(button: MouseButton) {
    // Of all that comes during the wait a release alone must not get lost.
    if (this.mouseLock) {
      // Tries again every 50 ms for as long as another input is still waiting.
      setTimeout(() => this.mouseUp(button), mouseLockMs);
      return;
    }
    this.log('mouseUp', { button });
    this.lockMouseInput('mouseUp', (input) => {
      this.mouseControlBtnStatus = 'up';
      this.buttonsDown.delete(button);
      input.toggleButton(button, false);
    });
  }

  private mouseClick({ button, location, isDblClick }: Click) {
    this.log('mouseClick', { button, location, isDblClick });
    const { x, y } = location ?? {};
    // Compared with undefined because 0 is a valid coordinate, the left or upper edge. A location
    // with one coordinate missing is turned away like no location at all.
    if (x === undefined || y === undefined) {
      const context = { case: 'IpcMainServiceRemoteControl.mouseClick', button, isDblClick };
      this.logger.warn('mouseClick() - no location provided', context);
      return;
    }
    this.lockMouseInput('mouseClick', (input) => {
      // Moves first and in the same action, so the click lands at its own place even if earlier
      // moves were dropped.
      this.moveMouseTo(input, { x, y }, false);
      input.click(button, isDblClick ?? false);
    });
  }

  /** Elsewhere the system makes a double click of two single ones. */
  private mouseDoubleClick() {
    this.log('mouseDoubleClick', { buttonState: this.mouseControlBtnStatus });
    if (this.runtime.platform !== 'darwin') return;
    this.lockMouseInput('mouseDoubleClick', (input) => {
      // Not "down", so the moves that follow don't drag.
      this.mouseControlBtnStatus = 'dblclick';
      input.click('left', true);
    });
  }

  private mouseWheel(deltaX: number, deltaY: number) {
    this.log('mouseWheel', { deltaX, deltaY });
    this.lockMouseInput('mouseWheel', (input) => {
      if (deltaX || deltaY) input.scroll(deltaX, deltaY);
    });
  }

  private keyDown({ key, char, modifiers }: Key) {
    // Just the modifiers are logged. The key and the character stay out, or the log would hold
    // what the participant types.
    this.log('keyDown', { modifiers });
    this.watchPage();
    // A UTF-16 code, so 65 types "A". It goes before key when both are there, and the modifiers
    // then play no part.
    if (char !== undefined) this.keyboard.type(String.fromCharCode(char));
    else if (key) this.keyboard.press(key, modifiers);
  }

  private keyUp({ key, modifiers }: Key) {
    this.log('keyUp', { modifiers });
    // A character that came as char alone has nothing to release here.
    if (key) this.keyboard.release(key, modifiers);
  }

  private keyTap({ key, char, modifiers }: Key) {
    this.log('keyTap', { modifiers });
    if (char !== undefined) this.keyboard.type(String.fromCharCode(char));
    else if (key) this.keyboard.tap(key, modifiers);
  }

  private typeText(typed: string) {
    this.log('typeText');
    this.keyboard.type(typed);
  }

  /**
   * Asks the person whether the participant may control their screen. Ends when the box has closed. Where control can't
   * work, nobody is asked in vain.
   */
  private async request(name: string) {
    this.log('request');
    if (!this.runtime.input) {
      const context = { case: 'IpcMainServiceRemoteControl.request' };
      this.logger.info('Control refused: nothing can move the mouse here', context);
      this.windows.mainWindow.window?.send(IpcRemoteControlNames.requestCallback, false);
      return;
    }
    // The older question closes without a press, so the page gets no answer for it. A new
    // controller is needed because an aborted one stays aborted.
    this.remoteControlAbortController?.abort('new request');
    this.remoteControlAbortController = new AbortController();
    // The position of the accept button in the list below; the two must change together. Default
    // and cancel both point at 0, the reject button, so a hasty Enter or Escape doesn't hand over
    // control.
    const accept = 1;
    const question: PageBox = {
      kind: 'question',
      message: text('remoteControl.confirmControlRequest', { name }),
      buttons: [text('remoteControl.reject'), text('remoteControl.accept')],
      defaultButton: 0,
      cancelButton: 0,
    };
    const title = text('remoteControl.remoteControlRequest');
    const pressed = await this.ipcMainService.showBox(title, question, this.remoteControlAbortController);
    // Reject is 0 and sends false. Undefined means that the question was withdrawn, and then the
    // page isn't answered.
    if (pressed !== undefined) {
      this.windows.mainWindow.window?.send(IpcRemoteControlNames.requestCallback, pressed === accept);
    }
    // Not awaited, so that the request ends with the question and not with the second box. That is
    // why it needs its own catch: nobody else would see the rejection.
    this.checkPermissions().catch((error) =>
      this.logger.error('Failed to ask for accessibility access', { case: 'checkPermissions', error }),
    );
  }

  /** The page also says so when control has ended. */
  private closeRequest() {
    this.log('closeRequest');
    // Serves both cases: a question that is still open closes, and control that is under way ends
    // with the release below.
    this.remoteControlAbortController?.abort('canceled');
    this.releaseAll();
  }

  /** A page that has gone releases nothing itself. */
  private watchPage() {
    const { window } = this.windows.mainWindow;
    // Listens once for each window. Without this test every press would add two more listeners; a
    // new main window gets its own.
    if (!window || window === this.watchedWindow) return;
    this.watchedWindow = window;
    for (const end of ['pageGone', 'closed'] as const) window.on(end, () => this.releaseAll());
  }

  /** The person gets mouse and keyboard back as they were. */
  private releaseAll() {
    // A waiting action has already made the panel let clicks through, and the line below cancels
    // the very timer that would have undone it.
    if (this.mouseLock) this.enableMouseInput();
    clearTimeout(this.mouseLock);
    this.mouseLock = undefined;
    this.mouseControlBtnStatus = undefined;

    // Copied and emptied first, so the set is clear whatever the system says to the releases.
    const buttons = [...this.buttonsDown];
    this.buttonsDown.clear();
    for (const button of buttons) {
      // Each release has its own catch, so one that is refused doesn't leave the other buttons or
      // the keys held.
      this.inject('releaseAll', () => this.runtime.input?.toggleButton(button, false));
    }
    this.keyboard.releaseAll();
  }

  /** macOS ignores the input until the person allows it in the system's settings. */
  private async checkPermissions() {
    const { runtime } = this;
    if (runtime.platform !== 'darwin') return;
    const hasAccess = runtime.hasAccessibilityAccess();
    const context = { case: 'IpcMainServiceRemoteControl.checkPermissions' };
    this.logger.debug(`App ${hasAccess ? 'has' : 'does not have'} accessibility access`, context);
    if (hasAccess) return;

    const title = text('desktop.accessibility.title');
    // Awaited, so the person can read why before the system's settings come up.
    await this.ipcMainService.showBox(title, {
      kind: 'info',
      title,
      message: text('desktop.accessibility.message'),
      detail: text('desktop.accessibility.detail'),
      buttons: [text('common.ok')],
      defaultButton: 0,
      cancelButton: 0,
    });
    // Asked once in the life of this object, and before the settings open, so that the program can
    // be in the list by the time the person looks.
    if (!this.isInSystemList) runtime.askForAccessibilityAccess();
    this.isInSystemList = true;
    await runtime.openExternal(accessibilityPane);
  }

  /** The point is a fraction of the shared picture. Nothing outside of it can be reached. */
  private moveMouseTo(input: RuntimeInput, { x, y }: Point, isDrag: boolean) {
    // Read at every move, so the pointer follows a changed choice or a frame that has been moved.
    const display = this.displayService.getSourceDisplay(this.ipcMainService.screenshareState?.selectedSourceId);
    const { bounds } = display;
    const area = sharedArea(bounds, this.windows.screenSharingBorderWindow.rect);
    // The area counts from the display's corner. With a display at x 1920 and an area at 0 that is
    // 1920 wide, a fraction of 0.5 gives 1920 + 0 + 960 = 2880. A fraction of 1.2 is cut to 1 and
    // gives 3840, the edge that keepOnDisplay looks after.
    const place = this.keepOnDisplay(display, {
      x: Math.round(bounds.x + area.x + within(x) * area.width),
      y: Math.round(bounds.y + area.y + within(y) * area.height),
    });
    const { platform, displays } = this.runtime;
    // The conversion comes last, because keepOnDisplay compares the point with display bounds,
    // which are in the same units as the unconverted place.
    const point = platform === 'win32' ? displays.toPhysical(place) : place;
    if (isDrag) input.dragPointer(point);
    else input.movePointer(point);
  }

  /**
   * The right and lower edges of a display are the first pixels of the next one, which the participant doesn't see.
   * Without a next one the system stops the pointer by itself, at the very last pixel.
   */
  private keepOnDisplay({ id, bounds }: Display, place: Point): Point {
    const isBesideAnother = this.displayService.displays.some(
      (other) => other.id !== id && touches(place, other.bounds),
    );
    if (!isBesideAnother) return place;
    // Take displays at x 0 and x 1920, both 1920 wide: 1920 on the left one touches its neighbour
    // and becomes 1919, while 960 stays as it is. Left and upper edges need no such step, since
    // their pixels belong to the display itself.
    return { x: Math.min(place.x, bounds.x + bounds.width - 1), y: Math.min(place.y, bounds.y + bounds.height - 1) };
  }

  /** The panel floats above the shared programs: what is meant for them must not land on it. */
  private lockMouseInput(operation: string, act: (input: RuntimeInput) => void) {
    const { input, platform } = this.runtime;
    // While one action waits, others are dropped and not queued: run late, they would act on a
    // pointer that has moved on.
    if (!input || this.mouseLock) return;
    // Looks at where the pointer is now, before the action moves it. Away from our windows there
    // is nothing to wait for.
    const mustWait = platform === 'darwin' && this.isMouseInsideOurWindows(input);
    this.windows.mainWindow.window?.setClickThrough(true);
    const run = () => {
      // Cleared before the action, so that the next input is accepted again.
      this.mouseLock = undefined;
      // Errors are caught inside, so the lines below run and the panel gets its clicks back even
      // after a refusal.
      this.inject(operation, () => act(input));
      if (platform === 'darwin') this.enableMouseInput();
      else this.enableMouseInputSoon();
    };
    // Without a wait mouseLock stays undefined, and a quick series of moves loses none.
    if (mustWait) this.mouseLock = setTimeout(run, mouseLockMs);
    else run();
  }

  private enableMouseInput() {
    this.windows.mainWindow.window?.setClickThrough(false);
  }

  private enableMouseInputSoon() {
    // Each input starts the time anew: inputs at 0 and at 30 ms give the clicks back at 80 ms, not
    // at 50, so the panel doesn't switch back and forth during a movement.
    clearTimeout(this.mouseReturn);
    this.mouseReturn = setTimeout(() => this.enableMouseInput(), mouseLockMs);
  }

  private isMouseInsideOurWindows(input: RuntimeInput) {
    const { mainWindow, screenSharingBorderWindow: border } = this.windows;
    const pointer = input.pointer();
    // The frame around a region counts only while it takes the mouse itself; otherwise the clicks
    // pass through it anyway. The names serve as log lines too.
    const tests = {
      isMouseInsideMainWindow: isInside(pointer, mainWindow.window),
      isMouseInsideSharingBorderWindow: !border.ignoreMouseEvents && isInside(pointer, border.window),
    };
    for (const [name, isPointerInside] of Object.entries(tests)) {
      this.logger.debug(name, { case: name, isInside: isPointerInside });
    }
    return Object.values(tests).includes(true);
  }

  /**
   * Catches what act throws while it runs. An action must therefore be synchronous: a promise that
   * rejects later would get past this.
   */
  private inject(operation: string, act: () => void) {
    try {
      act();
    } catch (error) {
      this.logRefusal(operation, error);
    }
  }

  private logRefusal(operation: string, error: unknown) {
    const context = { case: `IpcMainServiceRemoteControl.${operation}`, error };
    this.logger.error(operation === 'typeText' ? 'typeText error' : 'The system refused remote input', context);
  }

  private log(operation: string, values: object = {}) {
    this.logger.debug(`${operation}()`, { case: `IpcMainServiceRemoteControl.${operation}`, ...values });
  }
}

/**
 * Holds a fraction between 0 and 1, so -0.1 becomes 0.
 */
const within = (fraction: number) => Math.min(Math.max(fraction, 0), 1);

/**
 * Edges count on all sides: an area at x 1920 with a width of 1920 is touched at 1920 and at 3840.
 * keepOnDisplay relies on this to notice a neighbour.
 */
const touches = ({ x, y }: Point, area: Rectangle) =>
  x >= area.x && x <= area.x + area.width && y >= area.y && y <= area.y + area.height;

/**
 * Here edges don't count, unlike in touches, and a window that isn't there contains no point.
 */
function isInside({ x, y }: Point, window: RuntimeWindow | undefined) {
  if (!window) return false;
  const { bounds } = window;
  return x > bounds.x && x < bounds.x + bounds.width && y > bounds.y && y < bounds.y + bounds.height;
}

/**
 * Both key and char may be missing; keyDown and keyTap then send nothing to the keyboard.
 */
interface Key {
  key: string | undefined;
  char: number | undefined;
  modifiers: KeyModifierName[];
}

interface Click {
  button: MouseButton;
  location: { x: number | undefined; y: number | undefined } | undefined;
  isDblClick: boolean | undefined;
}

/** What these requests must carry. */
const button = oneOf<MouseButton>('left', 'middle', 'right');
const aButton = aRecord({ button });
const aPoint = aRecord<Point>({ x: aNumber, y: aNumber });
/**
 * Optional on two levels, so a click without a full location passes this check and mouseClick
 * turns it away with a warning.
 */
const aClick = aRecord<Click>({
  button,
  location: optional(aRecord({ x: optional(aNumber), y: optional(aNumber) })),
  isDblClick: optional(aBoolean),
});
const aScroll = aRecord({ deltaX: aNumber, deltaY: aNumber });
/**
 * The list of modifiers isn't optional, unlike key and char, so the handlers can pass it on
 * without a test.
 */
const aKey = aRecord<Key>({
  key: optional(aText),
  char: optional(aNumber),
  modifiers: listOf(oneOf<KeyModifierName>('shift', 'control', 'alt', 'command')),
});
const aTyping = aRecord({ text: aText });
