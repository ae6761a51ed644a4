import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { roomsModuleHolder } from '../../../modules/Space/roomsModuleHolder.ts';

/** Shows the dialog anew each time that somebody wants to make a room or to change one. */
export const CreateEventDialogGate = observer(({ children }: { children: ReactNode }) =>
  roomsModuleHolder.getInstance().store.roomToEdit ? children : null,
);
