/*
 * Collects what went wrong, by category, under tabs whose headers show which ones already have
 * feedback. The issues belong to the parent: each tick or keystroke passes a whole new object up
 * through onChange and comes back as a prop. Only the open tab and the ticked "Other" boxes are
 * local state. The send button depends on both the issues and those boxes.
 */
import Check from 'lucide-react/icons/check';
import { useState } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { Badge } from '#ui-kit/components/Badge.tsx';
import { Checkbox } from '#ui-kit/components/Checkbox.tsx';
import { Divider } from '#ui-kit/components/Divider.tsx';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { Tab, Tabs } from '#ui-kit/components/Tabs.tsx';
import { TextArea } from '#ui-kit/components/TextArea.tsx';
import styles from './Feedback.module.css';
import {
  categoryNames,
  hasCategoryFeedback,
  isFeedbackComplete,
  type IssueCategory,
  issueCategories,
  type Issues,
} from './issues.ts';

interface IssueDetailsProps {
  initialTab: IssueCategory;
  /**
   * One flat object for all categories: option names and text fields are its keys, so each update
   * must spread the existing ones or the other tabs lose their answers.
   */
  issues: Issues;
  isSending: boolean;
  onChange(issues: Issues): void;
  onSend(): void;
}

/** Asks what was wrong, with a tab for each category. */
export const IssueDetails = ({ initialTab, issues, isSending, onChange, onSend }: IssueDetailsProps) => {
  const { t } = useTranslation();
  // Starts from the category picked before and is used only to style the headers. Tabs gets the
  // same initial value, and openTab() keeps this one in step.
  const [current, setCurrent] = useState(initialTab);
  // Kept beside the issues because an "Other" that is ticked but still without words can't be told
  // from an unticked one by its text.
  const [othersChecked, setOthersChecked] = useState<readonly IssueCategory[]>([]);

  const openTab = (index: number) => {
    // Tabs reports a position, which is valid here because the tabs are rendered from
    // categoryNames in the same order.
    setCurrent(categoryNames[index]!);
    // An "Other" without words goes with its tab: from another one nobody would see what still keeps the button off.
    setOthersChecked((checked) => checked.filter((category) => issues[issueCategories[category].textField]));
  };
  const checkOther = (category: IssueCategory, isChecked: boolean) => {
    // Taken out first in both cases, so ticking can't enter a category twice.
    const rest = othersChecked.filter((other) => other !== category);
    setOthersChecked(isChecked ? [...rest, category] : rest);
    // Unticking hides the text area, so its words are cleared too; otherwise they would be sent
    // without being seen. Ticking leaves the issues alone.
    if (!isChecked) onChange({ ...issues, [issueCategories[category].textField]: '' });
  };

  return (
    <>
      <Tabs variant="tabs-select" initialTab={initialTab} className={styles.tabs} onTabChange={openTab}>
        {categoryNames.map((category) => (
          <Tab
            key={category}
            id={category}
            header={<TabHeader category={category} issues={issues} isCurrent={category === current} />}
            tooltip={<TabTooltip category={category} issues={issues} />}
            tooltipProps={{ placement: 'bottom-start' }}
          >
            <IssueDetailsTab
              category={category}
              issues={issues}
              isOtherChecked={othersChecked.includes(category)}
              onChange={onChange}
              onOtherCheck={(isChecked) => checkOther(category, isChecked)}
            />
          </Tab>
        ))}
      </Tabs>
      <Divider />
      <IconButton
        id="feedback-submit"
        data-stats="ui_room_feedback_send_explained"
        fullWidth
        size="large"
        variant="primary"
        text={t('feedback.send')}
        disabled={isSending || !isFeedbackComplete(issues, othersChecked)}
        onClick={onSend}
      />
    </>
  );
};

interface CategoryProps {
  category: IssueCategory;
  issues: Issues;
}

/**
 * The header is only an icon, so the category's title is given as its label. The check mark
 * appears once the category has feedback, and it drops its own style on the current tab.
 */
const TabHeader = ({ category, issues, isCurrent }: CategoryProps & { isCurrent: boolean }) => {
  const { t } = useTranslation();
  return (
    <span className={styles.tabHeader}>
      <Icon of={issueCategories[category].icon} aria-label={t(`feedback.${category}.title`)} />
      {hasCategoryFeedback(category, issues) && <Icon of={Check} size={16} className={isCurrent ? '' : styles.check} />}
    </span>
  );
};

/**
 * Names the category in words and says by a green or yellow badge whether feedback was given, by
 * the same test as the header's check mark.
 */
const TabTooltip = ({ category, issues }: CategoryProps) => {
  const { t } = useTranslation();
  const isGiven = hasCategoryFeedback(category, issues);
  return (
    <span className={styles.tooltip}>
      {t<string>(issueCategories[category].tooltip)}
      <Badge variant={isGiven ? 'green' : 'yellow'}>
        {t(isGiven ? 'feedback.feedbackGiven' : 'feedback.feedbackNotGiven')}
      </Badge>
    </span>
  );
};

/**
 * The tick for "Other" comes from outside, because the parent needs it for the send button and
 * drops it on a change of tab.
 */
interface IssueDetailsTabProps extends CategoryProps {
  isOtherChecked: boolean;
  onChange(issues: Issues): void;
  onOtherCheck(isChecked: boolean): void;
}

/**
 * Draws one category from its entry in issueCategories, so categories differ by data and not by
 * code.
 */
const IssueDetailsTab = ({ category, issues, isOtherChecked, onChange, onOtherCheck }: IssueDetailsTabProps) => {
  const { t } = useTranslation();
  const { title, options, textField, placeholder } = issueCategories[category];
  // A category without options is all text: it has no "Other" box, and its text area is shown from
  // the start. With options, the area appears only after "Other" is ticked.
  const hasOptions = options.length > 0;
  // Typing and the clear button both end here. Clearing stores an empty text and leaves "Other"
  // ticked, so the area stays open.
  const write = (text: string) => onChange({ ...issues, [textField]: text });
  return (
    <div className={styles.column}>
      <FigmaTypography size="main-text-bold">{t<string>(title)}</FigmaTypography>
      {options.map((name) => (
        <Checkbox
          key={name}
          id={`issue-${name}`}
          label={t<string>(`feedback.${category}.${name}`)}
          checked={Boolean(issues[name])}
          onChange={({ target }) => onChange({ ...issues, [name]: target.checked })}
        />
      ))}
      {hasOptions && (
        <Checkbox
          id={`issue-${textField}`}
          label={t('common.other')}
          checked={isOtherChecked}
          onChange={({ target }) => onOtherCheck(target.checked)}
        />
      )}
      {(isOtherChecked || !hasOptions) && (
        <TextArea
          id="issue-description"
          clearable
          maxLength={1024}
          minHeight={hasOptions ? 96 : undefined}
          placeholder={t<string>(placeholder)}
          value={String(issues[textField] ?? '')}
          onChange={({ target }) => write(target.value)}
          onReset={() => write('')}
        />
      )}
    </div>
  );
};
