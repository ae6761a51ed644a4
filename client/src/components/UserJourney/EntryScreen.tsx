/*
 * Greets a person before their first meeting with a start button, an invite button, the meeting's
 * settings and a way to skip. UserJourneyPage mounts this screen only when loading has ended, so a
 * missing room here means that the load failed. useStartMeeting owns the choices and the saving
 * state: the toggles hand it one changed field at a time, and the start button has it save them
 * and go to the room. Inviting only opens a dialog on this screen, and skipping leaves without
 * saving the choices.
 */
import MessagesSquare from 'lucide-react/icons/messages-square';
import MonitorUp from 'lucide-react/icons/monitor-up';
import Play from 'lucide-react/icons/play';
import UserPlus from 'lucide-react/icons/user-plus';
import Video from 'lucide-react/icons/video';
import { useState } from 'react';
import { generatePath, useNavigate } from 'react-router';
import { useTranslation } from '#locales/useTranslation.ts';
import type { RoomInfo } from '#modules/Api/records.ts';
import { CURRENT_ORIGIN, JOURNEY_DELAY_KEY } from '#shared/constants.ts';
import { AppRoute } from '#shared/routes.ts';
import { setSessionStorageItem } from '#shared/storage.ts';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { colors } from '#ui-kit/palettes.ts';
import { InviteModal } from '../Invite/InviteModal/InviteModal.tsx';
import styles from './EntryScreen.module.css';
import { MeetingSettings } from './MeetingSettings.tsx';
import { useJourneyReport } from './useJourneyReport.ts';
import { useStartMeeting } from './useStartMeeting.ts';

interface EntryScreenProps {
  /** Without one there is nothing to start. */
  room: RoomInfo | undefined;
}

/**
 * Each text is both the translation key and the React key, so two features can't share one. "as
 * const" keeps the texts as literal types, which lets t() check them.
 */
const features = [
  { icon: Video, text: 'userJourney.featureRecord' },
  { icon: MonitorUp, text: 'userJourney.featureScreenShare' },
  { icon: MessagesSquare, text: 'userJourney.featureChat' },
] as const;

/** Offers to start the first meeting, or to invite somebody to it first. */
export const EntryScreen = ({ room }: EntryScreenProps) => {
  const { t } = useTranslation();
  const navigate = useNavigate();
  const report = useJourneyReport();
  const { settings, changeSettings, isSaving, start } = useStartMeeting(room);
  const [isInviteOpen, setInviteOpen] = useState(false);

  // Needs no check for a room: the button is disabled without one, and the dialog isn't rendered
  // then either.
  const invite = () => {
    report('ui_journey_invite_click');
    setInviteOpen(true);
  };
  // The flag is stored before the route changes, so that code at the root route can already find
  // it.
  const skip = () => {
    setSessionStorageItem(JOURNEY_DELAY_KEY, true);
    void navigate(AppRoute.Root);
  };

  // Settings are locked together with the start button while a save runs, so what is shown stays
  // what is being sent. Inviting needs only the room and stays possible during a save. The
  // dialog's link is the origin plus the room's path: for the alias "abc", generatePath puts "abc"
  // in place of the roomAlias parameter.
  return (
    <div className={styles.screen}>
      <div className={styles.titles}>
        <FigmaTypography size="h1" className={styles.title}>
          {t('userJourney.title')}
        </FigmaTypography>
        <FigmaTypography as="p" color={colors.secondaryBase}>
          {t('userJourney.subtitle')}
        </FigmaTypography>
      </div>
      <section className={styles.card}>
        <div className={styles.buttons}>
          <IconButton
            id="journey-start-meeting"
            variant="primary"
            size="large"
            fullWidth
            icon={<Icon of={Play} />}
            text={t('userJourney.startMeeting')}
            loading={isSaving}
            disabled={!room || isSaving}
            onClick={() => void start()}
          />
          <IconButton
            id="journey-invite-guest"
            size="large"
            fullWidth
            icon={<Icon of={UserPlus} />}
            text={t('userJourney.inviteGuest')}
            disabled={!room}
            onClick={invite}
          />
        </div>
        <ul className={styles.features}>
          {features.map(({ icon, text }) => (
            <li key={text}>
              <span className={styles.picture}>
                <Icon of={icon} size={20} />
              </span>
              {t(text)}
            </li>
          ))}
        </ul>
        <MeetingSettings
          {...settings}
          disabled={!room || isSaving}
          onToggleWaitingRoom={(waitingRoom) => changeSettings({ waitingRoom })}
          onToggleEmail={(collectEmail) => changeSettings({ collectEmail })}
          onTogglePhone={(collectPhone) => changeSettings({ collectPhone })}
        />
      </section>
      <IconButton id="journey-skip" subVariant="link" text={t('userJourney.skip')} onClick={skip} />
      {room && (
        <InviteModal
          isOpen={isInviteOpen}
          roomLink={`${CURRENT_ORIGIN}${generatePath(AppRoute.Room, { roomAlias: room.alias })}`}
          onClose={() => setInviteOpen(false)}
        />
      )}
    </div>
  );
};
