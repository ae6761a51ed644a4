// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import { chatHttp } from '../api/ChatHttp.ts';
import { Guest } from './forms.tsx';

vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);

test('a double click makes one guest, and after a failure the next press works', async () => {
  const answers: ((error: Error) => void)[] = [];
  // Each request stays pending until the test rejects it through answers, so the second press
  // surely comes while the first is under way.
  const send = vi.spyOn(chatHttp, 'send').mockImplementation(() => new Promise((_, reject) => answers.push(reject)));
  document.body.innerHTML = '<div id="root"></div>';
  const page = createRoot(document.getElementById('root')!);
  act(() => page.render(<Guest />));
  const press = () => act(async () => document.querySelector('button')!.click());

  await press();
  await press();
  expect(send).toHaveBeenCalledTimes(1);
  // The failure has to pass through the catch in Guest and the finally in Form before the form is
  // free; the async act lets both run.
  await act(async () => answers[0]!(new Error('Network Error')));
  await press();
  expect(send).toHaveBeenCalledTimes(2);
  act(() => page.unmount());
});
