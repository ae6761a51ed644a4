import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { Dialog, DialogCloseReason } from '#ui-kit/components/Dialog.tsx';
import styles from './IntegrationDialog.module.css';
import { Oauth2ClientSettings } from './Oauth2ClientSettings.tsx';
import { PersonalTokenSettings } from './PersonalTokenSettings.tsx';
import { WebHookSettings } from './WebHookSettings.tsx';

/** With what outside systems reach the service for a person, and for the space of its owner. */
const IntegrationDialog = observer(({ onClose }: { onClose(): void }) => {
  const { t } = useTranslation();
  const { paymentStore, spaceStore } = useStores();
  const { space, isSpaceOwner } = spaceStore;
  const hasSpaceSettings = paymentStore.currentPlan?.features.apiAccess && space?.isSubscriptionActive && isSpaceOwner;

  return (
    <Dialog
      title={t('common.integration')}
      fixedPosition
      // A secret is shown once: a slip beside the dialog must not take it away.
      isUseClickOutsideDisabled
      onClose={(reason) => reason === DialogCloseReason.CloseButton && onClose()}
    >
      <div className={styles.sections}>
        <PersonalTokenSettings />
        {hasSpaceSettings && (
          <>
            <Oauth2ClientSettings key={`client ${space.id}`} spaceId={space.id} />
            <WebHookSettings key={`webhook ${space.id}`} spaceId={space.id} />
          </>
        )}
      </div>
    </Dialog>
  );
});
export default IntegrationDialog;
