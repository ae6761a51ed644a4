/*
 * Draws the main page of the profile: avatar, name and plan badge on top, then the name form, the
 * e-mail and password rows and the plan panel. The edited name and its saving belong to the parent
 * and come in through props, while the plan comes from useShownPlan, which starts the requests and
 * reads their results back from the observable stores. Because the component is an observer, it is
 * drawn again when those stores change. The e-mail and password rows edit nothing themselves:
 * their buttons set the next page in uiStore. People without an account see just the avatar, the
 * name parts and the language button.
 */
import { observer } from 'mobx-react-lite';
import { type ChangeEvent, type FormEvent, useEffect, useEffectEvent, useState } from 'react';
import { useRedirectToPlansPage } from '#hooks/useRedirectToPlansPage.ts';
import { useTranslation } from '#locales/useTranslation.ts';
import { isPlanOver } from '#modules/Payment/planSale.ts';
import { getPlanName } from '#modules/Payment/getPlanName.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { toUnicodeEmail } from '#shared/unicodeEmail.ts';
import { ProfileDialogState } from '#modules/Ui/DialogState.ts';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { LoaderIcon } from '#ui-kit/components/Loader.tsx';
import { NewInput } from '#ui-kit/components/NewInput.tsx';
import { showErrorToast } from '#ui-kit/toasts.tsx';
import { NotWhiteLabelIFrame } from '../Common/Visibility/Visibility.tsx';
import { ChangeLanguageDropDownButton } from './ChangeLanguageDropDownButton.tsx';
import { isNameLongEnough } from './useEditedName.ts';
import { UserAvatarWithUploader } from './UserAvatarWithUploader.tsx';
import styles from './UserProfileMain.module.css';

interface UserProfileMainProps {
  userName: string;
  /**
   * Gets the whole change event, not the text, so whoever holds the name has to read the value
   * from the event.
   */
  handleUserNameChange(event: ChangeEvent<HTMLInputElement>): void;
  handleUserNameOnSave(): void;
}

export const UserProfileMain = observer(
  ({ userName, handleUserNameChange, handleUserNameOnSave }: UserProfileMainProps) => {
    const { t } = useTranslation();
    const { authStore, userStore, roomStore } = useStores();
    const { isUser } = authStore;
    // Called for guests too, since a hook has to run on every render. Its effect asks for nothing
    // while isUser is false, and the parts that show the plan are behind isUser as well.
    const plan = useShownPlan();
    // The link has given the person their name.
    const canRename = !roomStore.accessLinks.roomAccessLink;
    // A short name marks the field as wrong and turns off saving, but the field itself stays
    // editable so that the name can be completed. Only a missing right to rename disables both.
    const isLongEnough = isNameLongEnough(userName);
    const saveName = (event: FormEvent) => {
      // Without this the browser would submit the form itself and load the page anew, which would
      // end a running call.
      event.preventDefault();
      handleUserNameOnSave();
    };

    // The plan panel has three looks: the plan's name with its end, the error text in place of the
    // name, or a loader while there is neither. The button for changing the plan needs a name, so
    // it is off both while loading and after a failure.
    return (
      <div className={styles.main}>
        <div className={styles.header}>
          <UserAvatarWithUploader userName={userName} />
          <div className={styles.person}>
            <FigmaTypography size="main-text-bold" className={styles.name}>
              {userName}
            </FigmaTypography>
            <NotWhiteLabelIFrame>
              <div className={styles.badge}>
                {isUser && plan.name && (
                  <IconButton
                    size="tiny"
                    text={plan.name}
                    textSize="label-text-bold"
                    onClick={plan.open}
                    data-stats="ui_profile_current_plan"
                  />
                )}
              </div>
            </NotWhiteLabelIFrame>
          </div>
          <ChangeLanguageDropDownButton />
        </div>

        <div className={styles.panel}>
          <form onSubmit={saveName}>
            <NewInput
              id="user-name"
              variant="large"
              fullWidth
              label={t('common.displayName')}
              value={userName}
              onChange={handleUserNameChange}
              disabled={!canRename}
              error={isLongEnough ? undefined : t('errors.tooShortName')}
              state={isLongEnough ? undefined : 'error'}
              endInputElement={
                <IconButton
                  type="submit"
                  id="save-username"
                  size="small"
                  text={t('common.save')}
                  disabled={!canRename || !isLongEnough}
                  data-stats="ui_profile_change_name"
                />
              }
            />
          </form>
          {isUser && (
            <NotWhiteLabelIFrame>
              <ReadOnlyField
                id="email"
                label={t('common.email')}
                value={toUnicodeEmail(userStore.email ?? '')}
                next={ProfileDialogState.CHANGE_EMAIL}
              />
              <ReadOnlyField
                id="password"
                type="password"
                label={t('common.password')}
                // Anything: nobody knows the real one.
                value="password"
                next={ProfileDialogState.CHANGE_PASSWORD}
              />
            </NotWhiteLabelIFrame>
          )}
        </div>

        {isUser && (
          <NotWhiteLabelIFrame>
            <div className={`${styles.panel} ${styles.plan}`}>
              {plan.name || plan.error ? (
                <div className={styles.planText}>
                  <FigmaTypography size="main-text-bold">
                    {t('payment.plan')}: {plan.error || plan.name}
                  </FigmaTypography>
                  <FigmaTypography size="label-text-medium" color="var(--zk-secondaryBase)">
                    {plan.end}
                  </FigmaTypography>
                </div>
              ) : (
                <LoaderIcon />
              )}
              <IconButton
                id="change-plan"
                text={t('payment.changePlan')}
                disabled={!plan.name}
                onClick={plan.open}
                data-stats="ui_profile_change_plan"
              />
            </div>
          </NotWhiteLabelIFrame>
        )}
      </div>
    );
  },
);

