import { afterEach, expect, test, vi } from 'vitest';
import { brandConfigs } from './brandConfigs.ts';
import { getBrandConfig } from './getBrandConfig.ts';
import { type PlanDescriptions, vortaxelPlanDescriptions, vortaxelPlanDescriptionsABTest } from './planDescriptions.ts';

const openPage = (search: string) => vi.stubGlobal('location', { search });

afterEach(() => vi.unstubAllGlobals());

test.each([
  ['', 'vortaxel'],
  ['?client=', 'vortaxel'],
  ['?client=trovemund', 'trovemund'],
] as const)('a page opened with "%s" is dressed as %s', (search, brand) => {
  openPage(search);
  expect(getBrandConfig()).toBe(brandConfigs[brand]);
});

test.each(['Vortaxel', 'constructor', '__proto__'])('"%s" is no brand', (name) => {
  openPage(`?client=${name}`);
  expect(getBrandConfig).toThrow('Unknown Domain');
});

test('the experiment changes the texts of the plans and nothing else about them', () => {
  openPage('');
  getBrandConfig().enablePlansPageABTest?.(true);
  expect(getBrandConfig().planDescriptions).toBe(vortaxelPlanDescriptionsABTest);
  getBrandConfig().enablePlansPageABTest?.(false);
  expect(getBrandConfig().planDescriptions).toBe(vortaxelPlanDescriptions);

  expect(withoutTexts(vortaxelPlanDescriptionsABTest)).toEqual(withoutTexts(vortaxelPlanDescriptions));
});

const withoutTexts = (table: PlanDescriptions) =>
  Object.values(table).map(({ name, annualAlias, recurrentPeriods }) => [name, annualAlias, recurrentPeriods]);
