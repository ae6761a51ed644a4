/*
 * Covers the room with a card that holds one start button when somebody joins without the form.
 * AutoJoin decides whether the card is due and which shape it takes, by isCompact. Both shapes
 * show the title from uiStore and share StartButton, which hands the press to startClick of the
 * join.
 */
import Info from 'lucide-react/icons/info';
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { Dialog } from '#ui-kit/components/Dialog.tsx';
import { Divider } from '#ui-kit/components/Divider.tsx';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { Portal } from '#ui-kit/components/Portal.tsx';
import { ZIndex } from '#ui-kit/constants.ts';
import { wholeWords } from '#ui-kit/wholeWords.ts';
import type { RoomJoin } from '../../useRoomJoin.ts';
import styles from './AutoJoin.module.css';

/**
 * The cards get just these two fields, not the whole join.
 */
type StartProps = Pick<RoomJoin, 'startClick' | 'isStartButtonReady'>;

/** The one press that a join without the form asks for: after it the browser lets the page play sound. */
export const AutoJoin = observer((join: RoomJoin) => {
  const { isCompact } = useStores().uiStore;
  // All three conditions are needed: the join is automatic, the user's data is ready, and the
  // button hasn't been pressed yet. After the press this returns null and the card goes.
  if (!join.isAutoJoin || !join.isUserDataReady || join.isStartButtonClicked) return null;
  const { startClick, isStartButtonReady } = join;
  const Card = isCompact ? AutoJoinMobile : AutoJoinDesktop;
  return <Card startClick={startClick} isStartButtonReady={isStartButtonReady} />;
});

/**
 * The cover and the card are siblings in the portal, each with its own z-index. The cover has no
 * handler, so a press beside the card starts nothing. useStores inside the markup is still a hook
 * and must stay unconditional.
 */
const AutoJoinMobile = observer((start: StartProps) => (
  <Portal>
    <div className={styles.cover} style={{ zIndex: ZIndex.OVERLAY }} />
    <div className={styles.card} style={{ zIndex: ZIndex.DIALOG }}>
      <Icon of={Info} className={styles.icon} />
      <div className={styles.content}>
        <FigmaTypography size="main-text-bold" multilineWithEllipsis={2} style={wholeWords}>
          {useStores().uiStore.htmlTitle}
        </FigmaTypography>
        <StartButton {...start} />
      </div>
    </div>
  </Portal>
));

/**
 * The close button and the click outside are both turned off, because the join waits for the press
 * on the start button.
 */
const AutoJoinDesktop = observer((start: StartProps) => (
  <Dialog fixedPosition hideCloseButton isUseClickOutsideDisabled>
    <div className={styles.column}>
      <FigmaTypography size="h2" multilineWithEllipsis={4} style={wholeWords} className={styles.name}>
        {useStores().uiStore.htmlTitle}
      </FigmaTypography>
      <Divider />
      <StartButton {...start} />
    </div>
  </Dialog>
));

/**
 * Reads nothing but its props, so it needs no observer: the cards around it are drawn again when
 * the readiness changes.
 */
const StartButton = ({ startClick, isStartButtonReady }: StartProps) => {
  const { t } = useTranslation();
  return (
    <IconButton
      id="start-conference"
      variant="primary"
      fullWidth
      disabled={!isStartButtonReady}
      text={t('common.startConference')}
      onClick={startClick}
    />
  );
};
