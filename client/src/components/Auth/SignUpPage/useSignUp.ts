/*
 * Runs the sign-up as one sequence: create the account, sign in, announce it, activate a
 * subscription link, find a space and go to the first page. The order matters, since the space is
 * sought for the signed-in person and the first page depends on that space. A failed creation or
 * sign-in ends the run through onFailure, and the account made so far is remembered for the next
 * try.
 */
import { useRef, useState } from 'react';
import { useNavigate } from 'react-router';
import { pelQuintApiClient } from '#modules/Api/PelQuintApiClient.ts';
import { eventBus } from '#modules/Bus/eventBus.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { isAbsoluteHttpUrl } from '#shared/address.ts';
import { AppEvent } from '#shared/busEvents.ts';
import { CURRENT_ORIGIN, SIGNED_UP_STORAGE_KEY } from '#shared/constants.ts';
import { addDiagnostics } from '#shared/diagnostics.ts';
import { setSessionStorageItem } from '#shared/storage.ts';
import { getQueryParam } from '#shared/urlQueryService.ts';
import { logger } from '#modules/Telemetry/logger.ts';
import { findFirstPage } from './findFirstPage.ts';
import { getInviteOfTarget } from './inviteOfTarget.ts';

interface NewAccount {
  email: string;
  phone: string;
  username: string;
  password: string;
  isEmailSubscriptionEnabled: boolean;
}

/** Makes the account, signs the person in, gives them a place to work and takes them there. */
export function useSignUp(getCaptchaToken: () => Promise<string>) {
  const navigate = useNavigate();
  const { rootStore, userStore, authStore, spaceStore, roomStore } = useStores();
  const { metrics, carrotQuest } = rootStore;
  // Goes back to false only when creation or sign-in fails. After a success it stays true, so the
  // button can't start a second run while the page is being left.
  const [isRunning, setRunning] = useState(false);
  /** Where the sign-in after it failed, the next try only signs in. */
  const made = useRef<Pick<NewAccount, 'email' | 'password'> | null>(null);

  const createAccount = async ({ email, phone, username, password, isEmailSubscriptionEnabled }: NewAccount) => {
    // If the account for this address was made and just the sign-in failed, a retry skips the
    // creation. A different address makes a new account.
    if (made.current?.email !== email) {
      const account = { email, password, phone, username, isEmailSubscriptionEnabled, getCaptchaToken };
      if (!(await userStore.createUser(account)) || userStore.error) return false;
      made.current = { email, password };
    }
    // Set before the sign-in, because SignUpPage looks at this mark as soon as the person counts
    // as a user.
    authStore.setFirstTimeSignIn();
    // Uses the password the account was made with. The field may have been edited since the failed
    // try, but the account still has the earlier one.
    return authStore.signIn(email, made.current.password, getCaptchaToken);
  };

  /** The space of an invite that makes the person its moderator, else one of their own. */
  const findSpace = async (email: string): Promise<string | undefined> => {
    const { inviteId, spaceId: inviteSpaceId } = getInviteOfTarget();
    const invite = await spaceStore.activateSpaceInviteForJustSignedUpUser({ email, inviteId, inviteSpaceId });
    // Creating the default space may yield nothing. The undefined id then gives an empty spaceUrl
    // and '/' as the start page.
    if (!invite.skipInitialSpaceCreation) return (await roomStore.tryCreateDefaultSpace())?.id;
    logger.debug('Skip initial space creation for moderator signed up from invite');
    return invite.spaceId;
  };

  const signUp = async (account: NewAccount, onFailure: () => void) => {
    const { email, isEmailSubscriptionEnabled } = account;
    metrics.marketing.trackUserRegistrationAttempt(email);
    metrics.marketing.reachGoal('signup_button');
    setRunning(true);
    if (!(await createAccount(account))) {
      setRunning(false);
      onFailure();
      return;
    }
    setSessionStorageItem(SIGNED_UP_STORAGE_KEY, '1');
    // Without the password: the bus keeps what was posted last.
    eventBus.post(AppEvent.SignUp, {
      email,
      phone: account.phone,
      username: account.username,
      isEmailSubscriptionEnabled,
    });

    const subscriptionLink = getQueryParam('trf');
    if (subscriptionLink) await pelQuintApiClient.root.activatePlanSubscription(subscriptionLink);
    const spaceId = await findSpace(email);
    addDiagnostics({ spaceId });
    const spaceUrl = spaceId ? `${CURRENT_ORIGIN}/space/${spaceId}` : '';
    carrotQuest.trackUserSignUp({ isEmailSubscriptionEnabled, spaceUrl });
    metrics.marketing.trackUserRegistration(email);

    const { id: userId, accountId } = userStore;
    // Read after findSpace, which is where the invite gets activated; an earlier read would miss
    // the result.
    const page = await findFirstPage({ spaceId, userId, accountId, isInviteActivated: spaceStore.isInviteActivated });
    // The router handles paths of this site only, so a whole address needs location.replace. Both
    // ways replace the history entry, so Back does not return to the form.
    if (isAbsoluteHttpUrl(page)) location.replace(page);
    else void navigate(page, { replace: true });
  };

  return { isRunning, signUp };
}
