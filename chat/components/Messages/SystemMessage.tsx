/*
 * Draws a notice of the chat as a name, a translated text and a second name, where either name may
 * be absent. The event of the message picks a function from a table, which turns the event's data
 * into these three parts.
 */
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import type { Message, SystemData } from '../../models/Message.ts';
import { SystemMessageEvent } from '../../models/records.ts';
import { useChatTexts } from '../../texts/ChatTexts.tsx';
import type { ChatTextKey } from '../../texts/en.ts';
import styles from './SystemMessage.module.css';

/** One line about what happened in the chat. */
export const SystemMessage = observer(({ message: { systemData } }: { message: Message }) => {
  const { t } = useChatTexts();
  // An event without an entry in the table gives an empty array, and the line is drawn with
  // neither names nor text.
  const [before, key, after] = lines[systemData?.event ?? '']?.(systemData!) ?? [];
  return (
    <div className={styles.line}>
      {before && <Name>{before}</Name>} {key && t(key)} {after && <Name>{after}</Name>}
    </div>
  );
});

type Line = [before: string | undefined, text: ChatTextKey, after?: string];

const lines: Partial<Record<string, (data: SystemData) => Line>> = {
  [SystemMessageEvent.UserJoinedEvent]: ({ whoJoined }) => [whoJoined?.displayName, 'joined'],
  [SystemMessageEvent.UserChangedEvent]: ({ oldDisplayName, newDisplayName }) => [
    oldDisplayName,
    'systemMessageChangedName',
    newDisplayName,
  ],
  [SystemMessageEvent.UserChangedChannelEvent]: ({ whoRenamedChannel, newName }) => [
    whoRenamedChannel?.displayName,
    'systemMessageUserChangedChannelName',
    newName,
  ],
  // Nobody is named as the one who did it, so the line starts with the text.
  [SystemMessageEvent.ChangedChannelEvent]: ({ newName }) => [undefined, 'systemMessageChangedChannelName', newName],
};

/**
 * The bdi element keeps a name written from right to left from reordering the words around it.
 */
const Name = ({ children }: { children: ReactNode }) => <bdi className={styles.name}>{children}</bdi>;
