// @vitest-environment happy-dom
import { act, type ReactNode } from 'react';
import { createRoot, type Root } from 'react-dom/client';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { ButtonSelect } from './ButtonSelect.tsx';
import { Select } from './Select.tsx';
import { type OptionsPage, SelectInputAsyncPaginate } from './SelectInputAsyncPaginate.tsx';
import type { SelectOption } from './SelectOptions.tsx';
import { Tab, Tabs } from './Tabs.tsx';

// React's `act` expects this flag on the global object and warns about the environment without it.
vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);

let root: Root;
beforeEach(() => {
  document.body.innerHTML = '<div id="root"></div>';
  root = createRoot(document.getElementById('root')!);
});
afterEach(() => {
  // Unmounting inside `act` runs the effect cleanups before the next test replaces the body, so no
  // listener of one test hears the events of another.
  act(() => root.unmount());
  vi.useRealTimers();
});

/**
 * Every call renders into the same root, so a second `show` in a test updates what is mounted and
 * keeps its state. The tests of tabs rely on this.
 */
const show = (content: ReactNode) => act(() => root.render(content));
const find = (selector: string) => document.querySelector<HTMLElement>(selector)!;
const texts = (selector: string) => [...document.querySelectorAll(selector)].map((element) => element.textContent);
/**
 * The async form of `act` also waits for promises that the click settles, so callers have to await
 * it.
 */
const click = (selector: string) => act(async () => find(selector).click());
/**
 * Each key has its own `act`, so the state after one key is rendered before the next arrives, and
 * the element is looked up afresh each time.
 */
const press = (selector: string, ...keys: string[]) => {
  for (const key of keys) {
    act(
      () => void find(selector).dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true })),
    );
  }
};

const options = ['Anna', 'Boris', 'Bella', 'Clara'].map((label) => ({
  value: label,
  label,
  isDisabled: label === 'Clara',
}));

// "b" alone fits Boris first, and "e" narrows it to Bella. Clara is last and disabled, so End
// followed by Enter must choose nothing.
test.each([
  ['arrows', ['ArrowDown', 'ArrowDown', 'Enter'], 'Boris'],
  ['first letters', ['b', 'e', ' '], 'Bella'],
  ['a disabled option is not chosen', ['End', 'End', 'Enter'], undefined],
  ['escape leaves all as it was', ['Enter', 'ArrowDown', 'Escape'], undefined],
])('a select works from the keyboard: %s', (_, keys, expected) => {
  const onChange = vi.fn();
  const onPageKey = vi.fn();
  // React listens at the root element, below the document, so this listener hears just the keys
  // that the select lets through. `useLayer` listens for Escape in the same place, and a key that
  // got there could close a surrounding layer too.
  document.addEventListener('keydown', onPageKey);
  show(<Select id="who" label="Who" options={options} onChange={onChange} />);
  press('#who-select', ...keys);
  // Without a call the optional chain gives undefined, which is what the last two cases expect.
  expect(onChange.mock.calls[0]?.[0].value).toBe(expected);
  expect(onPageKey).not.toHaveBeenCalled();
  document.removeEventListener('keydown', onPageKey);
});

test('screen readers hear where the keys stand, and which option is chosen', () => {
  show(<Select id="who" label="Who" options={options} value={options[0]} />);
  press('#who-select', 'Enter', 'ArrowDown');
  // `aria-selected` moves with the keys, while `aria-current` stays on the value passed in: Anna
  // is chosen, and ArrowDown has moved on to Boris.
  expect(texts('[role=option][aria-selected=true]')).toEqual(['Boris']);
  expect(texts('[role=option][aria-current]')).toEqual(['Anna']);
});

const page = (label: string, hasMore = false) => ({ options: [{ value: label, label }], hasMore });

