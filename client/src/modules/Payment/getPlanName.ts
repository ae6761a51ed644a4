import { PlanId } from '#shared/accounts.ts';
import type { Plan } from '../Api/records.ts';

/** What people know the plan as. */
export const getPlanName = (plan: Pick<Plan, 'alias' | 'name'> | null | undefined) =>
  plan?.alias === PlanId.vortaxel_enterprise ? 'Business' : plan?.name;
