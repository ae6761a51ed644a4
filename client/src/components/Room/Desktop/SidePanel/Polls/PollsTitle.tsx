/*
 * Shows either the plain name of the polls section or a button that leads back. The store decides
 * which through canNavigateBack, and the panel in the store does the step itself, so this title
 * and PollsPanel stay in agreement without knowing each other.
 */
import ArrowLeft from 'lucide-react/icons/arrow-left';
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import { PollsUIScreen } from '#modules/Polls/polls.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { isFirstClick } from '#shared/isFirstClick.ts';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import type { TypographySize } from '#ui-kit/typography.ts';
import styles from './PollsTitle.module.css';

/** Above the panel: its name, or the way back to where the moderator came from. */
export const PollsTitle = observer(({ size = 'main-text-bold' }: { size?: TypographySize }) => {
  const { t } = useTranslation();
  const { polls } = useStores().roomStore;
  // Without a way back there is just text, in the same size as the button would have. The label of
  // the button depends on the screen: from the settings it says back, from elsewhere it names the
  // list.
  if (!polls.canNavigateBack) return <FigmaTypography size={size}>{t('polls.polls')}</FigmaTypography>;
  return (
    <IconButton
      id="polls-back"
      size="small"
      subVariant="menuItem"
      textSize={size}
      icon={<Icon of={ArrowLeft} />}
      text={t(polls.panel.uiScreen === PollsUIScreen.PollSettings ? 'polls.back' : 'polls.toPollsList')}
      className={styles.back}
      onClick={(event) => isFirstClick(event) && polls.panel.navigateBack()}
    />
  );
});
