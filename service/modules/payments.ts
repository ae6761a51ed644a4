import { randomUUID } from 'node:crypto';
import { Access } from '../access.ts';
import type { User } from '../hosted.ts';
import { Refusal, userSessionOf, type CreateModule } from '../module.ts';
import { planOf, planOfSpace, plans } from '../plans.ts';
import { routeTable } from '../table.ts';

/** Plans. Nothing is paid here: an order counts as paid at once. */
export const payments: CreateModule = (hosted) => {
  const access = new Access(hosted);

  const subscribe = (user: User, planId: string) => {
    const plan = plans.find(({ id }) => id === planId);
    if (!plan) throw new Refusal(404, { code: 'not_found' });
    user.planId = plan.id;
    for (const { id, spaceId } of hosted.rooms.values()) {
      if (hosted.spaces.get(spaceId)?.ownerId === user.id) hosted.postToRoom(id, 'planUpdated', { newPlan: plan });
    }
  };

  return {
    routes: routeTable({
      'GET plans': () => ({ items: plans }),
      'GET plans/current'(request) {
        const spaceId = request.query.get('spaceId');
        if (!spaceId) return planOf(access.user(request));
        return planOfSpace(hosted, access.space({ ...request, params: { spaceId } }).id);
      },
      'POST payments'(request) {
        subscribe(access.user(request), request.body.planId);
        return request.body.urlReturn ? { redirectUri: request.body.urlReturn } : { externalPaymentId: randomUUID() };
      },
      /** The links of the local service are the plans' ids. */
      'POST subscription-activation-links/:planId'(request) {
        subscribe(access.user(request), request.params.planId!);
        return {};
      },
      'GET accounts/public-meta': (request) => ({ userId: userSessionOf(request).subject }),
    }),
  };
};
