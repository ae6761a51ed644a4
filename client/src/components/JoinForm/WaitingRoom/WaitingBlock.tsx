/*
 * Draws what a person sees while the request to join is open: a loader, a title and a hint, or
 * just the title of the refusal once it is denied. The component observes the approval status in
 * the room store, so a change there redraws it without props from the parent. The text sits in an
 * alert region, which screen readers announce.
 */
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { JoinApprovalStatus } from '#shared/rooms.ts';
import { Divider } from '#ui-kit/components/Divider.tsx';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { LoaderIcon } from '#ui-kit/components/Loader.tsx';
import styles from './WaitingRoom.module.css';

/** For somebody who waits to be let in, and for whom a moderator has turned away. */
export const WaitingBlock = observer(() => {
  const { t } = useTranslation();
  const { roomStore, uiStore } = useStores();
  const { isCompact } = uiStore;
  // A status other than Denied, or none yet, counts as still waiting, so the loader and the
  // subtitle stay until a refusal is recorded.
  const isRejected = roomStore.waitingRoom.joinApproval === JoinApprovalStatus.Denied;
  return (
    <>
      <Divider />
      <div className={styles.waiting} role="alert">
        <FigmaTypography as="h2" size={isCompact ? 'main-text-bold' : 'h2'} className={styles.title}>
          {!isRejected && <LoaderIcon size={isCompact ? 20 : 24} />}
          {t(isRejected ? 'waitingRoom.requestRejected' : 'join.waitingBlock.title')}
        </FigmaTypography>
        {!isRejected && (
          <FigmaTypography className={styles.subTitle}>
            {t(isCompact ? 'join.waitingBlock.subTitleCompact' : 'join.waitingBlock.subTitle')}
          </FigmaTypography>
        )}
      </div>
    </>
  );
});
