// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import { DropDownButton } from './DropDownButton.tsx';
import { MenuItem } from './MenuItem.tsx';
import { Popup } from './Popup.tsx';
import { VirtualList } from './VirtualList.tsx';

vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);

/**
 * Each letter is the key of one row. Ten rows end at 100 pixels, within the 320 that the list
 * draws in advance, so all are on the page.
 */
const people = 'abcdefghij';

/** Rows of 10 pixels. The list is scrolled to 35 before it changes: "d" is the first in view. */
test.each([
  ['somebody comes further up', 'xabcdefghij', 0, 45],
  ['two leave further up', 'bdefghij', 0, 15],
  ['somebody comes further down', 'abcdefghijx', 0, 35],
  ['the first in view moves to the top', 'dabcefghij', 0, 35],
  ['somebody comes between the first in view and the pointer', 'abcdexfghij', 25, 45],
  ['whoever is under the pointer leaves', 'abcdefhij', 25, 25],
  ['all are others', 'xyz', 0, 35],
])('what is in view stays there: %s', (_, next, pointer, expected) => {
  document.body.innerHTML = '<div id="root"></div>';
  const root = createRoot(document.getElementById('root')!);
  const show = (keys: string) =>
    act(() => root.render(<VirtualList rows={[...keys].map((key) => ({ key, height: 10, content: key }))} />));
  show(people);
  // The `ul` has the height of all rows; its parent is the element that scrolls.
  const list = document.querySelector('ul')!.parentElement!;
  const scrollTo = (top: number) => {
    list.scrollTop = top;
    list.dispatchEvent(new Event('scroll'));
  };
  // With no layout the list begins at 0, so a pointer at 25 is over 35 + 25 = 60, where "g"
  // begins. With "x" put before "f", "g" begins at 70, hence the expected 35 + 10 = 45.
  act(() => {
    scrollTo(35);
    list.dispatchEvent(new PointerEvent('pointermove', { clientY: pointer }));
  });
  show(next);
  expect(list.scrollTop).toBe(expected);

  // At the top whoever comes there is to be seen.
  act(() => scrollTo(5));
  // No case uses "0" as a key, so this is a new row above all others.
  show(`0${next}`);
  expect(list.scrollTop).toBe(5);
  act(() => root.unmount());
});

test('a click that is too late for its row hits no other one, also at the end of a list that becomes shorter', () => {
  vi.useFakeTimers();
  document.body.innerHTML = '<div id="root"></div>';
  const root = createRoot(document.getElementById('root')!);
  const press = vi.fn();
  const rowOf = (key: string) => ({ key, height: 10, content: <button onClick={() => press(key)}>{key}</button> });
  const show = (keys: string) => act(() => root.render(<VirtualList rows={[...keys].map(rowOf)} />));
  const click = (key: string) => {
    const button = [...document.querySelectorAll('button')].find(({ textContent }) => textContent === key)!;
    // `detail: 1` marks a click of a pointer; one made by the keyboard has 0.
    act(() => void button.dispatchEvent(new MouseEvent('click', { bubbles: true, detail: 1 })));
  };
  const move = (movementY: number) =>
    list.dispatchEvent(Object.assign(new PointerEvent('pointermove', { bubbles: true, clientY: 25 }), { movementY }));
  show(people);
  const content = document.querySelector('ul')!;
  const list = content.parentElement!;
  // Without layout the height would be 0, and the list ignores a scroll while it has none.
  Object.defineProperty(list, 'clientHeight', { value: 50 });
  list.scrollTop = 50;
  act(() => void list.dispatchEvent(new Event('scroll')));
  // The pointer is at 50 + 25 = 75, over "h", which reaches from 70 to 80.
  move(10);

  // Nine rows are 90 pixels, too few to stay scrolled to 50 in a view of 50. The expected 100
  // keeps the offset possible.
  show('abcdefghi');
  // The last row has gone, and "h" is still under the pointer.
  expect(content.style.minHeight).toBe('100px');
  click('h');
  expect(press.mock.lastCall).toEqual(['h']);
  // Now "i" has moved up to 70, under a pointer that rested. Its clicks count only after a move of
  // 10; a move of 1 is not enough.
  show('abcdefgi');
  click('i');
  move(1);
  click('i');
  expect(press).toHaveBeenCalledOnce();
  move(10);
  click('i');
  expect(press.mock.lastCall).toEqual(['i']);

  show('abcdefg');
  vi.advanceTimersByTime(1000);
  click('g');
  expect(press.mock.lastCall).toEqual(['g']);
  // What a search has found is seen, wherever the pointer rests.
  expect(content.style.minHeight).toBe('');
  act(() => root.unmount());
  vi.useRealTimers();
});

// "b" opens the menu, leaves the rows, and the others then change their order. Its row is expected
// to remain, hidden, until the menu has closed.
test('a menu outlives the row that it was opened from', () => {
  vi.useFakeTimers();
  document.body.innerHTML = '<div id="root"></div>';
  const root = createRoot(document.getElementById('root')!);
  const choose = vi.fn();
  const menu = (
    <Popup staysPut animationDurationMs={0}>
      <MenuItem id="rename" onClick={choose}>
        Rename
      </MenuItem>
    </Popup>
  );
  const show = (keys: string) =>
    act(() =>
      root.render(
        <VirtualList
          rows={[...keys].map((key) => ({ key, height: 10, content: <DropDownButton id={key} menu={menu} /> }))}
        />,
      ),
    );
  const click = (selector: string) => act(() => document.querySelector<HTMLElement>(selector)!.click());
  show('abc');
  click('#b-icon-button');
  show('ac');
  show('cad');
  expect(document.querySelector('li:has(#b-icon-button)')!.matches('[hidden]')).toBe(true);
  click('#rename');
  expect(choose).toHaveBeenCalledOnce();
  act(() => vi.runAllTimers());
  expect(document.querySelector('#rename, #b-icon-button')).toBeNull();
  act(() => root.unmount());
  vi.useRealTimers();
});
