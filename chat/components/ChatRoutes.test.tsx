// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import { chatHttp } from '../api/ChatHttp.ts';
import { ChannelType } from '../models/records.ts';
import { chatRoot } from '../models/Root.ts';
import { ChatRoutes } from './ChatRoutes.tsx';

// React expects this flag where `act` is used and warns without it.
vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);

// Each row names the action, the starting route, what is pressed, the event, and where the reader
// is when the answer comes. The poll row leaves and returns to the same route, so a newly opened
// form must stay put as well.
test.each([
  ['a profile is saved', 'profile', 'form', 'submit', 'users'],
  ['a poll is created', 'create_poll/7/new', 'form', 'submit', 'create_poll/7/new'],
  ['a room is joined', 'channels', 'li:last-child button', 'click', 'users'],
])('when %s late, nobody is led away from where they write by then', async (_, route, selector, event, next) => {
  let answer = (_body: object) => {};
  // The request stays open until the test calls `answer`, which leaves time to change the route in
  // between.
  const send = vi.spyOn(chatHttp, 'send').mockReturnValue(new Promise((resolve) => (answer = resolve)));
  // Nothing here restores the spy between rows, so calls from an earlier row would spoil the count
  // below.
  send.mockClear();
  const { chat, ui } = chatRoot;
  const channel = { name: '', externalId: '', messages: [] };
  chat.addChannels([{ ...channel, id: 7, type: ChannelType.Public }]);
  chat.addPubs([{ id: 8, name: 'Lobby' }]);
  ui.setRoute(route);
  document.body.innerHTML = '<div id="root"></div>';
  const page = createRoot(document.getElementById('root')!);
  act(() => page.render(<ChatRoutes />));
  const pressed = document.querySelector(selector)!;
  act(() => void pressed.dispatchEvent(new Event(event, { bubbles: true, cancelable: true })));
  expect(send).toHaveBeenCalledOnce();

  act(() => ui.setRoute('users'));
  if (next !== 'users') act(() => ui.setRoute(next));
  await act(async () => answer({ ...channel, id: 8, type: ChannelType.Public, options: [] }));
  expect(ui.route).toBe(next);
  act(() => page.unmount());
});
