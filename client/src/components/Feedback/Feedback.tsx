import { observer } from 'mobx-react-lite';
import { useEffect, useEffectEvent } from 'react';
import { useLocation } from 'react-router';
import { useTranslation } from '../../locales/useTranslation.ts';
import { useStores } from '../../modules/Root/StoresContext.ts';
import { Dialog } from '../../ui-kit/components/Dialog.tsx';
import { FigmaTypography } from '../../ui-kit/components/FigmaTypography.tsx';
import { IconButton } from '../../ui-kit/components/IconButton.tsx';
import { PageLayout } from '../PageLayout/PageLayout.tsx';
import { isWhiteLabelIframe } from '../Visibility/Visibility.tsx';
import styles from './Feedback.module.css';
import type { EndedCall } from './chooseExit.ts';
import { useEndCallExits } from './useEndCallExits.ts';

/** Says that the call is over and takes the person back to it or on. */
export const Feedback = observer(() => {
  const { t } = useTranslation();
  const { uiStore } = useStores();
  const call = useLocation().state as EndedCall | null;
  const { exit, goToThanks, returnToMeeting } = useEndCallExits(call);
  const isSkipped = !call || isWhiteLabelIframe();

  const skip = useEffectEvent(() => (call ? goToThanks() : exit()));
  useEffect(() => {
    if (isSkipped) skip();
  }, [isSkipped]);

  if (isSkipped) return null;
  return (
    <PageLayout spaceId={call.spaceId} withBackground>
      <Dialog
        title=" "
        isUseClickOutsideDisabled
        noBackCover={!uiStore.isMobileDeviceOrCompactView}
        style={{ width: 400 }}
        onClose={exit}
      >
        <div className={styles.content}>
          <FigmaTypography as="p" center size="main-text-medium" className={styles.text}>
            {t('thanksPage.commonThanks')}
          </FigmaTypography>
          <IconButton
            id="feedback-return"
            data-stats="ui_room_feedback_return"
            subVariant="link"
            text={t('feedback.returnToMeeting')}
            onClick={returnToMeeting}
          />
        </div>
      </Dialog>
    </PageLayout>
  );
});
