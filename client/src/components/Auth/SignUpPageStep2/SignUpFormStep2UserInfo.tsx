/*
 * Asks for a name and the purpose of the account, and hands both to the parent on submit. The
 * button waits until both fields pass their rules. The referral code appears between the fields
 * and the button but saves itself, so it is no part of the submitted values and does not affect
 * their validity.
 */
import Laptop from 'lucide-react/icons/laptop';
import User from 'lucide-react/icons/user';
import Users from 'lucide-react/icons/users';
import type { ReactNode } from 'react';
import { Controller, useForm } from 'react-hook-form';
import { useTranslation } from '#locales/useTranslation.ts';
import { getBrandConfig } from '#modules/Branding/getBrandConfig.ts';
import { AccountType } from '#shared/accounts.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { Select } from '#ui-kit/components/Select.tsx';
import type { SelectOption } from '#ui-kit/components/SelectOptions.tsx';
import { getAccountNameRules } from '../AuthForm/accountRules.ts';
import { FormInput } from '../AuthForm/FormInput.tsx';
import { VortaxelOnly } from '../../Common/Visibility/brands.tsx';
import { ReferralCode } from './ReferralCode.tsx';
import styles from './SignUpPageStep2.module.css';

export interface UserInfoValues {
  username: string;
  /**
   * Null until something is chosen. The whole option is stored, label and icon included, so the
   * parent takes just its value.
   */
  targetUse: (SelectOption & { value: AccountType }) | null;
}

interface SignUpFormStep2UserInfoProps {
  /**
   * Used only by the rules for the name, which get it through a function.
   */
  userEmail: string;
  /** Above the button. */
  error: ReactNode;
  onSubmit(values: UserInfoValues): Promise<void>;
}

/**
 * In the order in which the list shows them.
 */
const purposes = [
  { value: AccountType.Participant, text: 'auth.participant', icon: User },
  { value: AccountType.Personal, text: 'auth.personal', icon: Users },
  { value: AccountType.Company, text: 'auth.company', icon: Laptop },
] as const;

/**
 * FormInput takes the form itself, while Select needs its value and handlers passed in, hence the
 * Controller. Its required rule rejects the initial null, so a purpose has to be picked before the
 * form can be sent.
 */
export const SignUpFormStep2UserInfo = ({ userEmail, error, onSubmit }: SignUpFormStep2UserInfoProps) => {
  const { t } = useTranslation();
  // The name starts empty and not with the current one, since people see this form while their
  // account is still named after their address.
  const form = useForm<UserInfoValues>({ mode: 'all', defaultValues: { username: '', targetUse: null } });
  // isSubmitting lasts as long as the parent's promise, so the button shows progress while a save
  // runs.
  const { isValid, isSubmitting } = form.formState;
  // Built anew at each render, so the labels follow the language. The stored option is therefore
  // not the same object as the one in the list, and the selected one is found by comparing values.
  const options = purposes.map(({ value, text, icon }) => ({ value, label: t(text), icon: <Icon of={icon} /> }));

  return (
    <form className={styles.form} noValidate onSubmit={(event) => void form.handleSubmit(onSubmit)(event)}>
      <FormInput
        form={form}
        name="username"
        id="username"
        label={t('auth.username')}
        placeholder={t('auth.enterYourUsername')}
        autoComplete="name"
        rules={getAccountNameRules(() => userEmail)}
      />
      <Controller
        control={form.control}
        name="targetUse"
        rules={{ required: t('common.required') }}
        render={({ field }) => (
          <Select
            id="target-use"
            label={t('auth.purposeUsing', { brand: t<string>(getBrandConfig().name) })}
            placeholder={t('auth.purposeUsingPlaceholder')}
            options={options}
            value={options.find(({ value }) => value === field.value?.value) ?? null}
            onChange={field.onChange}
            onBlur={field.onBlur}
          />
        )}
      />
      <VortaxelOnly>
        <ReferralCode />
      </VortaxelOnly>
      {error}
      <IconButton
        id="register"
        type="submit"
        variant="primary"
        fullWidth
        text={t('common.submit')}
        loading={isSubmitting}
        disabled={isSubmitting || !isValid}
        className={styles.submit}
        data-stats="ui_signup_target_use"
      />
    </form>
  );
};
