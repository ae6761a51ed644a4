// @vitest-environment happy-dom
import { act, type ReactNode } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import { createHostHook } from './hostMessages.ts';

// React expects this flag wherever act is used, and warns about updates without it.
vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);

/** Answers how to leave the screen. */
function show(screen: ReactNode) {
  const root = createRoot(document.createElement('div'));
  act(() => root.render(screen));
  return () => act(() => root.unmount());
}

test('after a second visit an answer of the host is heard once, by the screen that is there', () => {
  // Like the desktop application, this host never drops a listener, so a second subscription would
  // show up as a doubled entry.
  const listeners: ((answer: boolean) => void)[] = [];
  const useAnswer = createHostHook<boolean>((listener) => listeners.push(listener));
  const heard: string[] = [];
  const Screen = ({ name }: { name: string }) => {
    useAnswer((isAccepted) => heard.push(`${name} ${isAccepted}`));
    return null;
  };
  const answer = () => listeners.forEach((listen) => listen(true));

  const leave = show(<Screen name="first" />);
  answer();
  leave();
  // Nobody is on screen now. This answer must vanish, neither reaching the first screen nor
  // waiting for the second.
  answer();
  show(<Screen name="second" />);
  answer();
  expect(heard).toEqual(['first true', 'second true']);
});
