import * as v from 'valibot';
import { orElse, record, type Schema } from '#shared/schemas.ts';
import type { Plan } from '../Api/records.ts';

/** What a plan grants and limits. Screens ask it for features by name: a missing one is not granted. */
export const planSchema: Schema<Plan> = record({
  id: orElse(v.string(), ''),
  alias: orElse(v.string(), ''),
  name: orElse(v.string(), ''),
  price: orElse(v.number(), 0),
  periodInDays: orElse(v.number(), 0),
  isForSale: orElse(v.boolean(), false),
  isActive: orElse(v.boolean(), false),
  isPromo: orElse(v.boolean(), false),
  isRecurrent: orElse(v.boolean(), false),
  canUseIntegrations: orElse(v.boolean(), false),
  features: orElse(record({}), {}),
  restrictions: orElse(record({}), {}),
});
