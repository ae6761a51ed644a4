/*
 * Manages accounts in the hosted state, from sign-up to personal tokens. A new e-mail or password
 * takes two steps: a request sends a signed token in a letter, and a second request brings it back
 * and makes the change. Tokens are marked as used only after the change has succeeded. Changes of
 * name and image are passed on to the chats as well, where a person has a separate profile.
 */
import { randomUUID } from 'node:crypto';
import { isSpaceAdminRole } from '#shared/roles.ts';
import { Access } from '../state/access.ts';
import { createChatToken } from '../state/chatTokens.ts';
import type { Hosted, User } from '../state/hosted.ts';
import { signJwt, verifyJwt } from '../state/jwt.ts';
import {
  Refusal,
  sessionOf,
  userSessionOf,
  type CreateModule,
  type Route,
  type ServiceRequest,
} from '../http/module.ts';
import { planOf } from '../state/plans.ts';
import { isEmail, pick, routeTable } from '../http/table.ts';
import { subscriptionOf } from './spaces.ts';

interface Letter {
  to: string;
  about: 'email' | 'password';
  confirmationToken: string;
}

/** Switches between versions of the client. There is one here, whatever somebody chooses. */
const canary: Route = {
  method: 'GET',
  path: '/v1/users/me/canary/:action',
  handle: () => ({ status: 303, headers: { location: '/' } }),
};

/** Accounts: sign-up, the profile, changes that a letter confirms, permission checks and personal tokens. */
export const users: CreateModule = (hosted) => {
  const access = new Access(hosted);
  // Kept in the order of sending, so that the control function can hand out tokens without reading
  // the letters' links.
  const letters: Letter[] = [];
  // The signed token itself is not stored here. Its id is also held in a set in the hosted state,
  // and both must be changed together.
  const personalTokens = new Map<string, { id: string; ownerId: string; label: string; createdAt: string }>();

  /** Links of letters work once. */
  const usedTokens = new Set<string>();

  const send = (
    { origin }: ServiceRequest,
    to: string,
    about: Letter['about'],
    claims: { sub: string; email?: string },
  ) => {
    // The random jti makes two letters with the same claims differ, so using one does not spend
    // the other. The type is built from the subject of the letter and must match what the
    // confirming route asks for. The token lasts 3600 seconds, which is one hour.
    const confirmationToken = signJwt({ type: `change-${about}`, jti: randomUUID(), ...claims }, 60 * 60);
    letters.push({ to, about, confirmationToken });
    hosted.onLetter(to, `${origin}/change-${about}/apply?confirm=${confirmationToken}`);
    return {};
  };

  // This checks a token without spending it; the caller does that once its change is made. A used
  // token, one that fails verification and one whose account is gone all get the same answer.
  const confirmed = (confirmationToken: string, type: string) => {
    const claims = usedTokens.has(confirmationToken) ? undefined : verifyJwt(confirmationToken, type);
    const user = claims && hosted.users.get(claims.sub);
    if (!user) throw new Refusal(400, { code: 'confirmation_token_invalid' });
    return { user, claims };
  };

  return {
    routes: routeTable({
      'POST users'({ body }) {
        const { username, email, password, phone } = body;
        if (!username || !password || !isEmail(email)) throw new Refusal(400, { code: 'bad_request' });
        // The address is checked before the account is added, so a refusal creates nothing.
        refuseTakenEmail(hosted, email);
        return { id: hosted.addUser({ username, email, password, phone }).id };
      },
      'GET users/me': (request) => profile(hosted, access.user(request)),
      'PUT users/me'(request) {
        const user = access.user(request);
        // The e-mail is not among these fields, because it changes only through a letter.
        const changes = pick(request.body, ['username', 'image', 'phone']);
        Object.assign(user, changes);
        // The chats are told what was sent and not the whole account. A change of phone alone thus
        // leaves a different name in a chat as it is.
        tellChats(hosted, user, changes);
        return profile(hosted, user);
      },
      'DELETE users/me/image'(request) {
        const user = access.user(request);
        user.image = null;
        tellChats(hosted, user, { image: null });
      },
      'GET users/me/can'(request) {
        const spaceId = request.query.get('spaceId') ?? '';
        // Access takes the space from the route's parameters, while here it comes in the query, so
        // it is moved over in a copy of the request.
        const asked = { ...request, params: { spaceId } };
        // Reading asks for a member, and any other action, or none, for a space admin. A refusal
        // is thrown, so getting to the end means yes.
        if (request.query.get('action') === 'read') access.memberOf(asked);
        else access.spaceAdmin(asked);
        return {};
      },

      'POST users/me/request-change-email'(request) {
        const { newEmail } = request.body;
        if (!isEmail(newEmail)) throw new Refusal(400, { code: 'bad_request' });
        refuseTakenEmail(hosted, newEmail);
        // To the address that the account has now: only its owner may give the account away.
        const user = access.user(request);
        return send(request, user.email, 'email', { sub: user.id, email: newEmail });
      },
      'POST users/me/change-email'({ body }) {
        // No session is needed here: the account is the one named in the token.
        const { user, claims } = confirmed(body.confirmationToken, 'change-email');
        // Somebody may have taken the address since the letter was sent, so it is checked a second
        // time. A refusal here leaves the token unspent.
        refuseTakenEmail(hosted, String(claims.email));
        user.email = String(claims.email);
        usedTokens.add(body.confirmationToken);
        return {};
      },
      // Whoever forgot the password is not signed in, and does not learn here whether the account exists.
      'POST users/me/request-change-password'(request) {
        sessionOf(request);
        const user = hosted.userByEmail(String(request.body.email));
        // The letter goes to the address stored with the account, and the reply is the same empty
        // object with or without a letter.
        return user ? send(request, user.email, 'password', { sub: user.id }) : {};
      },
      'POST users/me/change-password'({ body }) {
        // A missing password is refused before the token is looked at, so the link can be tried
        // again.
        if (!body.password) throw new Refusal(400, { code: 'bad_request' });
        const { user } = confirmed(body.confirmationToken, 'change-password');
        hosted.setPassword(user, String(body.password));
        hosted.tokens.closeAllOf(user.id);
        usedTokens.add(body.confirmationToken);
        return {};
      },

      'POST users/me/chat-token'(request) {
        const room = hosted.rooms.get(request.body.roomId);
        if (!room) throw new Refusal(404, { code: 'room_not_found' });
        access.visitor(room, request);
        // The role is worked out now and goes into the token, so each request for a token takes
        // the role of that moment.
        const role = access.roomRole(room, request);
        return { userToken: createChatToken(request, room.id, request.body.displayName, role) };
      },
      /** The address names the chat application. Everybody renames only themselves. */
      'PUT users/me/update-chat-user/:appId'(request) {
        const { subject } = sessionOf(request);
        // A space's id serves as the id of its chat application, which is why the lookup is among
        // the spaces.
        if (!hosted.spaces.has(request.params.appId!)) throw new Refusal(404, { code: 'not_found' });
        const displayName = String(request.body.username ?? '').trim();
        // The person comes from the session and not from the request. A blank name changes nothing
        // and is still answered as a success.
        if (displayName) hosted.chats.changeProfile(hosted.chats.person(subject), { displayName });
        return {};
      },

      'GET auth/personal-tokens'(request) {
        const ownerId = userSessionOf(request).subject;
        const own = [...personalTokens.values()].filter((token) => token.ownerId === ownerId);
        // The owner's id is left out of the reply, and there is no signed token to show.
        return { items: own.map(({ id, label, createdAt }) => ({ id, label, createdAt })) };
      },
      'POST auth/personal-tokens'(request) {
        const ownerId = userSessionOf(request).subject;
        const token = { id: randomUUID(), label: String(request.body.label), createdAt: new Date().toISOString() };
        personalTokens.set(token.id, { ...token, ownerId });
        hosted.tokens.personalTokenIds.add(token.id);
        // The signed token appears in this reply only. Its jti is the id of the record, which ties
        // the token to the entry that the DELETE route removes. It lasts 365 days.
        return { ...token, token: signJwt({ type: 'personal', sub: ownerId, jti: token.id }, 365 * 24 * 60 * 60) };
      },
      'DELETE auth/personal-tokens/:tokenId'(request) {
        const { subject } = userSessionOf(request);
        const token = personalTokens.get(request.params.tokenId!);
        // An unknown token has no owner and fails the same comparison as somebody else's, so both
        // are answered with 404.
        if (token?.ownerId !== subject) throw new Refusal(404, { code: 'not_found' });
        personalTokens.delete(token.id);
        hosted.tokens.personalTokenIds.delete(token.id);
      },
    }).concat(canary),
    control: { letters: () => letters },
  };
};

