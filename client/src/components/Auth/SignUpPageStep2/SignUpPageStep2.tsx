/*
 * Decides from the profile whether questions are still needed, asks them on one or two pages and
 * saves the answers in a single update. Nothing navigates after a save: the observer sees the
 * changed profile in userStore and renders the way on. Between the two pages, the first answers
 * live in component state only, so leaving early saves none of them.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { AccountType } from '#shared/accounts.ts';
import { getRedirectTarget } from '#shared/address.ts';
import { isChangedIgnoringCase } from '#shared/names.ts';
import { logger } from '#modules/Telemetry/logger.ts';
import type { UserProfile } from '#modules/User/UserStore.ts';
import { FullPageLoader } from '#ui-kit/components/FullPageLoader.tsx';
import { WayOn } from '../GuestOnly.tsx';
import { UnknownFormError } from '../AuthForm/FormError.tsx';
import { AuthPage } from '../AuthPage/AuthPage.tsx';
import { type ActivityValues, SignUpFormStep2ActivityType } from './SignUpFormStep2ActivityType.tsx';
import { SignUpFormStep2UserInfo, type UserInfoValues } from './SignUpFormStep2UserInfo.tsx';

/** Asks those whose account is still named after their e-mail address for a name, and what they are here for. */
const SignUpPageStep2 = observer(() => {
  const { userStore } = useStores();
  const { isUserInfoFetched, userInfo } = userStore;
  // Has to come before the check of userInfo: until the fetch is over, a missing profile says
  // nothing, and the person would be sent on too early.
  if (!isUserInfoFetched) return <FullPageLoader />;
  // Also how the page ends: the answers bring a name. Whose profile can't be had is not kept here.
  if (!userInfo || isChangedIgnoringCase(userInfo.username, userInfo.email))
    return <WayOn getTarget={getRedirectTarget} />;
  return <Questions userEmail={userInfo.email ?? ''} />;
});

export default SignUpPageStep2;

/**
 * The first page's answers in the form in which they are saved, with the purpose reduced from a
 * list option to its plain value.
 */
type Person = Pick<UserProfile, 'username'> & { targetUse: AccountType };

const Questions = ({ userEmail }: { userEmail: string }) => {
  const { t } = useTranslation();
  const { userStore } = useStores();
  /** Those who will hold meetings of their own have a second page. */
  const [person, setPerson] = useState<Person | null>(null);
  // One flag serves both pages, as only one of them is shown at a time.
  const [hasFailed, setFailed] = useState(false);

  // Clears the old error before each try. After a failure the current form stays with its answers,
  // so they can be sent again.
  const save = async (answers: UserProfile) => {
    setFailed(false);
    const { error } = await userStore.updateUser(answers);
    if (!error) return;
    logger.error('SignUp: Failed to update user', { error, case: 'SignUpStep2Page::updateUser' });
    setFailed(true);
  };

  const takeUserInfo = async ({ username, targetUse }: UserInfoValues) => {
    // The form's required rule already stops null; this check tells the type system so.
    if (!targetUse) return;
    const answers = { username: username.trim(), targetUse: targetUse.value };
    // A participant has no second page, so the answers are saved at once. For the other purposes,
    // setting person swaps the form, and its answers are saved together with these.
    if (answers.targetUse === AccountType.Participant) await save(answers);
    else setPerson(answers);
  };

  const error = hasFailed && <UnknownFormError />;
  return (
    <AuthPage
      title={t(person ? 'auth.pageTitle.signUpStep2ActivityType' : 'auth.pageTitle.signUpStep2UserInfo')}
      data-testid="sign-up-step-2-page"
    >
      {person ? (
        <SignUpFormStep2ActivityType
          error={error}
          onSubmit={(activities) => save({ ...person, ...describeActivities(activities) })}
        />
      ) : (
        <SignUpFormStep2UserInfo userEmail={userEmail} error={error} onSubmit={takeUserInfo} />
      )}
    </AuthPage>
  );
};

/**
 * Leaves out the keys of answers not given, as spreading false adds nothing. With only the custom
 * box ticked and 'Lessons' typed, the result is { customActivityType: 'Lessons' }; a text whose
 * box was unticked again is dropped.
 */
function describeActivities({ activityTypes, customActivityChecked, customActivityType }: ActivityValues) {
  return {
    ...(activityTypes.length > 0 && { activityTypes }),
    ...(customActivityChecked && { customActivityType }),
  };
}
