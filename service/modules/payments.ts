/*
 * Puts users on plans and lets the plan behind a space decide whether its calls are limited in
 * time. A plan with a price waits in orders under a random number until pay is called with that
 * number; a free plan or an activation link goes straight to subscribe. There the plan is written
 * onto the user first, then running calls in the user's rooms get their limits anew. The timer
 * begun with a call reads those limits when it fires. Waiting orders live in memory, so a restart
 * drops them.
 */
import { randomUUID } from 'node:crypto';
import { PlanId } from '#shared/accounts.ts';
import { Access } from '../state/access.ts';
import type { Call } from '../state/calls.ts';
import type { User } from '../state/hosted.ts';
import { Refusal, userSessionOf, type CreateModule } from '../http/module.ts';
import { payForm } from '../outside/payForm.ts';
import { planOf, planOfSpace, plans } from '../state/plans.ts';
import { routeTable } from '../http/table.ts';

interface Order {
  user: User;
  planId: string;
  isRecurrent?: boolean;
}

/** Plans: an order holds once it is paid in the form. What is free holds at once. */
export const payments: CreateModule = (hosted) => {
  const access = new Access(hosted);
  const orders = new Map<string, Order>();

  const subscribe = ({ user, planId, isRecurrent = false }: Order) => {
    user.planId = planId;
    user.planBoughtAt = Date.now();
    user.isPlanRecurrent = isRecurrent;
    for (const { id, spaceId } of hosted.rooms.values()) {
      // A room whose space is gone is skipped too, as undefined equals no owner's id.
      if (hosted.spaces.get(spaceId)?.ownerId !== user.id) continue;
      hosted.postToRoom(id, 'planUpdated', { newPlan: planOf(user) });
      const call = hosted.calls.of(id);
      if (call) restrict(call);
    }
  };

  /** On the free plan a call ends by itself. Whoever buys another one meanwhile may go on. */
  const restrict = (call: Call) => {
    const isFree = planOfSpace(hosted, call.spaceId).alias === PlanId.vortaxel_free;
    // A copy, so that changing one call's limits leaves the shared freeCall as it is. The empty
    // object has no kickOutTimeSec, which makes finishAtLimit return early.
    call.restrictions = isFree ? { ...hosted.calls.freeCall } : {};
    hosted.postToRoom(call.roomId, 'restrictionsUpdated', { callId: call.id, restrictions: call.restrictions });
  };

  // Takes the call itself, because restrict replaces its restrictions object and an earlier one
  // would be stale. Comparing ids keeps the timer of an ended call from finishing a later call in
  // the same room.
  const finishAtLimit = ({ id, roomId, restrictions }: Call) => {
    if (!restrictions.kickOutTimeSec || hosted.calls.of(roomId)?.id !== id) return;
    hosted.finishCall(roomId, 'kickOutTimeSec');
  };

  hosted.calls.onBegun = (call) => {
    restrict(call);
    // Set for paid calls as well, where it finds no limit and does nothing. A limit of 60 waits
    // 60,000 ms, and unref lets the process exit meanwhile.
    setTimeout(() => finishAtLimit(call), hosted.calls.freeCall.kickOutTimeSec * 1000).unref();
  };

  // Deleting the order makes a repeated payment of the same number do nothing, just like an
  // unknown number.
  const pay = (orderNumber: string) => {
    const order = orders.get(orderNumber);
    if (order) subscribe(order);
    orders.delete(orderNumber);
  };

  return {
    control: {
      /** As if the time of every call that has a limit were over. */
      reachTimeLimits() {
        for (const roomId of hosted.rooms.keys()) {
          const call = hosted.calls.of(roomId);
          if (call) finishAtLimit(call);
        }
        return {};
      },
    },
    routes: [
      ...payForm(pay),
      ...routeTable({
        'GET plans': () => ({ items: plans }),
        'GET plans/current'(request) {
          const spaceId = request.query.get('spaceId');
          if (!spaceId) return planOf(access.user(request));
          return planOfSpace(hosted, access.space({ ...request, params: { spaceId } }).id);
        },
        'POST payments'(request) {
          const { planId, isRecurrent } = request.body;
          const order = { user: access.user(request), planId, isRecurrent };
          // An unknown plan is refused here, before anything is stored. Below zero is refused,
          // zero holds at once, above zero waits for pay.
          const { price } = planWith(planId);
          if (price < 0) throw new Refusal(400, { code: 'plan_not_for_sale' });
          if (price === 0) {
            subscribe(order);
            return { redirectUri: `${request.origin}/plans` };
          }
          const externalPaymentId = randomUUID();
          orders.set(externalPaymentId, order);
          return { externalPaymentId };
        },
        /** The links of the local service are the plans' ids. */
        'POST subscription-activation-links/:planId'(request) {
          subscribe({ user: access.user(request), planId: planWith(request.params.planId!).id });
          return {};
        },
        'GET accounts/public-meta': (request) => ({ userId: userSessionOf(request).subject }),
      }),
    ],
  };
};

function planWith(planId: string) {
  const plan = plans.find(({ id }) => id === planId);
  if (!plan) throw new Refusal(404, { code: 'not_found' });
  return plan;
}
