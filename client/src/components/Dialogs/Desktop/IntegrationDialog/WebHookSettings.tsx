/*
 * Edits the webhook of a space: its address, its secret and whether it exists at all.
 * `webHookStore` holds everything, including the address while it is being typed, and the
 * component only draws it and passes on clicks. The effect loads the webhook first, and the field
 * is disabled whenever the store is busy.
 */
import Trash2 from 'lucide-react/icons/trash-2';
import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { NewInput } from '#ui-kit/components/NewInput.tsx';
import { showErrorToast } from '#ui-kit/toasts.tsx';
import styles from './IntegrationDialog.module.css';
import { HIDDEN_SECRET, SecretField } from './SecretField.tsx';

const onFailure = (error: string) => void showErrorToast(error);

export const WebHookSettings = observer(({ spaceId }: { spaceId: string }) => {
  const { t } = useTranslation();
  const { webHookStore } = useStores();
  // The defaults keep the inputs controlled while the store has no values: React would treat an
  // undefined `value` as an uncontrolled input.
  const { url = '', secret = '', isExists, isBusy } = webHookStore;

  useEffect(() => {
    void webHookStore.get(spaceId, onFailure);
    // Clears the shared store on unmount and before another space is loaded, so a typed address or
    // a secret isn't carried over.
    return () => webHookStore.reset();
  }, [webHookStore, spaceId]);

  // Neither call passes the address, because each change of the field has already put it in the
  // store. Saving an existing webhook updates it; otherwise it is created.
  const save = () => (isExists ? webHookStore.update(spaceId, onFailure) : webHookStore.create(spaceId, onFailure));
  // Deleting and refreshing the secret need an existing webhook, while saving needs only a
  // non-empty address. The secret is taken from the store only while the webhook exists.
  return (
    <section className={styles.section}>
      <NewInput
        id="webhook-url"
        fullWidth
        label="WebHook URL"
        type="url"
        value={url}
        disabled={isBusy}
        onChange={(event) => webHookStore.setWebHookUrl(event.target.value)}
        asideControls={
          <>
            {isExists && (
              <IconButton
                id="deleteWebhook"
                variant="red"
                size="small"
                icon={<Icon of={Trash2} />}
                aria-label={t('common.delete')}
                disabled={isBusy}
                onClick={() => void webHookStore.delete(spaceId, onFailure)}
              />
            )}
            <IconButton
              id="saveWebhook"
              size="small"
              text={t('common.save')}
              disabled={isBusy || !url}
              onClick={() => void save()}
            />
          </>
        }
      />
      <SecretField
        id="webhook-secret"
        label="WebHook secret"
        value={isExists ? secret : ''}
        placeholder={url && HIDDEN_SECRET}
        asideControls={
          <IconButton
            id="refreshWebhookSecret"
            size="small"
            text={t('common.refresh')}
            disabled={isBusy || !isExists}
            onClick={() => void webHookStore.refreshSecret(spaceId, onFailure)}
          />
        }
      />
    </section>
  );
});
