/*
 * Sends the `confirm` token of the address to userStore when the page mounts, and lets the answer
 * decide between a redirect page and an error page. Without a token it shows the error page and
 * asks the store for nothing.
 */
import { useEffect, useState } from 'react';
import { useSearchParams } from 'react-router';
import { useTranslation } from '#locales/useTranslation.ts';
import { ErrorCode } from '#modules/Api/errorCodes.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { RedirectPage } from '../../PageLayout/RedirectPage/RedirectPage.tsx';

/** Where the letter about a new e-mail address leads. */
export default function ChangeEmailConfirm() {
  const { t } = useTranslation();
  const { userStore, uiStore } = useStores();
  const confirmationToken = useSearchParams()[0].get('confirm');
  const [isChanged, setChanged] = useState(false);

  useEffect(() => {
    if (!confirmationToken) return uiStore.showErrorPage(ErrorCode.CONFIRMATION_TOKEN_INVALID);
    void userStore.finishUpdateUserEmail(confirmationToken).then(() => {
      // A refusal is read from the store's field and not from the promise, so the field is looked
      // at only after the call has finished.
      const { emailUpdatingError } = userStore;
      if (emailUpdatingError) uiStore.showErrorPage(emailUpdatingError);
      else setChanged(true);
    });
  }, [userStore, uiStore, confirmationToken]);

  return <RedirectPage waiting={!isChanged} title={t('userProfile.emailChanged')} />;
}
