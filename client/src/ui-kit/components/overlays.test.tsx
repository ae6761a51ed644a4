// @vitest-environment happy-dom
import { act, type ReactNode, useState } from 'react';
import { createRoot, type Root } from 'react-dom/client';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { type ConfirmationRequest, ConfirmDialogProvider, useConfirmation } from './ConfirmDialog.tsx';
import { Dialog, type DialogProps } from './Dialog.tsx';
import { DialogFromBottom } from './DialogFromBottom.tsx';
import { DropDownButton, type DropDownButtonProps } from './DropDownButton.tsx';
import { Menu } from './Menu.tsx';
import { MenuItem } from './MenuItem.tsx';
import { Popup } from './Popup.tsx';

vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);

let root: Root;
beforeEach(() => {
  // The clock is replaced before anything is drawn, so the timers that components set at mounting
  // are under control as well.
  vi.useFakeTimers();
  // `#outside` is beside the root, for clicks that hit nothing drawn by React.
  document.body.innerHTML = '<div id="root"></div><p id="outside"></p>';
  root = createRoot(document.getElementById('root')!);
});
afterEach(() => {
  act(() => root.unmount());
  vi.useRealTimers();
});

const show = (content: ReactNode) => act(() => root.render(content));
/**
 * Inside `act`, what the timers change is on the page when this returns.
 */
const wait = (ms: number) => act(() => vi.advanceTimersByTime(ms));
const find = (selector: string) => document.querySelector<HTMLElement>(selector);
/** As a person does: the press comes first. */
const click = (selector: string) =>
  act(() => {
    const target = find(selector)!;
    // `click()` alone sends no `mousedown`, and code that listens for a press outside would not
    // hear of it.
    target.dispatchEvent(new MouseEvent('mousedown', { bubbles: true }));
    target.click();
  });

/**
 * The backdrop behind a menu, dialog or sheet. Popups are left out, as they can have the same
 * role.
 */
const cover = '[role="presentation"]:not(.popup)';

/**
 * Draws a button whose menu has a plain row, a tick box and a row with a nested menu. Returns the
 * `onClose` mock; the given props come last and can replace the defaults.
 */
function showMenu(props: Partial<DropDownButtonProps> = {}) {
  const onClose = vi.fn();
  const nested = (
    <Popup>
      <Menu isChildMenu>
        <MenuItem id="nested-row">Nested</MenuItem>
      </Menu>
    </Popup>
  );
  const menu = (
    <Popup>
      <Menu>
        <MenuItem id="plain">Plain</MenuItem>
        <MenuItem id="tick">
          <label>
            <b>Tick</b>
            <input type="checkbox" />
          </label>
        </MenuItem>
        <MenuItem id="opener" menu={nested}>
          More
        </MenuItem>
      </Menu>
    </Popup>
  );
  show(<DropDownButton id="button" menu={menu} onClose={onClose} {...props} />);
  return onClose;
}
const isMenuOpen = () => {
  // A closed popup is still on the page while it fades, so it gets 100 ms to go. Each call
  // therefore moves the clock.
  wait(100);
  return Boolean(find('#plain'));
};

test('a menu stays open for tick boxes and nested menus, and a plain row closes it', () => {
  const onClose = showMenu();
  click('#button-icon-button');
  // The order matters: the nested row exists only after its opener was clicked. A click on the
  // label's text also makes the browser click the tick box, so the menu gets two.
  for (const inside of ['#tick b', '#tick input', '#opener-icon-button', '#nested-row']) {
    click(inside);
    expect(isMenuOpen(), inside).toBe(true);
  }
  expect(find('#nested-row'), 'a row of the nested menu closes that one').toBeNull();
  expect(onClose).not.toHaveBeenCalled();

  click('#plain');
  expect(isMenuOpen()).toBe(false);
  expect(onClose).toHaveBeenCalledOnce();
});

test.each([
  [undefined, false, false],
  ['click-inside', true, false],
  ['click-outside', true, true],
] as const)('keepMenuOpen %s', (keepMenuOpen, staysInside, staysOutside) => {
  showMenu({ keepMenuOpen, menuInitVisibility: true });
  click('#plain');
  expect(isMenuOpen()).toBe(staysInside);
  // Where the click inside has closed the menu, it is opened again, so that the click outside has
  // something to close.
  if (!staysInside) click('#button-icon-button');
  click(cover);
  expect(isMenuOpen()).toBe(staysOutside);
});

