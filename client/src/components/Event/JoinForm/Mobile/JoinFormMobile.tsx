/*
 * Lays out the join form for phones and compact windows as a logo step followed by a name step.
 * When the logo's timer ends, the step changes and the move to the name input is reported. Both
 * steps are mounted during the slide, one leaving while the other enters. A submitted name is kept
 * by the parent before the attempt to join begins.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useEffectEvent } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { qosReporter } from '#modules/Telemetry/QosReporter.ts';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { usePresence } from '#ui-kit/hooks/usePresence.ts';
import { Agreement } from '../Agreement.tsx';
import { Form } from '../Form/Form.tsx';
import type { JoinFormVariantProps } from '../JoinForm.tsx';
import { LOGO_DELAY_MS, useIsLogoShown, useIsWhiteLabelFrame, useJoinFormStep } from '../useJoinFormStep.ts';
import styles from './JoinFormMobile.module.css';

/**
 * The logo stays mounted this long after its step ends; until then the name step carries the
 * entering class.
 */
const SLIDE_MS = 1000;

export const JoinFormMobile = ({ joinRoom, userName, setUserName }: JoinFormVariantProps) => {
  const { step, completeLogo } = useJoinFormStep();
  const logoPresence = usePresence(step === 'logo', SLIDE_MS);
  // Awaits the join so that the form's button stays locked until the attempt is over.
  const complete = async (name: string) => {
    setUserName(name);
    await joinRoom(name);
  };
  return (
    <div className={styles.page}>
      {logoPresence && (
        <div className={`${styles.step} ${logoPresence === 'out' ? styles.leaving : ''}`}>
          <Step0Logo onComplete={completeLogo} />
        </div>
      )}
      {step === 'name' && (
        <div className={`${styles.step} ${logoPresence ? styles.entering : ''}`}>
          <Step1UserName name={userName} onComplete={complete} />
        </div>
      )}
    </div>
  );
};

const Step0Logo = observer(({ onComplete }: { onComplete(): void }) => {
  const isShown = useIsLogoShown();
  const isWhiteLabelFrame = useIsWhiteLabelFrame();
  // An effect event sees the latest onComplete without being a dependency, so a new callback from
  // the parent does not start the wait over.
  const complete = useEffectEvent(() => {
    onComplete();
    void qosReporter.reportParticipantNameInputNavigation();
  });
  useEffect(() => {
    const timer = setTimeout(() => complete(), isWhiteLabelFrame ? 0 : LOGO_DELAY_MS);
    // Without this a logo removed early would still complete its step and send the report.
    return () => clearTimeout(timer);
  }, [isWhiteLabelFrame]);
  // The wait does not depend on this: the step ends on time even while the heading is hidden.
  return isShown && <h1 className={styles.brand}>skarnovetic</h1>;
});

const Step1UserName = observer(({ name, onComplete }: { name: string; onComplete(name: string): Promise<void> }) => {
  const { t } = useTranslation();
  const { name: eventName } = useStores().eventStore;
  return (
    <div className={styles.column}>
      <FigmaTypography as="h2" size="h2" center className={styles.title}>
        {t('join.step1.title')}
      </FigmaTypography>
      <FigmaTypography as="h1" size="h2" id="room-name" center title={eventName} className={styles.eventName}>
        {eventName}
      </FigmaTypography>
      <Form name={name} onComplete={onComplete} />
      <div className={styles.agreement}>
        <Agreement end="." />
      </div>
    </div>
  );
});
