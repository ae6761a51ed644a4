/*
 * Draws the error page layout with a hint, its standard buttons and a second button that opens the
 * support chat. The chat button is wrapped in NotWhiteLabelIFrame, so that component decides
 * whether it appears.
 */
import CircleQuestionMark from 'lucide-react/icons/circle-question-mark';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { ErrorPageLayout } from '../ErrorPage/ErrorPageLayout.tsx';
import { NotWhiteLabelIFrame } from '../Common/Visibility/Visibility.tsx';

/** Stands in for a part of the page that can't be drawn. */
export const ErrorBoundaryFallback = () => {
  // The full stop after the hint is added in the markup, so the translated text has to come
  // without one.
  const { t } = useTranslation();
  // Opening the chat is not awaited, so the click handler returns at once.
  const { carrotQuest } = useStores().rootStore;

  return (
    <ErrorPageLayout
      hint={`${t('errors.errorBoundaryPage.text')}.`}
      areButtonsShown
      secondaryButton={
        <NotWhiteLabelIFrame>
          <IconButton
            id="second"
            icon={<Icon of={CircleQuestionMark} />}
            text={t('errors.errorBoundaryPage.secondaryButton')}
            style={{ flexGrow: 1 }}
            onClick={() => void carrotQuest.openChat()}
          />
        </NotWhiteLabelIFrame>
      }
    />
  );
};
