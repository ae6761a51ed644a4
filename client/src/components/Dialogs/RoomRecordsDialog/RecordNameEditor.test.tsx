// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import { RecordNameEditor } from './RecordNameEditor.tsx';

vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);

test.each([
  ['closes with the answer', 'First lecture', 1],
  ['stays for who is correcting the name by then', 'First lectures', 0],
])('the field for the name of a record %s', async (_, typedNext, closings) => {
  let answer!: (record: object) => void;
  const cloudRecords = {
    updateRecordName: () => new Promise((resolve) => (answer = resolve)),
    showRecordName: vi.fn(),
  };
  const onSave = vi.fn();
  document.body.innerHTML = '<div id="root"></div>';
  const root = createRoot(document.getElementById('root')!);
  const draw = (name: string) =>
    act(() =>
      root.render(
        <RecordNameEditor
          record={{ id: 'A', name } as never}
          cloudRecords={cloudRecords as never}
          isEditorOpen
          inputWidth={200}
          onSave={onSave}
          onCancel={() => {}}
        />,
      ),
    );
  const field = () => document.querySelector('input')!;
  const type = (text: string) =>
    act(() => {
      Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value')!.set!.call(field(), text);
      field().dispatchEvent(new Event('input', { bubbles: true }));
    });

  draw('Lecture');
  type('First lecture');
  act(() => document.querySelector<HTMLElement>('[type=submit]')!.click());
  type(typedNext);
  await act(async () => answer({}));
  expect(onSave).toHaveBeenCalledTimes(closings);
  draw('First lecture');
  expect(field().value).toBe(typedNext);
  act(() => root.unmount());
});
