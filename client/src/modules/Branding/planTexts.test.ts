/*
 * Collects the text keys under payment and common from the brand records and the plan
 * descriptions, serialised as JSON, and looks each one up in both languages.
 */
import { expect, test } from 'vitest';
import en from '#locales/en.ts';
import ru from '#locales/ru.ts';
import { brandConfigs } from './brandConfigs.ts';
import { vortaxelPlanDescriptionsABTest } from './planDescriptions.ts';

test.each([
  ['English', en],
  ['Russian', ru],
])('every text that a brand or a plan names exists in %s', (_, texts) => {
  const described = JSON.stringify([brandConfigs, vortaxelPlanDescriptionsABTest]);
  const keys = described.match(/(?<=")(payment|common)\.[\w.]+(?=")/g)!;
  const textAt = (key: string) => key.split('.').reduce<any>((table, name) => table?.[name], texts);

  // Without this an expression that finds too few keys would let the next check pass.
  expect(keys.length).toBeGreaterThan(100);
  expect([...new Set(keys)].filter((key) => textAt(key) === undefined)).toEqual([]);
});
