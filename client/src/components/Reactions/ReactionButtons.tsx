/*
 * Goes through all kinds of reaction, leaves out those that the settings of the room switch off,
 * and draws a button for the rest.
 */
import { observer } from 'mobx-react-lite';
import { useStores } from '#modules/Root/StoresContext.ts';
import { ReactionType } from '#shared/ui.ts';
import { Reaction } from './Reaction.tsx';

/** One button for each reaction that the room allows. */
export const ReactionButtons = observer(({ showCounters }: { showCounters: boolean }) => {
  const { reactionSettings } = useStores().roomStore;
  // Without settings all kinds are shown; with them, a kind that is missing counts as switched
  // off.
  return Object.values(ReactionType)
    .filter((kind) => !reactionSettings || reactionSettings[kind])
    .map((kind) => <Reaction key={kind} kind={kind} showCounter={showCounters} />);
});
