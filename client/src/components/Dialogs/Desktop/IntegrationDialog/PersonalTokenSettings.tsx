/*
 * Lists a person's access tokens and lets them create or revoke one. `usePersonalTokens` owns the
 * list, the loading state and the requests, while this component only keeps whether the form is
 * open. A new token's value goes from that hook straight to the notice built by
 * `useNewTokenNotice`, and the list receives the record without it. The shared `isBusy` flag
 * disables the controls of the rows and of the form while a request runs.
 */
import dayjs from 'dayjs';
import { type FormEvent, useState } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import type { PersonalTokenRecord } from '#modules/Api/families/PersonalTokenApi.ts';
import { useConfirmation } from '#ui-kit/components/ConfirmDialog.tsx';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { InfoIconWithTooltip } from '#ui-kit/components/InfoIconWithTooltip.tsx';
import { Loader } from '#ui-kit/components/Loader.tsx';
import { NewInput } from '#ui-kit/components/NewInput.tsx';
import styles from './IntegrationDialog.module.css';
import { SecretField } from './SecretField.tsx';
import { usePersonalTokens } from './usePersonalTokens.ts';

export const PersonalTokenSettings = () => {
  const { t } = useTranslation();
  // The notice is opened inside `create`, before the copying to the clipboard is tried.
  // `NewTokenForm` therefore closes behind the notice, once `create` has resolved.
  const { tokens, state, isBusy, create, revoke } = usePersonalTokens(useNewTokenNotice());
  const [isFormOpen, setFormOpen] = useState(false);

  // The three states exclude each other. The list and the form wait for `done`, so a token can't
  // be created while the first load could still overwrite the list.
  return (
    <section className={styles.section}>
      <div className={styles.title}>
        <FigmaTypography size="main-text-bold">{t('integration.personalToken.title')}</FigmaTypography>
        <InfoIconWithTooltip message={<span className={styles.hint}>{t('integration.personalToken.whatIsIt')}</span>} />
      </div>
      {state === 'pending' && <Loader centered />}
      {state === 'error' && (
        <FigmaTypography color="var(--zk-errorBase)">
          {t('integration.personalToken.failedToFetchTokensError')}
        </FigmaTypography>
      )}
      {state === 'done' && (
        <>
          {tokens.length ? (
            <ul className={styles.tokens}>
              {tokens.map((token) => (
                <Token key={token.id} token={token} isBusy={isBusy} onRevoke={() => void revoke(token.id)} />
              ))}
            </ul>
          ) : (
            <FigmaTypography color="var(--zk-secondaryBase)">
              {t('integration.personalToken.noTokensText')}
            </FigmaTypography>
          )}
          {isFormOpen ? (
            <NewTokenForm isBusy={isBusy} create={create} onClose={() => setFormOpen(false)} />
          ) : (
            <IconButton
              id="get-personal-token"
              size="small"
              text={t('common.create')}
              disabled={isBusy}
              onClick={() => setFormOpen(true)}
            />
          )}
        </>
      )}
    </section>
  );
};

interface TokenProps {
  token: PersonalTokenRecord;
  isBusy: boolean;
  /**
   * Runs only after the person has accepted the confirmation.
   */
  onRevoke(): void;
}

const Token = ({ token: { label, createdAt }, isBusy, onRevoke }: TokenProps) => {
  const { t } = useTranslation();
  const { getConfirmation } = useConfirmation();
  const name = label || t('integration.personalToken.unnamedToken');
  // Only opens the question; the request itself starts in `onAccept`.
  const askToRevoke = () =>
    getConfirmation({
      type: 'warn',
      title: t('integration.personalToken.revokeConfirmTitle'),
      body: t('integration.personalToken.revokeConfirmText', { name }),
      acceptText: t('common.delete'),
      declineText: t('common.cancel'),
      onAccept: onRevoke,
    });

  // The date is formatted in the time zone of the browser. The brackets in the markup enclose the
  // delete link, so the opening one sits at the end of the text before it.
  return (
    <li>
      <div className={`${styles.label} ${label ? '' : styles.unnamed}`} title={label}>
        {name}
      </div>
      <div className={styles.issued}>
        {t('integration.personalToken.issuedAt', { date: dayjs(createdAt).format('YYYY-MM-DD HH:mm:ss') })} (
        <IconButton
          subVariant="link"
          textSize="label-text-medium"
          textColor="var(--zk-errorBase)"
          text={t('common.delete')}
          disabled={isBusy}
          onClick={askToRevoke}
        />
        )
      </div>
    </li>
  );
};

interface NewTokenFormProps {
  isBusy: boolean;
  /**
   * Resolves to false when the request failed or another operation was still running; it isn't
   * expected to reject.
   */
  create(label: string): Promise<boolean>;
  onClose(): void;
}

const NewTokenForm = ({ isBusy, create, onClose }: NewTokenFormProps) => {
  const { t } = useTranslation();
  const [typedLabel, setLabel] = useState('');
  // The input keeps what was typed, and only the trimmed text is checked and sent: `" CI "` goes
  // out as `"CI"`, while three spaces become an empty label and keep the submit button disabled.
  const label = typedLabel.trim();
  const submit = async (event: FormEvent) => {
    // Without this the browser would submit the form itself and load the page anew.
    event.preventDefault();
    // The form closes only on success. After a failure it stays open with the typed label, ready
    // for another try.
    if (label && (await create(label))) onClose();
  };

  return (
    <form className={styles.form} onSubmit={(event) => void submit(event)}>
      <NewInput
        id="personal-token-label"
        // oxlint-disable-next-line jsx-a11y/no-autofocus -- the person has just asked for this form
        autoFocus
        fullWidth
        label={t('integration.personalToken.tokenNameLabel')}
        placeholder={t('integration.personalToken.tokenNamePlaceholder')}
        maxLength={255}
        value={typedLabel}
        disabled={isBusy}
        onChange={(event) => setLabel(event.target.value)}
      />
      <div className={styles.buttons}>
        <IconButton
          id="cancel-personal-token-creation"
          size="small"
          text={t('common.cancel')}
          disabled={isBusy}
          onClick={onClose}
        />
        <IconButton
          id="confirm-personal-token-creation"
          type="submit"
          variant="primary"
          size="small"
          text={t('integration.personalToken.confirmCreateTokenBtn')}
          disabled={isBusy || !label}
        />
      </div>
    </form>
  );
};

/** Stands over whatever page comes next: the token is seen this one time, so only the button closes the notice. */
function useNewTokenNotice() {
  const { t } = useTranslation();
  const { getConfirmation } = useConfirmation();
  // Named so that `onClose` can call it again with the same token.
  return function show(token: string) {
    getConfirmation({
      title: t('integration.personalToken.saveTokenDialogTitle'),
      body: (
        <div className={styles.section}>
          <FigmaTypography color="var(--zk-errorBase)">{t('integration.personalToken.saveTokenTip')}</FigmaTypography>
          <SecretField id="new-personal-token" aria-label={t('integration.personalToken.title')} value={token} />
        </div>
      ),
      acceptText: t('integration.personalToken.tokenSavedApprovalBtn'),
      withoutDecline: true,
      // Nothing is left to do: the service has made the token and its record has been added to the
      // list before the notice opens.
      onAccept() {},
      // Opens the same notice again with the value held by this closure. The list could not bring
      // it back, since `usePersonalTokens` splits the value off before storing the record.
      onClose: () => show(token),
    });
  };
}
