import { observer } from 'mobx-react-lite';
import { type ReactNode, useEffect, useMemo, useRef } from 'react';
import { FormProvider, useForm } from 'react-hook-form';
import { RoomType } from '#shared/rooms.ts';
import type { RoomToEdit } from '#modules/Space/RoomsListStore.ts';
import { roomsModuleHolder } from '#modules/Space/roomsModuleHolder.ts';
import { type EventSettingsFormValues, getEventDefaultValues } from './eventSettings.ts';

interface EditEventFormProviderProps {
  /** None before somebody has chosen what to make. */
  room: RoomToEdit | null;
  eventName: string;
  children: ReactNode;
}

/** One form spans the menu, the sections and the buttons. It starts over when the service has told how the room is now. */
export const EditEventFormProvider = observer(({ room, eventName, children }: EditEventFormProviderProps) => {
  const { store } = roomsModuleHolder.getInstance();
  const defaultValues = useMemo(
    () =>
      getEventDefaultValues(room ?? blankRoom, eventName, (settings, isWebinar) =>
        store.normalizeJoinSettings(settings, isWebinar),
      ),
    [room, eventName, store],
  );
  const form = useForm<EventSettingsFormValues>({ mode: 'all', defaultValues });
  const shownValues = useRef(defaultValues);
  useEffect(() => {
    if (shownValues.current === defaultValues) return;
    shownValues.current = defaultValues;
    form.reset(defaultValues);
  }, [form, defaultValues]);
  return <FormProvider {...form}>{children}</FormProvider>;
});

const blankRoom: RoomToEdit = { name: '', type: RoomType.Lesson };
