import { createNewDirectChannel, joinChannel } from '../api/channels.ts';
import { getDirectCompanion } from '../channels/directs.ts';
import type { Root } from '../models/Root.ts';
import { ChatRoute } from '../models/UI.ts';

/** Opens the conversation with somebody; a first one begins. Fails when that can't be. */
export async function openDirectWithUser(root: Root, user: { id: string }) {
  const { chat, ui } = root;
  const known = chat.directChannelsList.find(({ id }) => getDirectCompanion(root, id)?.id === user.id);
  if (known) return ui.setRoute(`${ChatRoute.Channels}/${known.id}`);

  // At once: what somebody writes while the conversation begins must not go to all.
  const place = `${ChatRoute.Channels}/with-${user.id}`;
  ui.setPlace(place);
  // A second click comes before the first one is through.
  const begun = beginnings.get(user.id);
  if (begun) return begun;
  const beginning = beginDirect(root, user, place).finally(() => beginnings.delete(user.id));
  beginnings.set(user.id, beginning);
  return beginning;
}

const beginnings = new Map<string, Promise<void>>();

async function beginDirect(root: Root, user: { id: string }, place: string) {
  const { ui } = root;
  try {
    const { channel, users } = await createNewDirectChannel(root, user);
    await joinChannel(root, channel.id, { users });
    // Who has gone on meanwhile may be writing to somebody else.
    if (ui.route === place) ui.setRoute(`${ChatRoute.Channels}/${channel.id}`);
  } catch (error) {
    if (ui.route === place) ui.back();
    throw error;
  }
}
