/*
 * Frames a step before the call with the page title, the header and the content it is given.
 * Nothing is drawn until the store has a room. The props become style classes, apart from the
 * width, which goes to the stylesheet as a variable. A visible waiting room changes both the
 * header and the height.
 */
import { clsx } from 'clsx';
import { observer } from 'mobx-react-lite';
import { type CSSProperties, type ReactNode, useEffect } from 'react';
import { useReloadTracker } from '#hooks/useReloadTracker.ts';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { PageTitle } from '../../../PageLayout/PageTitle/PageTitle.tsx';
import { BackButton } from './BackButton.tsx';
import { PreJoinParticipantList } from './PreJoinParticipantList/PreJoinParticipantList.tsx';
import styles from './Step.module.css';

interface StepProps {
  width?: number;
  /** Room for two columns. */
  dynamicWidth?: boolean;
  /** As high as the window allows, for the picture of the camera. */
  dynamicHeight?: boolean;
  /**
   * Bears only on the height of a tall card; the footer itself is not drawn here.
   */
  isFooterVisible: boolean;
  isFooterUnderJoinButton: boolean;
  isWaitingRoomVisible?: boolean;
  children: ReactNode;
}

/** The card on the page before a call: the way back, the name of the room and who is there. */
export const Step = observer((props: StepProps) => {
  const { width = 920, dynamicWidth = false, dynamicHeight = false, isWaitingRoomVisible = false, children } = props;
  const { isFooterVisible, isFooterUnderJoinButton } = props;
  const { t } = useTranslation();
  const { roomStore, uiStore } = useStores();
  useReloadTracker('selectDevices');
  // The effect does nothing on mount. Its cleanup clears the flag in the store, which would
  // otherwise outlive the step and leave the dialog marked as open.
  useEffect(() => () => uiStore.setIsVideoEffectsDialogOpen(false), [uiStore]);
  const { room, isWebinar } = roomStore;
  // Has to stay below the hooks, whose order must be the same with and without a room.
  if (!room) return null;
  const name = uiStore.htmlTitle;

  const isTall = dynamicHeight && !isWaitingRoomVisible;
  // clsx skips false entries, so a card that is not tall gets neither of the two footer classes.
  const look = [
    styles.card,
    uiStore.isMobileDeviceOrCompactView && styles.compact,
    isTall && styles.tall,
    isTall && isFooterVisible && (isFooterUnderJoinButton ? styles.full : styles.aboveFooter),
  ];
  // dynamicWidth wins over width: 600 together with dynamicWidth still gives 1216px. The list of
  // participants is mounted only outside webinars and the waiting room, and since it polls while
  // mounted, leaving it out also ends the polling.
  return (
    <section className={clsx(look)} style={{ '--card-width': `${dynamicWidth ? 1216 : width}px` } as CSSProperties}>
      <PageTitle title={t('join.step4.joinTitle', { name })} />
      <header className={styles.header}>
        <BackButton isWaitingRoomVisible={isWaitingRoomVisible} />
        <FigmaTypography as="h1" size="h2" className={styles.name} title={name}>
          {name}
        </FigmaTypography>
        {!isWebinar && !isWaitingRoomVisible && <PreJoinParticipantList />}
      </header>
      {children}
    </section>
  );
});
