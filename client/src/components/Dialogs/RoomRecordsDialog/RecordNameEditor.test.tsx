// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import { RecordNameEditor } from './RecordNameEditor.tsx';

// Tells React that updates are wrapped in act here; otherwise it would warn about each act call.
vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);

function openEditor() {
  // Keeps the resolver of each save in the order of sending, so that a test decides when and in
  // which order they are answered.
  const answers: ((record: object) => void)[] = [];
  const cloudRecords = {
    updateRecordName: () => new Promise((resolve) => answers.push(resolve)),
    showRecordName: vi.fn(),
  };
  const onSave = vi.fn();
  document.body.innerHTML = '<div id="root"></div>';
  const root = createRoot(document.getElementById('root')!);
  // The id stays 'A' on each drawing, so the editor keeps its state, as it does when a renamed
  // record comes back in the list.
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
      // React overrides value on the element itself to notice changes. The setter of the prototype
      // goes round that, so the input event counts as a real change; a plain assignment would be
      // swallowed.
      Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value')!.set!.call(field(), text);
      field().dispatchEvent(new Event('input', { bubbles: true }));
    });

  const save = (name: string) => {
    type(name);
    act(() => document.querySelector<HTMLElement>('[type=submit]')!.click());
  };
  draw('Lecture');
  return { answers, showRecordName: cloudRecords.showRecordName, onSave, root, draw, field, type, save };
}

test.each([
  ['closes with the answer', 'First lecture', 1],
  ['stays for who is correcting the name by then', 'First lectures', 0],
])('the field for the name of a record %s', async (_, typedNext, closings) => {
  const { answers, onSave, root, draw, field, type, save } = openEditor();
  save('First lecture');
  type(typedNext);
  // Any truthy answer means success, hence the empty object.
  await act(async () => answers[0]!({}));
  expect(onSave).toHaveBeenCalledTimes(closings);
  // Drawing with the saved name must not replace what stands in the field.
  draw('First lecture');
  expect(field().value).toBe(typedNext);
  act(() => root.unmount());
});

test('of two names that are saved one after the other the second one is shown, though the first is answered later', async () => {
  const { answers, showRecordName, root, save } = openEditor();
  save('Geometri');
  save('Geometry');
  // The second save is answered first and shows Geometry; the late answer to the first must then
  // show nothing.
  for (const answer of answers.toReversed()) await act(async () => answer({}));
  expect(showRecordName.mock.calls).toEqual([['A', 'Geometry']]);
  act(() => root.unmount());
});
