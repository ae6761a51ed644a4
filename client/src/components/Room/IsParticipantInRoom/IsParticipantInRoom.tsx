/*
 * Asks whether the person is still there and shows the seconds that are left. The countdown starts
 * when the component mounts and is given the same close function that the button uses, which sets
 * the timeout in uiStore to 0. Only the button also confirms the activity through the client.
 * Phones and tablets get the sheet from below, other devices the dialog, both with the same
 * content.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useEffectEvent, useState } from 'react';
import { useCountdown } from '#hooks/useCountdown.ts';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { deviceDetector } from '#shared/deviceDetector.ts';
import { getWordEnding } from '#shared/language.ts';
import { logger } from '#modules/Telemetry/logger.ts';
import { Dialog } from '#ui-kit/components/Dialog.tsx';
import { DialogFromBottom } from '#ui-kit/components/DialogFromBottom.tsx';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import styles from './IsParticipantInRoom.module.css';

/** A call that nobody seems to follow ends soon, unless the person says that they are still here. */
export const IsParticipantInRoom = observer(({ isVisible }: { isVisible: boolean }) => {
  const { t } = useTranslation();
  const { participantStore, uiStore } = useStores();
  // Taken once, at the first render: close sets the store's value to 0, and that must not change
  // the length of the countdown or the number on view.
  const [timeout] = useState(uiStore.timeoutForParticipantInRoomDialogInSec);
  const { isMobileDevice } = deviceDetector;

  const close = () => uiStore.setTimeoutForParticipantInRoomDialog(0);
  const { start, remaining } = useCountdown(close, timeout * 1000);
  const startNow = useEffectEvent(start);
  // The effect event keeps start out of the dependencies, so the renders that come with the
  // passing seconds don't start the countdown anew.
  useEffect(() => startNow(), []);

  const stay = () => {
    // Nothing waits for the answer: the dialog closes at once, and a failure is only logged.
    participantStore.client.confirmActivity().catch((error: unknown) => {
      logger.warn('RoomCall: Failed to confirm activity', { case: 'IsParticipantInRoom', error });
    });
    close();
  };

  // The full timeout stands in until the countdown has a value. 1 minute and 5 seconds give 65,
  // and the same whole number picks the word ending.
  const seconds = Math.round(remaining ? remaining.minutes * 60 + remaining.seconds : timeout);
  const content = (
    <div className={styles.content}>
      {/* Read out as soon as it comes. The seconds stay outside, or each of them would be. */}
      <div role="alert">
        <FigmaTypography as="h2" center size={isMobileDevice ? 'h3' : 'h2'} className={styles.text}>
          {t('room.stillHere.title')}
        </FigmaTypography>
      </div>
      <FigmaTypography as="p" center className={styles.text}>
        <strong className={styles.time}>
          {t('room.stillHere.text1')} {seconds} {getWordEnding('secondAccusative', seconds)}
        </strong>
        <br />
        {t('room.stillHere.text2')}
      </FigmaTypography>
      <IconButton
        id="in-room-toast-continue"
        data-stats="ui_room_in_room_continue"
        variant="primary"
        size="large"
        fullWidth={isMobileDevice}
        text={t('common.continue')}
        onClick={stay}
      />
    </div>
  );
  if (isMobileDevice) {
    return (
      <DialogFromBottom isVisible={isVisible} canClose={false}>
        {content}
      </DialogFromBottom>
    );
  }
  return (
    <Dialog isHidden={!isVisible} canClose={false}>
      {content}
    </Dialog>
  );
});
