import type { Plan } from '#modules/Api/records.ts';
import { PlanId } from '#shared/accounts.ts';
import type { Hosted, User } from './hosted.ts';

/** Everything but the features that take the product's own look away. */
const all: Plan['features'] = {
  chat: true,
  customSpaceLogo: true,
  apiAccess: true,
  cloudRecording: true,
  callsAnalytics: true,
  extendedAnalytics: true,
  noiseSuppression: true,
  miroBoard: true,
  disableMobileAppRedirect: true,
  recordAudioTracks: true,
  transcribationMakeSummary: true,
  transcribationTranscribeAudioTracks: true,
  transcribationOnDemand: true,
};

/** What the local service sells. */
export const plans: Plan[] = [
  plan(PlanId.vortaxel_free, 'Free', 0, 0, { chat: true }),
  plan(PlanId.vortaxel_trial_personal_7d, 'Trial', 0, 7),
  plan(PlanId.vortaxel_personal_jan01_1m, 'Personal', 990, 30),
  plan(PlanId.vortaxel_personal_may26_3m, 'Personal', 2_790, 90),
  plan(PlanId.vortaxel_personal_may26_6m, 'Personal', 5_290, 180),
  plan(PlanId.vortaxel_personal_may26_9m, 'Personal', 7_590, 270),
  plan(PlanId.vortaxel_personal_may01_1m, 'Personal', 9_590, 365),
  plan(PlanId.vortaxel_enterprise, 'Enterprise', -1, 0),
];

/** What everybody has who has bought nothing: all that the client can do may be tried, and every plan be bought. */
const defaultPlan = plans.find(({ alias }) => alias === PlanId.vortaxel_trial_personal_7d)!;

export function planOf({ planId, isPlanRecurrent = false }: User): Plan {
  const plan = plans.find(({ id }) => id === planId);
  return plan ? { ...plan, isRecurrent: isPlanRecurrent } : defaultPlan;
}

/** A space is under its owner's plan. */
export function planOfSpace(hosted: Hosted, spaceId: string) {
  const owner = hosted.users.get(hosted.spaces.get(spaceId)?.ownerId ?? '');
  return owner ? planOf(owner) : defaultPlan;
}

function plan(
  alias: PlanId,
  name: string,
  price: number,
  periodInDays: number,
  features: Plan['features'] = all,
): Plan {
  return {
    id: alias,
    alias,
    name,
    price,
    periodInDays,
    isForSale: price > 0,
    isActive: true,
    isPromo: false,
    isRecurrent: false,
    canUseIntegrations: features === all,
    features,
    restrictions: {
      maxNumberOfDemoSlots: { enabled: features === all, value: 4 },
      breakoutRoomsMaxLimit: { enabled: false, value: 0 },
    },
  };
}
