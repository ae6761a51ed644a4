/*
 * Draws a question with two buttons for a toast, and keeps no state of its own. Both buttons come
 * from one list that pairs a translated text with a callback from the props. A press first closes
 * the toast and then reports the choice, so what the answer leads to is left to the caller.
 */
import { useTranslation } from '#locales/useTranslation.ts';
import { deviceDetector } from '#shared/deviceDetector.ts';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { ContinueAsToastButtons, ContinueAsToastContent } from '../Layout/Frames/ContinueAsToastFrame.tsx';
import styles from './OnAir.module.css';

interface ContinueAsSpeakerOrModeratorProps {
  closeToast(): void;
  continueAsSpeaker(): void;
  continueAsModerator(): void;
}

/** Asks a host who is not seen whether that shall stay so. */
export const ContinueAsSpeakerOrModerator = (props: ContinueAsSpeakerOrModeratorProps) => {
  const { closeToast, continueAsSpeaker, continueAsModerator } = props;
  const { t } = useTranslation();
  // The text is also the React key below, so the two translations must differ.
  const choices = [
    { text: t('room.onAir.moderator.toast.speakerButton'), choose: continueAsSpeaker },
    { text: t('room.onAir.moderator.toast.moderatorButton'), choose: continueAsModerator },
  ];
  return (
    <ContinueAsToastContent>
      <div className={styles.question}>
        <FigmaTypography as="h3" size={deviceDetector.isMobileDevice ? 'main-text-bold' : 'h3'}>
          {t('room.onAir.moderator.toast.title')}
        </FigmaTypography>
        <FigmaTypography as="p">{t('room.onAir.moderator.toast.hint')}</FigmaTypography>
      </div>
      <ContinueAsToastButtons>
        {choices.map(({ text, choose }) => (
          <IconButton
            key={text}
            id="in-room-toast-continue"
            data-stats="ui_room_in_room_continue"
            variant="primary"
            size="small"
            text={text}
            onClick={() => {
              // The callback may start work that outlasts the press, such as going on the stage,
              // and nothing here waits for it.
              closeToast();
              choose();
            }}
          />
        ))}
      </ContinueAsToastButtons>
    </ContinueAsToastContent>
  );
};
