/*
 * Shows the OAuth2 client of a space and lets a person create it or replace it. The state lives in
 * the shared `oauth2ClientStore`: the effect loads it, the buttons call it, and the observer
 * redraws from it.
 */
import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { showErrorToast } from '#ui-kit/toasts.tsx';
import styles from './IntegrationDialog.module.css';
import { HIDDEN_SECRET, SecretField } from './SecretField.tsx';

const onFailure = (error: string) => void showErrorToast(error);

export const Oauth2ClientSettings = observer(({ spaceId }: { spaceId: string }) => {
  const { t } = useTranslation();
  const { oauth2ClientStore } = useStores();
  const { clientId, clientSecret, isExists, isBusy } = oauth2ClientStore;

  useEffect(() => {
    void oauth2ClientStore.get(spaceId, onFailure);
    // The store is shared through the context, so without this the client of one space could still
    // be on show while the next one loads. React runs the cleanup before the effect for a new
    // `spaceId`.
    return () => oauth2ClientStore.reset();
  }, [oauth2ClientStore, spaceId]);

  const create = async () => {
    // Asks the store and not the `isExists` of the render: during `refresh` that captured value is
    // still true from before the deletion. If the store still reports a client after `delete`, no
    // second one is requested.
    if (!oauth2ClientStore.isExists) await oauth2ClientStore.create(spaceId, onFailure);
  };
  /** The whole client is replaced: its id changes too. */
  const refresh = async () => {
    if (!isExists) return;
    await oauth2ClientStore.delete(spaceId, onFailure);
    await create();
  };

  return (
    <section className={styles.section}>
      <SecretField
        id="client-id"
        label="Client ID"
        value={clientId ?? ''}
        asideControls={
          !clientId && (
            <IconButton
              id="save-username"
              size="small"
              text={t('common.get')}
              disabled={isBusy}
              onClick={() => void create()}
            />
          )
        }
      />
      <SecretField
        id="client-secret"
        label="Client secret"
        value={clientSecret ?? ''}
        placeholder={clientId && HIDDEN_SECRET}
        asideControls={
          <IconButton
            id="refresh-secret"
            size="small"
            text={t('common.refresh')}
            disabled={isBusy || !isExists}
            onClick={() => void refresh()}
          />
        }
      />
    </section>
  );
});
