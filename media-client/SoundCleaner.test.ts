import { expect, test, vi } from 'vitest';
import { SoundCleaner } from './SoundCleaner.ts';

test('where a page may not run compiled code, the sound is left as it is, and that is no failure', async () => {
  const audioWorklet = { addModule: async () => {} };
  vi.stubGlobal('OfflineAudioContext', function Context() {
    return { audioWorklet };
  });
  vi.spyOn(WebAssembly, 'Module').mockImplementation(function forbid() {
    throw new WebAssembly.CompileError('Forbidden');
  });
  expect(await SoundCleaner.start({ runningChanged() {}, brokeDown() {} })).toBeUndefined();
});
