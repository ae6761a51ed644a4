/*
 * Checks how EffectsForm moves values between the effects that are on and the stored ones, and
 * what size fitImageSize gives a picture.
 */
import { expect, test } from 'vitest';
import { EffectsForm } from './EffectsForm.ts';
import { fitImageSize } from './resizeImage.ts';

test('a section that comes back looks as it did, also after the next opening', () => {
  const form = new EffectsForm({ effects: { blur: 0.3 }, storedEffects: null });
  expect([form.isDirty, form.isOn(['blur'])]).toEqual([false, true]);
  // Changes only the actual value; the stored blur is still the default 1 until switching off
  // copies 1.5 over it.
  form.setActual('blur', 1.5);
  expect(form.storedEffects.blur).toBe(1);
  form.switch(['blur'], false);
  expect([form.isDirty, form.isSomeEffectsEnabled, form.isOn(['blur'])]).toEqual([true, false, false]);

  // Built from copies of both records, as if they had been saved and opened again.
  const next = new EffectsForm({ effects: { ...form.actualEffects }, storedEffects: { ...form.storedEffects } });
  next.switch(['blur'], true);
  expect(next.actualEffects).toEqual({ blur: 1.5 });
});

test('an effect that was saved as null is off', () => {
  const form = new EffectsForm({ effects: { blur: null, colorFilter: null } as never, storedEffects: null });
  expect([form.isOn(['blur']), form.isOn(['colorFilter.power'])]).toEqual([false, false]);
});

test('values inside an effect change without the ones beside them', () => {
  const form = new EffectsForm({ effects: null, storedEffects: null });
  const paths = ['colorFilter.power', 'colorFilter.url'];
  const { colorFilter } = form.storedEffects;
  form.switch(paths, true);
  // Zero is a value, not undefined, so the filter stays on, and the stored power keeps its
  // default.
  form.setActual('colorFilter.power', 0);
  expect(form.actualEffects).toEqual({ colorFilter: { ...colorFilter, power: 0 } });
  expect(form.storedEffects.colorFilter).toEqual(colorFilter);
  form.reset();
  expect([form.actualEffects, form.storedEffects.colorFilter]).toEqual([{}, colorFilter]);
  expect(new EffectsForm({ effects: { colorFilter: {} }, storedEffects: null }).isSomeEffectsEnabled).toBe(true);
});

// Proportions stay: 4000 by 3000 shrinks by 0.32 to a width of 1280, though 960 is still above
// 720, and 1080 by 1920 shrinks by 0.375 to a height of 720.
test.each([
  ['a photo', [4000, 3000], [1280, 960]],
  ['an upright photo', [1080, 1920], [405, 720]],
  ['one whose shorter side alone is too long', [1200, 1000], [1200, 1000]],
  ['a square', [1000, 1000], [720, 720]],
])('%s becomes no larger than a call shows it', (_, [width = 0, height = 0], expected) => {
  expect(fitImageSize({ width, height }, 1280, 720)).toEqual(expected);
});