function refuseTakenEmail(hosted: Hosted, email: string) {
  // Sign-up and both steps of an e-mail change share this check, so an address in use gets the
  // same 409 in each.
  if (hosted.userByEmail(email)) throw new Refusal(409, { code: 'already_registered' });
}

/** Somebody may go by another name in a chat than their account does: only what has changed counts there. */
function tellChats({ chats }: Hosted, { id }: User, { username, image }: Partial<User>) {
  // Undefined means unchanged and adds no field, while null is a value and clears the avatar. An
  // image of null thus gives an avatarUrl of null, and a change of phone alone gives no fields and
  // no call.
  const fields = {
    ...(username !== undefined && { displayName: username }),
    ...(image !== undefined && { avatarUrl: image }),
  };
  if (Object.keys(fields).length) chats.changeProfile(chats.person(id), fields);
}

function profile(hosted: Hosted, user: User) {
  const { id, username, email, phone, image = null, createdAt } = user;
  const plan = planOf(user);
  // A map keeps the order of insertion, so the last match is the participant of this user who was
  // added most recently.
  const lastCall = [...hosted.calls.participants.values()].findLast(({ userId }) => userId === id);
  const access = new Access(hosted);
  // One space where the user has an admin role is enough, and the search stops there.
  const hasPrivilegedRoleInSpaces = [...hosted.spaces.keys()].some((spaceId) =>
    isSpaceAdminRole(access.spaceRole(spaceId, id)),
  );
  return {
    id,
    username,
    email,
    phone,
    image,
    createdAt,
    carrotQuestToken: `local-${id}`,
    accountId: id,
    project: 'vortaxel',
    isDebugger: false,
    ...subscriptionOf(plan, user),
    isRecurrentSubscriptionActivated: plan.isRecurrent,
    meta: { hasAnyCall: Boolean(lastCall), lastCallSpaceId: lastCall?.spaceId, hasPrivilegedRoleInSpaces },
  };
}