test('a menu opens and closes by itself, unless its button is clicked first', () => {
  const isVisibleCallback = vi.fn();
  showMenu({ autoOpenDelay: 3000, autoCloseDelay: 5000, isVisibleCallback });
  wait(3000);
  expect(isMenuOpen()).toBe(true);
  wait(5000);
  expect(isMenuOpen()).toBe(false);
  // The first `false` is the state at mounting, before anything has opened.
  expect(isVisibleCallback.mock.calls).toEqual([[false], [true], [false]]);

  // Takes the first button away, so the second starts with its own state and delays.
  show(null);
  showMenu({ autoOpenDelay: 3000, autoCloseDelay: 5000 });
  click('#button-icon-button');
  // Ten seconds are past both the opening at 3 s and a closing 5 s later: the click has called off
  // the two of them.
  wait(10_000);
  expect(isMenuOpen()).toBe(true);
});

test('a menu is on the page before the next event: a change of the size would close it unseen', async () => {
  vi.useRealTimers();
  showMenu();
  // `act` would finish all pending work itself and hide when the menu really appears, so it is
  // switched off for this click.
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', false);
  find('#button-icon-button')!.click();
  // Awaiting resolved promises runs microtasks only. A menu that needed a timer or another event
  // to appear would still be missing after them.
  for (let microtask = 0; microtask < 10; microtask += 1) await Promise.resolve();
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);
  expect(find('#plain')).not.toBeNull();
});

test('a closed popup leaves no timer behind, and one without its host draws nothing', () => {
  show(<Popup isVisible>Text</Popup>);
  expect(find('.popup')).not.toBeNull();
  show(<Popup>Text</Popup>);
  wait(100);
  expect(find('.popup')).toBeNull();
  // Gone from the page is not enough: a timer left running would fire for a popup that no longer
  // exists.
  expect(vi.getTimerCount()).toBe(0);

  show(
    <Popup isVisible hostElementId="nowhere">
      Text
    </Popup>,
  );
  expect(find('.popup')).toBeNull();
});

test('a popup follows its anchor, unless it stays where it was opened', () => {
  // happy-dom has no layout, so the width of the page and the place of the anchor are given by
  // mocks.
  vi.spyOn(document.documentElement, 'clientWidth', 'get').mockReturnValue(1000);
  const anchor = { current: find('#outside') };
  const move = (left: number) =>
    vi.spyOn(anchor.current!, 'getBoundingClientRect').mockReturnValue(new DOMRect(left, 0, 10, 10));
  const leftOf = (id: string) => find(id)!.style.left;
  const popups = (isVisible: boolean) => (
    <>
      <Popup id="follows" anchor={anchor} alignment="top-right" isVisible={isVisible} />
      <Popup id="stays" staysPut anchor={anchor} alignment="top-right" isVisible={isVisible} />
    </>
  );
  move(100);
  show(popups(true));
  // No scroll or resize is sent: the popup has to notice the move by itself while time passes.
  move(200);
  wait(100);
  expect([leftOf('#follows'), leftOf('#stays')]).toEqual(['200px', '100px']);
  // No time passes between closing and opening, so the popup has not left the page yet. It must
  // still take the anchor's new place, 200, and not keep the 100 of its first opening.
  show(popups(false));
  show(popups(true));
  expect(leftOf('#stays'), 'opened anew before it had gone').toBe('200px');
});

test('a single-choice menu reports the chosen row', () => {
  const onSelect = vi.fn();
  show(
    <Menu select="single" onSelect={onSelect}>
      <hr />
      <MenuItem data-value="en">English</MenuItem>
      <MenuItem id="ru">Русский</MenuItem>
    </Menu>,
  );
  // The rule is no row: clicked first it reports an empty choice, clicked last it reports the row
  // chosen before. A row's value is its `data-value`, or its id where it has none, as "ru" shows.
  for (const selector of ['hr', '[data-value] .child', '#ru', 'hr']) click(selector);
  const russian = [{ value: 'ru', text: 'Русский' }];
  expect(onSelect.mock.calls).toEqual([[[]], [[{ value: 'en', text: 'English' }]], [russian], [russian]]);
});

