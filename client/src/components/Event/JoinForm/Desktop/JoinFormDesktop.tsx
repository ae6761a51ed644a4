/*
 * Lays out the join form for wide screens in two steps, first the brand and then the name form. A
 * timer in the logo step ends it, and the step hook then switches to the name. The logo stays
 * mounted while it fades, so for a moment both steps are on the page. A submitted name goes to the
 * parent's state and then into the attempt to join.
 */
import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { getBrandConfig } from '#modules/Branding/getBrandConfig.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { usePresence } from '#ui-kit/hooks/usePresence.ts';
import { Logo } from '../../../Logo/Logo.tsx';
import { Background } from '../../../PageLayout/Background.tsx';
import { Agreement } from '../Agreement.tsx';
import { Form } from '../Form/Form.tsx';
import type { JoinFormVariantProps } from '../JoinForm.tsx';
import { LOGO_DELAY_MS, useIsLogoShown, useIsWhiteLabelFrame, useJoinFormStep } from '../useJoinFormStep.ts';
import styles from './JoinFormDesktop.module.css';

/**
 * How long the logo is kept after its step has ended, so that the leaving class can take effect
 * before it is removed.
 */
const FADE_MS = 500;

export const JoinFormDesktop = ({ joinRoom, userName, setUserName }: JoinFormVariantProps) => {
  const { step, completeLogo } = useJoinFormStep();
  const logoPresence = usePresence(step === 'logo', FADE_MS);
  // The returned promise lasts as long as the attempt to join, and the form relies on that to stay
  // locked meanwhile.
  const complete = async (name: string) => {
    setUserName(name);
    await joinRoom(name);
  };
  return (
    <div className={styles.page}>
      <Background />
      {logoPresence && (
        <div className={`${styles.step} ${logoPresence === 'out' ? styles.leaving : ''}`}>
          <Step0Logo delay={LOGO_DELAY_MS} onComplete={completeLogo} />
        </div>
      )}
      {step === 'name' && (
        <div className={styles.step}>
          <Step1UserName name={userName} onComplete={complete} />
        </div>
      )}
    </div>
  );
};

const Step0Logo = observer(({ delay, onComplete }: { delay: number; onComplete(): void }) => {
  const { t } = useTranslation();
  const isShown = useIsLogoShown();
  const isWhiteLabelFrame = useIsWhiteLabelFrame();
  useEffect(() => {
    // onComplete is among the dependencies, so it has to be stable: a new function at each render
    // would start the wait over. In a white-label frame the wait is 0, yet the step still ends
    // through the timer.
    const timer = setTimeout(onComplete, isWhiteLabelFrame ? 0 : delay);
    return () => clearTimeout(timer);
  }, [delay, isWhiteLabelFrame, onComplete]);
  // Only the heading depends on isShown; the timer above runs either way, so a hidden logo cannot
  // hold up the form. The brand's name serves as a translation key.
  return isShown && <h1 className={styles.brand}>{t<string>(getBrandConfig().name)}</h1>;
});

const Step1UserName = observer(({ name, onComplete }: { name: string; onComplete(name: string): Promise<void> }) => {
  const { t } = useTranslation();
  const { name: eventName, spaceId } = useStores().eventStore;
  const isWhiteLabelFrame = useIsWhiteLabelFrame();
  return (
    <>
      <Logo className={styles.logo} to={spaceId ? `/space/${spaceId}` : '/'} isClickable={!isWhiteLabelFrame} />
      <div className={styles.column}>
        <div className={styles.title}>
          <FigmaTypography as="h2" size="h2" center>
            {t('join.step4.joinTitle', { name: '' })}
          </FigmaTypography>
          <FigmaTypography as="h1" size="h1" center title={eventName} className={styles.eventName}>
            {eventName}
          </FigmaTypography>
        </div>
        <Form name={name} onComplete={onComplete} />
      </div>
      <div className={styles.agreement}>
        <Agreement />
      </div>
    </>
  );
});
