// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { FittedWindow } from './FittedWindow.ts';

test('a menu stays open in the window that makes room for it, also while the one before fades out', async () => {
  document.body.innerHTML = '<div id="root"><div id="panel"></div></div>';
  const panel = document.getElementById('panel');
  const stopWatching = new FittedWindow(() => ({ panel, toolbar: panel })).watchPopups();
  const closeMenu = vi.fn();
  // Added after watchPopups, so the listener that holds back the resize runs first.
  window.addEventListener('resize', closeMenu);
  const open = () => {
    const menu = document.createElement('div');
    menu.className = 'popup';
    document.getElementById('root')!.append(menu);
    return menu;
  };
  const before = open();
  // Mutation observers report in a microtask, so each of these waits lets the change be noticed
  // before the next step.
  await Promise.resolve();
  const menu = open();
  await Promise.resolve();
  before.remove();
  await Promise.resolve();
  // The second menu is still there although the first has gone, so the event must not get through.
  window.dispatchEvent(new Event('resize'));
  expect(closeMenu).not.toHaveBeenCalled();

  menu.remove();
  await Promise.resolve();
  window.dispatchEvent(new Event('resize'));
  expect(closeMenu).toHaveBeenCalledOnce();
  stopWatching();
});