test.each<[string, Partial<DialogProps>, string[]]>([
  ['reports a click beside it twice', {}, ['click outside', 'close button']],
  ['that can not be closed', { canClose: false }, ['close button']],
  ['that outlives clicks beside it', { isUseClickOutsideDisabled: true }, []],
  ['without a backdrop', { noBackCover: true }, ['click outside']],
  ['hidden', { isHidden: true }, []],
])('a dialog %s', (_, props, expected) => {
  const onClose = vi.fn();
  show(
    <Dialog title="Title" onClose={onClose} {...props}>
      <b id="text">Text</b>
      <Popup isVisible withBackdrop={false}>
        <i id="menu-row">Row</i>
      </Popup>
    </Dialog>,
  );
  // Clicks on the dialog's text and on a popup inside it are not beside it. That popup has no
  // backdrop, so `cover` can only find the dialog's own.
  if (!props.isHidden) {
    click('#text');
    click('#menu-row');
    expect(onClose).not.toHaveBeenCalled();
  }
  click(props.isHidden ? '#outside' : cover);
  // Each call has one reason, so flattening gives the reasons in the order they were reported.
  expect(onClose.mock.calls.flat()).toEqual(expected);
});

/**
 * `onAccept` returns a promise that never settles, so a dialog that has gone can not have waited
 * for it.
 */
const request = () => ({ onAccept: vi.fn(() => new Promise(() => {})), onDecline: vi.fn(), onClose: vi.fn() });

test('of two confirmations the second shows, and it is gone before its action ends', () => {
  let ask!: (request: ConfirmationRequest) => void;
  const Screen = () => {
    // Lets the test ask from outside the component, with the function that the provider gives it.
    ask = useConfirmation().getConfirmation;
    return null;
  };
  show(
    <ConfirmDialogProvider>
      <Screen />
    </ConfirmDialogProvider>,
  );
  const first = request();
  const second = request();

  act(() => ask(first));
  // The second request takes the place of the first, which is dropped without a word: none of its
  // callbacks may run, as the last line checks.
  act(() => ask(second));
  click('#apply-dialog-button-icon-button');
  expect(find('dialog')).toBeNull();
  expect(second.onAccept).toHaveBeenCalledOnce();

  act(() => ask(second));
  // A click beside the dialog is neither yes nor no: it calls `onClose` and leaves `onDecline`
  // alone.
  click(cover);
  expect(find('dialog')).toBeNull();
  expect(second.onClose).toHaveBeenCalledOnce();
  expect(second.onDecline).not.toHaveBeenCalled();
  for (const callback of Object.values(first)) expect(callback).not.toHaveBeenCalled();
});

test('a sheet reports that it was closed once it has left; one inside it takes its place until the way back', () => {
  const reports: string[] = [];
  const Screen = () => {
    const [isNested, setNested] = useState(true);
    return (
      <DialogFromBottom isVisible title="Outer" onClose={(reason) => reports.push(`outer: ${reason}`)}>
        <DialogFromBottom
          isVisible={isNested}
          title="Inner"
          onClose={(reason) => {
            reports.push(`inner: ${reason}`);
            setNested(false);
          }}
        >
          Inner text
        </DialogFromBottom>
      </DialogFromBottom>
    );
  };
  show(<Screen />);
  // Only one title is shown at a time, so the first `h3` tells which sheet has the place.
  expect(find('h3')!.textContent).toBe('Inner');
  click('#back-dialog-icon-button');
  wait(0);
  expect(find('h3')!.textContent).toBe('Outer');

  click('#close-dialog-icon-button');
  // The outer sheet needs 500 ms to leave and reports after that, not at the click. The expected
  // reason is "click outside", though its close button was pressed.
  wait(499);
  expect(reports).toEqual(['inner: close button']);
  wait(1);
  expect(reports).toEqual(['inner: close button', 'outer: click outside']);
});

test('a click on the fading backdrop of a closed sheet does not close it the next time', () => {
  const onClose = vi.fn();
  const showSheet = (isVisible: boolean) => show(<DialogFromBottom isVisible={isVisible} onClose={onClose} />);
  showSheet(true);
  showSheet(false);
  // The sheet is already closing when its backdrop is clicked. If that click were remembered, the
  // sheet would close again soon after its next opening, which the last 500 ms would show.
  click(cover);
  wait(500);
  showSheet(true);
  wait(500);
  expect(onClose).not.toHaveBeenCalled();
});
