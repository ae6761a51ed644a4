import { createNewDirectChannel, joinChannel } from '../api/channels.ts';
import { getDirectCompanion } from '../channels/directs.ts';
import type { Root } from '../models/Root.ts';
import { ChatRoute } from '../models/UI.ts';

/** Opens the conversation with somebody; a first one begins. Fails when that can't be. */
export async function openDirectWithUser(root: Root, user: { id: string }) {
  const { chat, ui } = root;
  const known = chat.directChannelsList.find(({ id }) => getDirectCompanion(root, id)?.id === user.id);
  if (known) return ui.setRoute(`${ChatRoute.Channels}/${known.id}`);

  // A second click comes before the first one is through.
  const beginning = beginnings.get(user.id) ?? beginDirect(root, user).finally(() => beginnings.delete(user.id));
  beginnings.delete(user.id);
  beginnings.set(user.id, beginning);
  return beginning;
}

/** By the person's id; whose name was pressed last stands last. */
const beginnings = new Map<string, Promise<void>>();

async function beginDirect(root: Root, user: { id: string }) {
  const { ui } = root;
  const { route } = ui;
  const { channel, users } = await createNewDirectChannel(root, user);
  await joinChannel(root, channel.id, { users });
  // Who has gone on meanwhile may be writing to somebody else.
  if (ui.route !== route || [...beginnings.keys()].at(-1) !== user.id) return;
  ui.setRoute(`${ChatRoute.Channels}/${channel.id}`);
}
