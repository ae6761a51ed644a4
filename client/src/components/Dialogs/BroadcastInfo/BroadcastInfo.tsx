/*
 * Shows the link and the key of the room's broadcast in two read-only fields made for copying.
 * Before the broadcast is created the dialog has another title and an explanation above the
 * fields, which are there in both states. Closing only clears a flag in the broadcast store;
 * whoever renders the dialog has to take it away.
 */
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { Dialog } from '#ui-kit/components/Dialog.tsx';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { InputCopyText } from '#ui-kit/components/InputCopyText.tsx';
import styles from './BroadcastInfo.module.css';

/** The address and the key that the participant's streaming software needs. */
export const BroadcastInfo = observer(() => {
  const { t } = useTranslation();
  const { broadcast } = useStores().roomStore;
  // Read during the observer's render, so an open dialog follows the store when the broadcast gets
  // created. A link or key that is still missing reaches its field as an empty string.
  const { isBroadcastCreated, rtmpLink, streamKey } = broadcast;
  return (
    <Dialog
      title={t(isBroadcastCreated ? 'room.demo.broadcastInfoTitle' : 'room.demo.broadcastDlgTitle')}
      onClose={() => broadcast.setIsBroadcastInfoDlgVisible(false)}
    >
      <div className={styles.content}>
        {!isBroadcastCreated && (
          <FigmaTypography as="div">
            {t('room.demo.broadcastDlgText')}
            <br />
            {t('room.demo.broadcastDlgText2')}
          </FigmaTypography>
        )}
        <InputCopyText
          id="broadcast-link"
          data-stats="ui_room_broadcast_copy_link"
          fullWidth
          readOnly
          label={t('common.link')}
          value={rtmpLink ?? ''}
          buttonHint={t('common.copyLink')}
        />
        <InputCopyText
          id="broadcast-key"
          data-stats="ui_room_broadcast_copy_key"
          fullWidth
          readOnly
          type="password"
          autoComplete="off"
          label={t('common.key')}
          value={streamKey ?? ''}
          buttonHint={t('room.demo.broadcastCopyKey')}
        />
      </div>
    </Dialog>
  );
});