test('of two searches the later one stays, and a page that failed can be asked for again', async () => {
  vi.useFakeTimers();
  // Holds the handles of each request in the order of the calls, so the test can settle them in
  // any order: `answers[0]` belongs to the empty search, `answers[1]` to "b".
  const answers: { resolve(page: OptionsPage<SelectOption>): void; reject(error: Error): void }[] = [];
  const loadOptions = vi.fn(
    (_search: string, _loaded: readonly SelectOption[]) =>
      new Promise<OptionsPage<SelectOption>>((resolve, reject) => void answers.push({ resolve, reject })),
  );
  const onFailure = vi.fn();
  process.on('unhandledRejection', onFailure);

  show(<SelectInputAsyncPaginate id="room" loadOptions={loadOptions} />);
  await click('#room');
  const search = find('#room') as HTMLInputElement;
  // React tracks the value set on the input itself and would ignore an event that brings no
  // change. The prototype's setter goes round that tracking, so the event counts as typing.
  Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value')!.set!.call(search, 'b');
  act(() => void search.dispatchEvent(new Event('input', { bubbles: true })));
  act(() => vi.advanceTimersByTime(0));
  await act(async () => answers[1]!.resolve(page('b1', true)));
  // The older request answers last, and its option must not replace "b1".
  await act(async () => answers[0]!.resolve(page('late')));
  expect(texts('[role=option]')).toEqual(['b1']);

  const scroll = () =>
    act(async () => void find('[role=listbox]').dispatchEvent(new Event('scroll', { bubbles: true })));
  // This third request was made before any scroll event: the page "b1" said there was more. After
  // its failure a scroll asks again with the same text and one loaded option, hence the two equal
  // rows below. "b2" ends the list, so the last scroll adds no fifth request.
  await act(async () => answers[2]!.reject(new Error('offline')));
  await scroll();
  await act(async () => answers[3]!.resolve(page('b2')));
  await scroll();
  expect(texts('[role=option]')).toEqual(['b1', 'b2']);
  expect(loadOptions.mock.calls.map(([text, loaded]) => [text, loaded.length])).toEqual([
    ['', 0],
    ['b', 0],
    ['b', 1],
    ['b', 1],
  ]);
  // Node reports an unhandled rejection after the pending microtasks, so the test waits for a real
  // timer; a fake one would never fire here.
  vi.useRealTimers();
  await new Promise((resolve) => setTimeout(resolve, 0));
  expect(onFailure).toHaveBeenCalledOnce();
  process.off('unhandledRejection', onFailure);
});

const selected = () =>
  [...document.querySelectorAll<HTMLElement>('[aria-pressed=true]')].map((each) => each.dataset.testid);

// In the single case the second click hits "two" again, which stays selected. In the multiple case
// it hits "one" and takes it out of the selection.
test.each([
  ['one of', false, ['two'], ['two']],
  ['several of', true, ['one', 'two'], ['two']],
])('a click selects: %s', async (_, isMultiSelect, afterOne, afterAnother) => {
  const list = [
    { id: 'one', text: 'One', selected: true },
    { id: 'two', text: 'Two' },
    { id: 'off', disabled: true },
  ];
  const onChange = vi.fn();
  // Rendered just once, so the changes in selection come from the component's own state;
  // `selected: true` in the list is where it starts.
  show(<ButtonSelect options={list} onChange={onChange} isMultiSelect={isMultiSelect} />);

  await click('[data-testid=two]');
  expect(selected()).toEqual(afterOne);
  await click(isMultiSelect ? '[data-testid=one]' : '[data-testid=two]');
  expect(selected()).toEqual(afterAnother);
  await click('[data-testid=off]');
  // Clicking the option that is already selected still calls back, so the single case expects
  // `list[1]` twice. The disabled button adds no call.
  expect(onChange.mock.calls.map(([option]) => option)).toEqual([list[1], list[isMultiSelect ? 0 : 1]]);
});

const tabs = (names: string[], variant?: 'tabs-select', onTabChange?: (index: number, value?: string) => void) => (
  <Tabs initialTab="c" variant={variant} onTabChange={onTabChange}>
    {names.map((name) => (
      <Tab key={name} id={name} header={name} data-value={`value ${name}`}>
        Content {name}
      </Tab>
    ))}
  </Tabs>
);

test('tabs come and go: the current one stays, and where it went the last one shows', () => {
  const shown = () => find('[role=tabpanel]').textContent;
  show(tabs(['a', 'b', 'c', 'd']));
  expect(shown()).toBe('Content c');
  // Without "a", "c" moves from index 2 to 1 and must stay current, so the choice can't hang on
  // the index.
  show(tabs(['b', 'c', 'd']));
  expect(shown()).toBe('Content c');
  show(tabs(['a', 'b']));
  expect(shown()).toBe('Content b');
  expect(find('[aria-selected=true]').textContent).toBe('b');
});

test('a first tab that comes late does not take the view from the one that is shown', () => {
  // `initialTab` is "c", which isn't there yet, so "a" shows. When "c" arrives it must not be
  // applied afterwards.
  show(tabs(['a', 'b']));
  show(tabs(['a', 'b', 'c']));
  expect(find('[role=tabpanel]').textContent).toBe('Content a');
});

test('titles report a change only, buttons every click', async () => {
  const onTabChange = vi.fn();
  show(tabs(['a', 'c'], undefined, onTabChange));
  // Index 1 is "c", the initial tab, so this click changes nothing.
  await click('[data-tab-index="1"]');
  expect(onTabChange).not.toHaveBeenCalled();
  await click('[data-tab-index="0"]');
  expect(onTabChange).toHaveBeenLastCalledWith(0, 'value a');

  show(tabs(['a', 'c'], 'tabs-select', onTabChange));
  await click('[data-testid=tab-button-a]');
  // Tab "a" was already current, yet its button reports the click, without a value. Being the
  // second call, it also shows that switching the variant reported nothing.
  expect(onTabChange.mock.calls[1]).toEqual([0, undefined]);
});
