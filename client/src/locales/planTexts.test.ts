/*
 * Checks that the text keys named by the plan cards lead to real texts in each language, and lists
 * those that do not by table, alias and field.
 */
import { expect, test } from 'vitest';
import * as planTables from '#modules/Branding/planDescriptions.ts';
import i18n, { languages, t } from './i18n.ts';

/** The texts of every plan card, under the name of the plan's table, its alias and the field. */
const plans = Object.entries(planTables).flatMap(([table, plansByAlias]) =>
  Object.entries(plansByAlias).map(([alias, plan]) => ({ name: `${table}.${alias}`, plan })),
);

test.each(languages)('every plan card has its texts in %s', async (language) => {
  await i18n.changeLanguage(language);

  const missing = plans.flatMap(({ name, plan }) =>
    Object.entries(plan)
      .filter(([, key]) => typeof key === 'string' && key.startsWith('payment.'))
      .filter(([field, key]) => {
        // A missing key comes back as the key itself. Asking for objects also lets the lists
        // through, and reveals a key that points at a group instead of a text.
        const text = t<string>(key as string, { returnObjects: true });
        const isList = field === 'mainFeatures' || field === 'extraFeatures';
        return isList ? !Array.isArray(text) : typeof text !== 'string' || text === key;
      })
      .map(([field]) => `${name}.${field}`),
  );

  // Without this, empty plan tables would leave nothing to check and the test would pass.
  expect(plans.length).toBeGreaterThan(20);
  expect(missing).toEqual([]);
});
