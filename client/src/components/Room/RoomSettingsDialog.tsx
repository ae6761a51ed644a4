/*
 * Opens the event dialog on the settings of a room from within that room. The room travels through
 * the store of the rooms module, which the holder hands out, and not through props. When `wanted`
 * becomes null the dialog goes away but the module stays for the next opening; it is disposed of
 * on unmount.
 */
import { useEffect } from 'react';
import type { RoomInfo } from '#modules/Api/records.ts';
import { roomsModuleHolder } from '#modules/Space/roomsModuleHolder.ts';
import { CreateEventDialog } from '../Dialogs/CreateEventDialog/CreateEventDialog.tsx';
import { CreateEventDialogGate } from '../Dialogs/CreateEventDialog/CreateEventDialogGate.tsx';
import type { EventSettingsPanel } from '../Dialogs/CreateEventDialog/eventTypes.ts';
import { useRoomsErrorToast } from '../Dialogs/CreateEventDialog/useRoomsErrorToast.ts';

interface RoomSettingsDialogProps {
  /** Nothing while the dialog is closed. */
  wanted: { room: RoomInfo; section: EventSettingsPanel } | null;
  close(): void;
  onRoomChange(): void;
}

/** Stays in the room once it was opened. */
const RoomSettingsDialog = ({ wanted, close, onRoomChange }: RoomSettingsDialogProps) => {
  // Runs for every new `wanted` object, even with the same room in it, so the caller should keep
  // one object for as long as the dialog is open.
  useEffect(() => {
    if (wanted) roomsModuleHolder.getInstance().store.setRoomToEdit(wanted.room);
  }, [wanted]);
  // The page of another space must not meet the rooms of this one.
  useEffect(() => () => roomsModuleHolder.dispose(), []);

  return wanted && <OpenDialog section={wanted.section} close={close} onRoomChange={onRoomChange} />;
};

export default RoomSettingsDialog;

interface OpenDialogProps {
  section: EventSettingsPanel;
  close(): void;
  onRoomChange(): void;
}

/**
 * A component of its own, so that the error toasts are hooked up only while the dialog is open; a
 * hook can't be called conditionally in the parent.
 */
const OpenDialog = ({ section, close, onRoomChange }: OpenDialogProps) => {
  useRoomsErrorToast(roomsModuleHolder.getInstance());
  return (
    <CreateEventDialogGate>
      <CreateEventDialog inRoom initialPanelState={section} onClose={close} onRoomChange={onRoomChange} />
    </CreateEventDialogGate>
  );
};
