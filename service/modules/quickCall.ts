import { RoomType } from '#shared/rooms.ts';
import { Refusal, type CreateModule } from '../http/module.ts';
import { routeTable } from '../http/table.ts';

/** The same number gets its next room only after this time. */
const COOLDOWN_MS = 60_000;

/** Rooms for people without an account. They belong to a space of nobody's. */
export const quickCall: CreateModule = (hosted) => {
  const servedAt = new Map<string, number>();
  let spaceId: string | undefined;

  return {
    routes: routeTable({
      'POST quick-call'({ body, origin }) {
        const phone = String(body?.phone ?? '');
        if (!/^\+7\d{10}$/.test(phone)) throw new Refusal(400, { code: 'invalid_phone' });
        const waitMs = (servedAt.get(phone) ?? -Infinity) + COOLDOWN_MS - Date.now();
        if (waitMs > 0) throw new Refusal(429, { cooldownSeconds: Math.ceil(waitMs / 1000) });

        servedAt.set(phone, Date.now());
        spaceId ??= hosted.addSpace({ name: 'Quick calls', ownerId: '' }).id;
        const { alias } = hosted.addRoom({ spaceId, name: 'Quick call', type: RoomType.Lesson });
        return { publicRoomUrl: `${origin}/room/${alias}` };
      },
    }),
  };
};
