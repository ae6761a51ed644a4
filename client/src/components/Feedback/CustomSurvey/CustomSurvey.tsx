/*
 * Walks through the survey questions by an index that only moves forward, collects the answers by
 * question id and shows a thank-you screen after the last one. Question draws the current question
 * and passes each change up, so the answers live in CustomSurvey alone. Nothing is sent from here:
 * onEnd gets the full set from the thank-you screen, or null when the person skips or closes, and
 * the parent does the sending.
 */
import X from 'lucide-react/icons/x';
import { Fragment, useState } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { Checkbox } from '#ui-kit/components/Checkbox.tsx';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { RadioButton } from '#ui-kit/components/RadioButton.tsx';
import { TextArea } from '#ui-kit/components/TextArea.tsx';
import styles from './CustomSurvey.module.css';
import {
  choose,
  isAnswered,
  isFull,
  NO_ANSWER,
  OTHER,
  type SurveyAnswer,
  type SurveyAnswers,
  type SurveyQuestion,
  surveyQuestions,
} from './surveyQuestions.ts';

interface CustomSurveyProps {
  /**
   * While this is true the close, skip and final buttons are off, so these can't call onEnd a
   * second time.
   */
  isSending: boolean;
  /** Null when the person does not want to answer. */
  onEnd(answers: SurveyAnswers | null): void;
}

/** Asks how people use calls, one question at a time. */
export const CustomSurvey = ({ isSending, onEnd }: CustomSurveyProps) => {
  const { t } = useTranslation();
  const [index, setIndex] = useState(0);
  // Keyed by question id. A question that hasn't been touched has no entry.
  const [answers, setAnswers] = useState<SurveyAnswers>({});
  // Undefined once the index passes the last question, and that is what brings up the thank-you
  // screen: with five questions, 0 to 4 ask and 5 thanks.
  const question = surveyQuestions[index];
  // An untouched question gets the empty answer, for which isAnswered() is false, so Next stays
  // off until something is chosen.
  const answer = (question && answers[question.id]) ?? NO_ANSWER;
  const total = surveyQuestions.length;

  // Drops the answers given so far: after three answered questions the parent still gets null, not
  // a partial set. The close button in the header does the same, even on the thank-you screen.
  const skip = () => onEnd(null);
  return (
    <div className={styles.survey}>
      <header className={styles.header}>
        <FigmaTypography size="h3">{t('customSurvey.title')}</FigmaTypography>
        <IconButton
          id="post-call-close"
          size="small"
          subVariant="clear"
          icon={<Icon of={X} />}
          aria-label={t('common.close')}
          disabled={isSending}
          onClick={skip}
        />
        <FigmaTypography className={styles.dim}>{t('customSurvey.subtitle')}</FigmaTypography>
      </header>
      {question ? (
        <>
          <div className={styles.progress}>
            <div className={styles.segments} aria-hidden>
              {surveyQuestions.map(({ id }, place) => (
                <span key={id} className={place <= index ? styles.reached : ''} />
              ))}
            </div>
            <FigmaTypography size="label-text-medium" className={styles.dim}>
              {t('customSurvey.progress', { current: index + 1, total })}
            </FigmaTypography>
          </div>
          <Question
            key={question.id}
            question={question}
            answer={answer}
            onAnswer={(given) => setAnswers({ ...answers, [question.id]: given })}
          />
          <footer className={styles.buttons}>
            <IconButton
              id="skip-button"
              subVariant="link"
              text={t('customSurvey.skip')}
              disabled={isSending}
              onClick={skip}
            />
            <IconButton
              id="next-button"
              variant="primary"
              text={t(index < total - 1 ? 'customSurvey.next' : 'customSurvey.complete')}
              disabled={!isAnswered(answer)}
              onClick={() => setIndex(index + 1)}
            />
          </footer>
        </>
      ) : (
        <>
          <FigmaTypography as="p" center className={styles.thanks}>
            {t('customSurvey.thankYouMessage')}
          </FigmaTypography>
          <IconButton
            id="close-button"
            fullWidth
            size="large"
            variant="primary"
            text={t('customSurvey.closeButton')}
            disabled={isSending}
            onClick={() => onEnd(answers)}
          />
        </>
      )}
    </div>
  );
};

interface QuestionProps {
  question: SurveyQuestion;
  answer: SurveyAnswer;
  onAnswer(answer: SurveyAnswer): void;
}

/**
 * Holds no state of its own. A click goes through choose(), which applies the rules for one or
 * several answers, and the result replaces the whole answer in the parent. The parent sets the
 * question's id as key, so each question mounts afresh.
 */
const Question = ({ question, answer, onAnswer }: QuestionProps) => {
  const { t } = useTranslation();
  const { id, hasSeveralAnswers, options } = question;
  // Both take the same props here, so only the component differs. The shared name ties the options
  // of one question together.
  const Choice = hasSeveralAnswers ? Checkbox : RadioButton;
  return (
    <fieldset className={styles.question}>
      <legend>
        <FigmaTypography size="main-text-bold">{t(`customSurvey.${id}.title`)}</FigmaTypography>
      </legend>
      {options.map((option, place) => {
        // The text is found by position, counted from one: "no_lag" stands second in question4 and
        // reads customSurvey.question4.option2. Reordering the options therefore means reordering
        // their texts. At the limit only options not chosen yet are turned off: with two of two
        // taken, those two can still be unticked to make room.
        const isChosen = answer.options.includes(option);
        return (
          <Fragment key={option}>
            <Choice
              id={`${id}-${option}`}
              name={id}
              label={t<string>(`customSurvey.${id}.option${place + 1}`)}
              checked={isChosen}
              disabled={!isChosen && hasSeveralAnswers && isFull(question, answer)}
              onChange={() => onAnswer(choose(question, answer, option))}
            />
            {option === OTHER && isChosen && (
              <TextArea
                id={`${id}-other-input`}
                maxLength={100}
                minHeight={72}
                placeholder={t('customSurvey.otherPlaceholder')}
                value={answer.otherText}
                onChange={({ target }) => onAnswer({ ...answer, otherText: target.value })}
              />
            )}
          </Fragment>
        );
      })}
    </fieldset>
  );
};
