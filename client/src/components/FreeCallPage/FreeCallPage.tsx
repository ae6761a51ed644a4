import { observer } from 'mobx-react-lite';
import { useMediaQuery } from '#ui-kit/hooks/useMediaQuery.ts';
import { useTranslation } from '#locales/useTranslation.ts';
import { useTheme } from '#ui-kit/AppliedTheme.tsx';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { Loader } from '#ui-kit/components/Loader.tsx';
import { MediaQuery } from '#ui-kit/constants.ts';
import { CooldownView } from './CooldownView.tsx';
import styles from './FreeCallPage.module.css';
import { FreeCallPageHeader } from './FreeCallPageHeader.tsx';
import { LinkView } from './LinkView.tsx';
import { PhoneForm } from './PhoneForm.tsx';
import { useQuickCall } from './useQuickCall.ts';

/** Gives anybody with a phone number a room to call from, without an account. */
const FreeCallPage = observer(() => {
  const { t } = useTranslation();
  const { PageBack } = useTheme();
  const isNarrow = useMediaQuery(MediaQuery.WIDTH_640);
  const { phone, link, isLoading, cooldown, endCooldown, requestQuickCall } = useQuickCall();

  const view = () => {
    if (cooldown > 0) return <CooldownView seconds={cooldown} onBack={endCooldown} />;
    if (isLoading) return <Loader size={48} centered enabled />;
    if (link) return <LinkView link={link} />;
    return <PhoneForm phone={phone} onSubmit={requestQuickCall} />;
  };
  return (
    <div className={styles.page} data-testid="temp-call-page">
      <FreeCallPageHeader />
      {!isNarrow && <Introduction />}
      <main className={styles.area} style={PageBack ? { backgroundImage: `url("${PageBack}")` } : undefined}>
        {isNarrow && <Introduction />}
        <section className={styles.card}>{view()}</section>
        <FigmaTypography as="p" size="label-text-medium" center className={styles.notice}>
          {t('freeCall.betaNotice')}
        </FigmaTypography>
      </main>
    </div>
  );
});

export default FreeCallPage;

const Introduction = () => {
  const { t } = useTranslation();
  return (
    <div className={styles.introduction}>
      <FigmaTypography size="h1" className={styles.title}>
        {t('freeCall.title')}
      </FigmaTypography>
      <p>{t('freeCall.subtitle1')}</p>
      <p>{t('freeCall.subtitle2')}</p>
      <ul className={styles.features}>
        <li>{t('freeCall.feature1')}</li>
        <li>{t('freeCall.feature2')}</li>
        <li>{t('freeCall.feature3')}</li>
      </ul>
    </div>
  );
};
