/** The answer to one question. */
export interface SurveyAnswer {
  /**
   * In the order of choosing, not of the question: "other" and then "no_lag" gives ['other',
   * 'no_lag']. An option stands here once at most, since toggle() removes it on the second click.
   */
  options: readonly string[];
  /** The person's own words, there only while "other" is chosen. */
  otherText?: string;
}

/**
 * A missing key means the question was not answered.
 */
export type SurveyAnswers = Readonly<Partial<Record<SurveyQuestion['id'], SurveyAnswer>>>;

export interface SurveyQuestion {
  /** Its texts stand under it. */
  id: 'question1' | 'question2' | 'question3' | 'question4' | 'question5';
  /**
   * When absent, a new choice replaces the old one and the limit plays no part in choose().
   */
  hasSeveralAnswers?: boolean;
  /** Of several answers. */
  limit?: number;
  /** In the order of their texts. "other" asks for the person's own words. */
  options: readonly string[];
}

/**
 * The order is the order of asking, and the position of an option also selects its text.
 */
export const surveyQuestions: readonly SurveyQuestion[] = [
  { id: 'question1', options: ['students', 'clients', 'colleagues', 'friends_family', 'other'] },
  {
    id: 'question2',
    hasSeveralAnswers: true,
    options: ['one_on_one', 'mini_group_3_to_9', 'large_group_10_plus', 'webinar'],
  },
  {
    id: 'question3',
    options: ['less_than_weekly', 'one_to_two_weekly', 'three_to_six_weekly', 'daily_or_more'],
  },
  {
    id: 'question4',
    hasSeveralAnswers: true,
    limit: 2,
    options: [
      'quick_connection',
      'no_lag',
      'recording',
      'screen_sharing',
      'chat_files',
      'meeting_summary',
      'screen_drawing',
      'other',
    ],
  },
  {
    id: 'question5',
    options: [
      'slow_connection',
      'audio',
      'camera',
      'connection_quality_lag',
      'hard_to_find_button',
      'recording_share_failed',
      'all_fine',
      'other',
    ],
  },
];

export const OTHER = 'other';

export const NO_ANSWER: SurveyAnswer = { options: [] };

/**
 * Returns a new answer and leaves the given one as it is. Words survive as long as "other" stays
 * among the options; once it goes, otherText goes too, and choosing it again starts with an empty
 * text.
 */
export function choose(question: SurveyQuestion, answer: SurveyAnswer, option: string): SurveyAnswer {
  const options = question.hasSeveralAnswers ? toggle(question, answer.options, option) : [option];
  return options.includes(OTHER) ? { options, otherText: answer.otherText ?? '' } : { options };
}

/**
 * Without a limit the comparison is with Infinity, so the question never fills up.
 */
export function isFull({ limit = Infinity }: SurveyQuestion, { options }: SurveyAnswer): boolean {
  return options.length >= limit;
}

/**
 * Needs at least one option, and with "other" also words that aren't just whitespace.
 */
export function isAnswered({ options, otherText }: SurveyAnswer): boolean {
  return options.length > 0 && (!options.includes(OTHER) || Boolean(otherText?.trim()));
}

/**
 * Removal comes first, so a full question still lets go of a choice. With two of two taken, a
 * third option returns the same list unchanged.
 */
function toggle(question: SurveyQuestion, options: readonly string[], option: string): readonly string[] {
  if (options.includes(option)) return options.filter((chosen) => chosen !== option);
  return isFull(question, { options }) ? options : [...options, option];
}
