/*
 * Keeps the choices for the meeting and carries out the start: save them to the room, report the
 * event, then go there. EntryScreen shows the returned state and calls changeSettings and start.
 * The helpers below translate both ways, readSettings from the room to three booleans and
 * getChanges back to what updateRoom takes.
 */
import { useEffect, useRef, useState } from 'react';
import { generatePath, useNavigate } from 'react-router';
import { useTranslation } from '#locales/useTranslation.ts';
import type { JoinField, RoomInfo } from '#modules/Api/records.ts';
import { WaitingRoomAudience } from '#shared/rooms.ts';
import { AppRoute } from '#shared/routes.ts';
import type { RoomChanges } from '#modules/Space/RoomsModule.ts';
import { roomsModuleHolder } from '#modules/Space/roomsModuleHolder.ts';
import { logger } from '#modules/Telemetry/logger.ts';
import { showErrorToast } from '#ui-kit/toasts.tsx';
import { useJourneyReport } from './useJourneyReport.ts';

interface MeetingChoice {
  waitingRoom: boolean;
  collectEmail: boolean;
  collectPhone: boolean;
}

/** Holds what was chosen for the meeting; the room gets it on the way there. */
export function useStartMeeting(room: RoomInfo | undefined) {
  const { t } = useTranslation();
  const navigate = useNavigate();
  const report = useJourneyReport();
  // The room is read on the first render only. That is enough because UserJourneyPage mounts the
  // screen after the load, and a reload mounts it anew.
  const [settings, setSettings] = useState(() => readSettings(room));
  const [isSaving, setSaving] = useState(false);
  const isHere = useRef(true);
  useEffect(
    () => () => {
      isHere.current = false;
      roomsModuleHolder.dispose();
    },
    [],
  );

  // updateRoom's failure is read from rooms.error. With the waiting room chosen it stops the
  // start; otherwise the person goes on to the room.
  const start = async () => {
    if (!room || isSaving) return;
    setSaving(true);
    try {
      const rooms = roomsModuleHolder.getInstance();
      await rooms.updateRoom(room.id, getChanges(settings));
      // Without its waiting room the meeting would be open to everybody.
      if (rooms.error && settings.waitingRoom) throw new Error(rooms.error);
      // Who has skipped it meanwhile stays where they are.
      if (!isHere.current) return;
      report('ui_journey_start_meeting');
      await navigate(generatePath(AppRoute.Room, { roomAlias: room.alias }));
    } catch (error) {
      logger.error('Rooms: Failed to save room settings', { case: 'UserJourney', error });
      showErrorToast(t('admin.rooms.saveFail'));
    }
    setSaving(false);
  };

  const changeSettings = (change: Partial<MeetingChoice>) => setSettings({ ...settings, ...change });
  return { settings, changeSettings, isSaving, start };
}

function readSettings(room: RoomInfo | undefined): MeetingChoice {
  // A missing room, missing join settings or an absent field all read as "not asked for".
  const asksFor = (slug: JoinField['slug']) =>
    room?.joinSettings?.fields?.find((field) => field.slug === slug)?.enabled ?? false;
  return {
    waitingRoom: room?.waitingRoomAudience === WaitingRoomAudience.All,
    collectEmail: asksFor('email'),
    collectPhone: asksFor('phone'),
  };
}

/**
 * Both fields are sent even when off. With email on and phone off, email is enabled and required,
 * and phone is neither.
 */
const getChanges = ({ waitingRoom, collectEmail, collectPhone }: MeetingChoice): RoomChanges => ({
  waitingRoomAudience: waitingRoom ? WaitingRoomAudience.All : WaitingRoomAudience.Nobody,
  joinSettings: { fields: [createField('email', collectEmail), createField('phone', collectPhone)] },
});

const createField = (slug: 'email' | 'phone', isWanted: boolean): JoinField => ({
  slug,
  title: `admin.classrooms.${slug}`,
  type: slug,
  enabled: isWanted,
  required: isWanted,
});