/**
 * The id is more than a DOM id: ReadOnlyField builds the ids of the input and the button and the
 * statistics name from it.
 */
interface ReadOnlyFieldProps {
  id: 'email' | 'password';
  /**
   * Left out for the e-mail, so NewInput gets no type there; the password row passes "password" to
   * have its text masked.
   */
  type?: string;
  label: string;
  value: string;
  /** The page on which it is changed. */
  next: ProfileDialogState;
}

/**
 * Takes id and next out first, so that fieldProps carries just type, label and value into
 * NewInput. With the id "email" the input becomes "user-email", the button "change-email" and the
 * statistics name "ui_profile_change_email".
 */
const ReadOnlyField = ({ id, next, ...fieldProps }: ReadOnlyFieldProps) => {
  const { t } = useTranslation();
  const { uiStore } = useStores();
  return (
    <NewInput
      {...fieldProps}
      id={`user-${id}`}
      variant="large"
      fullWidth
      readOnly
      autoComplete="off"
      endInputElement={
        <IconButton
          id={`change-${id}`}
          size="small"
          text={t('common.change')}
          onClick={() => uiStore.setUserProfileDialogState(next)}
          data-stats={`ui_profile_change_${id}`}
        />
      }
    />
  );
};

/** The person's plan, asked for anew whenever the profile is opened. */
function useShownPlan() {
  const { t } = useTranslation();
  const { authStore, userStore, paymentStore, uiStore } = useStores();
  const { redirectToPlansPage } = useRedirectToPlansPage();
  // Kept here because the failure is known only from the result of loadUserPlan. Each finished
  // load sets it again, so a later success clears an earlier error.
  const [hasFailed, setFailed] = useState(false);
  const { isUser } = authStore;

  // An effect event sees the current t and userStore without being a dependency, so a change of
  // language doesn't repeat the requests. The id is the sign of success: a toast appears if there
  // is still none after the fetch, while an id held from before keeps a failed refresh quiet.
  const tellFailure = useEffectEvent(() => {
    if (!userStore.id) showErrorToast(t('errors.somethingWentWrong'));
  });
  // Both requests start at once and neither waits for the other, so the plan's name may appear
  // before its end date or after it. If isUser becomes true while the profile is open, the effect
  // runs again and loads then.
  useEffect(() => {
    if (!isUser) return;
    void userStore.fetchUserInfo().then(() => tellFailure());
    void paymentStore.loadUserPlan().then(({ error }) => setFailed(Boolean(error)));
  }, [isUser, userStore, paymentStore]);

  const { userPlan } = paymentStore;
  const { id, isSubscriptionActive, subscriptionEndsAt } = userStore;
  // An end date counts only for an active subscription or a plan that is over. In other cases a
  // date in the store is passed over and the plan is shown as lifetime.
  const hasEnd = isSubscriptionActive || isPlanOver(userStore, userPlan);
  // Gives a Date or something falsy. A Date object is always truthy, so the choice below asks only
  // whether there is a date to show.
  const endOfSubscription = hasEnd && subscriptionEndsAt && new Date(subscriptionEndsAt);
  // The name and the error exclude each other: after a failure the name is undefined even if the
  // store still holds a plan, which also hides the badge. The lifetime text waits for the user's
  // id, so it isn't claimed before the user info is there.
  return {
    name: hasFailed ? undefined : getPlanName(userPlan),
    error: hasFailed ? t('payment.fetchPlansFail') : undefined,
    end: endOfSubscription
      ? t('common.until', { endOfSubscription: endOfSubscription.toLocaleDateString() })
      : id && t('payment.lifetime'),
    // Shared by the badge and the button of the plan panel. The profile is closed before the
    // redirect begins.
    open() {
      uiStore.closeUserProfile();
      redirectToPlansPage(true);
    },
  };
}
