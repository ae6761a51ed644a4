import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { playbackEditorHolder } from '#modules/Event/playbackHolders.ts';
import { roomsModuleHolder } from '#modules/Space/roomsModuleHolder.ts';

/** Shows the dialog anew each time that somebody wants to make an event or to change a room. */
export const CreateEventDialogGate = observer(({ children }: { children: ReactNode }) => {
  const isWanted = roomsModuleHolder.getInstance().store.roomToEdit || playbackEditorHolder.getInstance().isNew;
  return isWanted ? children : null;
});
