// @vitest-environment happy-dom
import { act, type ReactNode } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import { ChannelType } from '../../models/records.ts';
import { chatRoot } from '../../models/Root.ts';
import { MessageList } from './MessageList.tsx';

vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);
// Nothing has a size here, and no row would be in view.
vi.mock('virtua', () => ({
  Virtualizer: ({ data, children }: { data: string[]; children(key: string, index: number): ReactNode }) =>
    data.map(children),
}));

test('a page that stays open past midnight calls the days by their new names', () => {
  // Months count from 0: this is 10 May, one minute before midnight.
  vi.useFakeTimers({ now: new Date(2030, 4, 10, 23, 59) });
  chatRoot.init();
  const { chat } = chatRoot;
  chat.addUsers([{ id: 4, displayName: 'Anna' }]);
  const show = (...days: number[]) => {
    const messages = days.map((day) => ({
      id: day,
      userId: 4,
      text: '',
      createdAt: new Date(2030, 4, day, 20).toISOString(),
    }));
    chat.addChannels([{ id: 7, name: '', type: ChannelType.Public, externalId: 'room', messages }]);
    // Until the channel is loaded there is a spinner in place of the rows.
    chat.channels.get('7')!.setLoaded(true);
  };
  document.body.innerHTML = '<div id="root"></div>';
  const page = createRoot(document.getElementById('root')!);
  // Without a day name in the text `match` gives null, not an empty list.
  const days = () => document.body.textContent.match(/Today|Yesterday|The day before/g);

  show(9, 10);
  act(() => page.render(<MessageList channelId="7" />));
  expect(days()).toEqual(['Yesterday', 'Today']);
  // The minute ends at midnight: the 10th turns into yesterday, the 9th into the day before.
  act(() => vi.advanceTimersByTime(60_000));
  expect(days()).toEqual(['The day before', 'Yesterday']);

  // The days that a computer sleeps through pass without a timer.
  act(() => show(11));
  // Only a message of the current day is left, and alone it gets no day name.
  expect(days()).toBeNull();
  // Moves the clock without running the timers in between. The one second after it must be enough
  // to notice that the 12th has come.
  vi.setSystemTime(new Date(2030, 4, 12, 8));
  act(() => vi.advanceTimersByTime(1000));
  expect(days()).toEqual(['Yesterday']);
  act(() => page.unmount());
  chatRoot.leave();
  vi.useRealTimers();
});
