/*
 * Offers one input with its own button, which saves the code through userStore apart from any form
 * around it. The progress state drives the whole control: it goes from open to applying and then
 * to applied, or back to open after an error. The code is derived from the typed text at each
 * render, and the same trimmed value is checked and sent.
 */
import CircleCheck from 'lucide-react/icons/circle-check';
import { useState } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { NewInput } from '#ui-kit/components/NewInput.tsx';
import { showErrorToast } from '#ui-kit/toasts.tsx';
import styles from './SignUpPageStep2.module.css';

/**
 * One to 100 Latin letters or digits in either case: 'Ab12' passes, while 'ab-12' and an empty
 * text don't.
 */
const isReferralCode = (text: string) => /^[a-z\d]{1,100}$/i.test(text);

/** Who brought the person here. It is saved on its own, once. */
export const ReferralCode = () => {
  const { t } = useTranslation();
  const { userStore } = useStores();
  const [typedCode, setTypedCode] = useState('');
  // Nothing leads out of 'applied': the input stays disabled and the check mark takes the button's
  // place.
  const [progress, setProgress] = useState<'open' | 'applying' | 'applied'>('open');
  // Whoever copies a word may bring along a blank that nobody sees.
  const code = typedCode.trim();
  const isValid = isReferralCode(code);
  // An empty field is neither wrong nor valid, so it shows no error but keeps the button disabled.
  // Blanks alone count as empty, too.
  const isWrong = code !== '' && !isValid;

  const apply = async () => {
    setProgress('applying');
    const { error } = await userStore.updateUser({ referralCode: code });
    // Back to 'open' after a failure, with the typed text kept, so the person can correct it or
    // try again.
    setProgress(error ? 'open' : 'applied');
    if (error) showErrorToast(t('errors.somethingWentWrong'));
  };
  return (
    <NewInput
      id="referral-code"
      variant="large"
      fullWidth
      label={t('referralCode.enterCode')}
      placeholder={t('referralCode.codePlaceholder')}
      value={typedCode}
      onChange={(event) => setTypedCode(event.target.value)}
      showClearButton
      onClear={() => setTypedCode('')}
      state={isWrong ? 'error' : isValid ? 'success' : undefined}
      hint={isWrong ? t('referralCode.validationError') : undefined}
      disabled={progress !== 'open'}
      asideControls={
        progress === 'applied' ? (
          <Icon of={CircleCheck} size={32} className={styles.applied} />
        ) : (
          <IconButton
            id="apply-code"
            variant="primary"
            size="large"
            text={t('referralCode.apply')}
            disabled={!isValid || progress === 'applying'}
            onClick={() => void apply()}
          />
        )
      }
    />
  );
};
