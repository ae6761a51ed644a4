/*
 * Answers requests about spaces by reading and changing the shared hosted state directly, after
 * Access has found the space and judged the caller. A space holds its members as a map from user
 * id to role and its user managers as a separate set, and the two have to be kept in step.
 * Invites, webhooks and OAuth2 clients live in maps of this module instance instead. Replies about
 * a space go through one shaping function, and changes to members through one guard.
 */
import { randomBytes, randomUUID } from 'node:crypto';
import type { Plan } from '#modules/Api/records.ts';
import { SpaceRole } from '#shared/roles.ts';
import { Access, userIdOf } from '../state/access.ts';
import { newObjectId, type Space, type User } from '../state/hosted.ts';
import { Refusal, sessionOf, userSessionOf, type CreateModule, type ServiceRequest } from '../http/module.ts';
import { planOfSpace } from '../state/plans.ts';
import { hasName, pageOf, pick, routeTable } from '../http/table.ts';

/** Spaces, their members and roles, invites, and the webhook and OAuth2 client of each. */
export const spaces: CreateModule = (hosted) => {
  const access = new Access(hosted);
  // Keyed by the invite's id. Activation does not remove an entry, so one invite can bring in
  // several users.
  const invites = new Map<string, { spaceId: string; role: string }>();
  // Keyed by space id, like the clients below, so a space has at most one and a second POST
  // replaces the first.
  const webhooks = new Map<string, { url: string; isActive: boolean; secret: string }>();
  const clients = new Map<string, { clientId: string }>();

  // Members and managers are taken out of the spread so that the collections themselves do not
  // reach the reply. The role and the permission are those of whoever asks, while the subscription
  // is that of the space's owner, so two callers can get different records of one space.
  const record = ({ members, userManagers, ...space }: Space, request: ServiceRequest) => ({
    ...space,
    accountId: space.ownerId,
    chatToken: space.id,
    membersCount: members.size,
    roleInSpace: access.spaceRole(space.id, userIdOf(request)),
    ...subscriptionOf(planOfSpace(hosted, space.id), hosted.users.get(space.ownerId)),
    spacePermissions: { manageSpaceUsers: userManagers.has(userIdOf(request) ?? '') },
  });

  const createInvite = (request: ServiceRequest) => {
    const id = newObjectId();
    // The access check runs while the argument is built, so a refusal leaves no invite behind. The
    // role is stored as sent and narrowed on activation.
    invites.set(id, { spaceId: access.spaceAdmin(request).id, role: request.body.role });
    return { id };
  };

  /** Changes what a member may do. Only those who manage members do, and nobody changes the owner. */
  const changeMember = (request: ServiceRequest, change: (space: Space, userId: string) => void) => {
    const space = access.spaceAdmin(request);
    const { subject } = sessionOf(request);
    const { userId, role } = request.body;
    if (!space.members.has(userId)) throw new Refusal(404, { code: 'user_not_found' });

    // The owner manages members without being listed among the managers.
    const isManager = space.ownerId === subject || space.userManagers.has(subject);
    // A request without a role aimed at a plain user is open to whoever passed the space admin
    // check, which lets them remove such a user. The permissions route sends an empty role to stay
    // out of this case, so that only the owner and managers can appoint managers.
    const isPlain = role === undefined && space.members.get(userId) === SpaceRole.User;
    if (userId === space.ownerId || !(isManager || isPlain)) throw new Refusal(403, { code: 'forbidden' });
    // The callback runs after all the checks above, and it may still refuse before it changes
    // anything.
    change(space, userId);
    return {};
  };

  return {
    routes: routeTable({
      'GET spaces'(request) {
        const session = sessionOf(request);
        // Only the exact text true narrows the list to owned spaces; otherwise it holds those
        // where the caller is a member.
        const isOwnOnly = request.query.get('onlyOwnSpaces') === 'true';
        const mine = [...hosted.spaces.values()].filter(
          (space) =>
            (isOwnOnly ? space.ownerId === session.subject : space.members.has(session.subject)) &&
            hasName(request.query.get('name'), space.name),
        );
        const page = pageOf(mine, request.query);
        // Records are built after the page is cut, so roles and plans are worked out only for the
        // spaces returned.
        return { ...page, items: page.items.map((space) => record(space, request)) };
      },
      'POST spaces'(request) {
        const { subject } = userSessionOf(request);
        const name = String(request.body.name ?? '').trim();
        if (!name) throw new Refusal(400, { code: 'bad_request' });
        // Only these fields are taken from the body, and the name and owner are set after them, so
        // a request cannot choose the owner.
        const fields = pick(request.body, ['description', 'logo', 'isPublic']);
        return record(hosted.addSpace({ ...fields, name, ownerId: subject }), request);
      },
      /** Guests read the name and the logo of the space whose room they are in. */
      'GET spaces/:spaceId'(request) {
        sessionOf(request);
        return record(access.space(request), request);
      },
      'PUT spaces/:spaceId'(request) {
        const space = access.spaceAdmin(request);
        // This changes the stored space in place, so nothing has to be put back into the map.
        Object.assign(space, pick(request.body, ['name', 'description', 'logo', 'isPublic']));
        return record(space, request);
      },
      'DELETE spaces/:spaceId'(request) {
        const { id } = access.spaceOwner(request);
        const rooms = [...hosted.rooms.values()].filter(({ spaceId }) => spaceId === id);
        // All rooms are looked at before the first is deleted, so a refusal leaves the space
        // whole.
        if (rooms.some((room) => hosted.calls.membersOf(room.id).length)) {
          throw new Refusal(409, { code: 'conflict_request', message: 'Not allowed to delete space with active call' });
        }
        // Rooms are kept in a map of their own and would outlive the space if they were not
        // deleted here.
        for (const room of rooms) hosted.rooms.delete(room.id);
        hosted.spaces.delete(id);
      },
      'GET spaces/:spaceId/statistics'(request) {
        const { id } = access.memberOf(request);
        const rooms = [...hosted.rooms.values()].filter(({ spaceId }) => spaceId === id);
        // Each room id is paired with the number of people in its call now, so an empty room is
        // listed with 0.
        return {
          totalByRooms: Object.fromEntries(rooms.map((room) => [room.id, hosted.calls.membersOf(room.id).length])),
        };
      },

      'GET spaces/:spaceId/users'(request) {
        const { members, userManagers } = access.spaceAdmin(request);
        // A member whose account no longer exists is skipped, and the total counts only the
        // members listed.
        const items = [...members].flatMap(([userId, role]) => {
          const user = hosted.users.get(userId);
          if (!user) return [];
          const { id, username, email, image = null } = user;
          return [{ id, username, email, image, role, spacePermissions: { manageSpaceUsers: userManagers.has(id) } }];
        });
        return { items, total: items.length };
      },
      'PUT spaces/:spaceId/users/role': (request) =>
        changeMember(request, ({ members }, userId) => {
          const { role } = request.body;
          // These are the only two roles that can be given here. A missing role also ends in this
          // refusal, before the map is touched.
          if (role !== SpaceRole.Moderator && role !== SpaceRole.User) throw new Refusal(400, { code: 'bad_request' });
          members.set(userId, role);
        }),
      'DELETE spaces/:spaceId/users/role': (request) =>
        changeMember(request, ({ members, userManagers }, userId) => {
          members.delete(userId);
          // Without this, somebody who left and later joined again would still be a manager.
          userManagers.delete(userId);
        }),
      'PATCH spaces/:spaceId/overridden-permissions': (request) =>
        changeMember({ ...request, body: { ...request.body, role: '' } }, ({ userManagers }, userId) => {
          // This reads the original body, not the copy with the empty role. A missing or false
          // value takes the permission away.
          if (request.body.spacePermissions?.manageSpaceUsers) userManagers.add(userId);
          else userManagers.delete(userId);
        }),

      'POST spaces/:spaceId/invites': createInvite,
      'POST spaces/:spaceId/rooms/:roomId/invites': createInvite,
      'POST spaces/:spaceId/invites/:inviteId/activate'(request) {
        const { subject } = userSessionOf(request);
        const invite = invites.get(request.params.inviteId!);
        const space = hosted.spaces.get(request.params.spaceId!);
        // An unknown invite has no space id and so fails the same comparison as an invite to
        // another space.
        if (!space || invite?.spaceId !== space.id) throw new Refusal(404, { code: 'not_found' });
        // Somebody who is already a member keeps their role: an invite cannot raise or lower it.
        if (space.members.has(subject)) throw new Refusal(409, { code: 'conflict_request' });
        // Whatever role the invite was made with, it gives Moderator or User and nothing higher.
        space.members.set(subject, invite.role === SpaceRole.Moderator ? invite.role : SpaceRole.User);
        return {};
      },

      'GET spaces/:spaceId/webhook': (request) => withoutSecret(found(webhooks, access.spaceAdmin(request).id)),
      'POST spaces/:spaceId/webhook'(request) {
        // The secret is shown in this reply and after a refresh; the GET and PUT routes leave it
        // out.
        const webhook = { url: String(request.body.url), isActive: true, secret: secret() };
        webhooks.set(access.spaceAdmin(request).id, webhook);
        return webhook;
      },
      'PUT spaces/:spaceId/webhook'(request) {
        const webhook = found(webhooks, access.spaceAdmin(request).id);
        return withoutSecret(Object.assign(webhook, pick(request.body, ['url', 'isActive'])));
      },
      'DELETE spaces/:spaceId/webhook': (request) => void webhooks.delete(access.spaceAdmin(request).id),
      'PUT spaces/:spaceId/webhook/refresh-secret': (request) =>
        Object.assign(found(webhooks, access.spaceAdmin(request).id), { secret: secret() }),

      'GET spaces/:spaceId/oauth2-client': (request) => found(clients, access.spaceAdmin(request).id),
      'POST spaces/:spaceId/oauth2-client'(request) {
        const client = { clientId: randomUUID() };
        clients.set(access.spaceAdmin(request).id, client);
        // The client secret goes out in this reply only. The map keeps just the client id, so a
        // later GET cannot show it.
        return { ...client, clientSecret: secret() };
      },
      'DELETE spaces/:spaceId/oauth2-client': (request) => void clients.delete(access.spaceAdmin(request).id),
    }),
  };
};

