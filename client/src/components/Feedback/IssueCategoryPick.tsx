/*
 * Offers a button for each category and hands the clicked one to the caller, so a single click
 * decides and there is nothing to confirm. It keeps no state. Names, icons and texts are looked up
 * by category: a new one needs its icon in issueCategories and a translated title.
 */
import { useTranslation } from '#locales/useTranslation.ts';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import styles from './Feedback.module.css';
import { categoryNames, type IssueCategory, issueCategories } from './issues.ts';

export const IssueCategoryPick = ({ onSelect }: { onSelect(category: IssueCategory): void }) => {
  const { t } = useTranslation();
  return (
    <>
      <FigmaTypography size="h3" center>
        {t('feedback.whatProblems')}
      </FigmaTypography>
      <div className={styles.column}>
        {categoryNames.map((category) => (
          <IconButton
            key={category}
            id={`feedback-${category}-category`}
            fullWidth
            size="large"
            icon={<Icon of={issueCategories[category].icon} />}
            text={t(`feedback.${category}.title`)}
            onClick={() => onSelect(category)}
          />
        ))}
      </div>
    </>
  );
};