/** What nobody has paid for begins with the account. */
export function subscriptionOf({ id, alias, periodInDays }: Plan, owner?: User) {
  // The period counts from the purchase, else from the creation of the account, else from now. A
  // plan of 30 days begun at noon on the 1st ends at noon on the 31st, in UTC. A plan of 0 days is
  // not active and gets null for its end.
  const begunAt = new Date(owner?.planBoughtAt ?? owner?.createdAt ?? Date.now()).getTime();
  const endsAt = new Date(begunAt + periodInDays * 24 * 60 * 60 * 1000).toISOString();
  const isActive = periodInDays > 0;
  return { planId: id, planAlias: alias, isSubscriptionActive: isActive, subscriptionEndsAt: isActive ? endsAt : null };
}

/**
 * 24 bytes make 32 characters of base64url, with no padding.
 */
const secret = () => randomBytes(24).toString('base64url');
/**
 * It names what may be shown rather than what may not, so a field added to webhooks later stays
 * hidden until it is listed here.
 */
const withoutSecret = ({ url, isActive }: { url: string; isActive: boolean }) => ({ url, isActive });

/** A missing one is answered without a code of the service. */
function found<Record>(records: Map<string, Record>, id: string): Record {
  // What it returns is the stored object itself, and the webhook routes rely on that to change it
  // in place.
  const record = records.get(id);
  if (!record) throw new Refusal(404);
  return record;
}
