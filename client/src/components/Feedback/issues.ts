import type { LucideIcon } from 'lucide-react';
import Grid from 'lucide-react/icons/layout-grid';
import Headphones from 'lucide-react/icons/headphones';
import User from 'lucide-react/icons/user';
import Video from 'lucide-react/icons/video';

export const IssueCategory = { Audio: 'audio', Video: 'video', Demo: 'demo', Other: 'other' } as const;
export type IssueCategory = (typeof IssueCategory)[keyof typeof IssueCategory];

/** What was wrong, by the names under which the service knows it: a mark, or the person's own words. */
export type Issues = Readonly<Record<string, boolean | string>>;

interface CategoryConfig {
  icon: LucideIcon;
  /** Keys of texts. */
  title: string;
  tooltip: string;
  placeholder: string;
  /** The typical issues; their texts stand under the category and their name. */
  options: readonly string[];
  /** Takes the person's own words. */
  textField: string;
}

/** In the order in which they are offered. */
export const issueCategories: Readonly<Record<IssueCategory, CategoryConfig>> = {
  audio: {
    icon: Headphones,
    title: 'feedback.audio.howIsAudio',
    tooltip: 'feedback.audio.feedbackTooltip',
    placeholder: 'feedback.audio.otherPlaceholder',
    options: ['soundWithDelay', 'noParticipantsSound', 'noMySoundForParticipants', 'echo', 'frequentSoundInterruption'],
    textField: 'otherAudioIssue',
  },
  video: {
    icon: Video,
    title: 'feedback.video.howIsVideo',
    tooltip: 'feedback.video.feedbackTooltip',
    placeholder: 'feedback.video.otherPlaceholder',
    options: [
      'noVideoAndAudioSync',
      'myCameraDidNotWork',
      'noParticipantsVideo',
      'lowParticipantsVideoQuality',
      'frequentVideoInterruption',
    ],
    textField: 'otherVideoIssue',
  },
  demo: {
    icon: Grid,
    title: 'feedback.demo.howIsDemo',
    tooltip: 'feedback.demo.feedbackTooltip',
    placeholder: 'feedback.demo.otherPlaceholder',
    options: [
      'demoWithFreezes',
      'lowDemoVideoQuality',
      'demoSwitchingOnFailure',
      'noParticipantsDemo',
      'noMyDemoForParticipants',
    ],
    textField: 'otherDemoIssue',
  },
  other: {
    icon: User,
    title: 'feedback.other.otherProblems',
    tooltip: 'feedback.other.title',
    placeholder: 'feedback.other.otherPlaceholder',
    options: [],
    textField: 'otherIssues',
  },
};

export const categoryNames = Object.keys(issueCategories) as IssueCategory[];

export function hasCategoryFeedback(category: IssueCategory, issues: Issues): boolean {
  const { options, textField } = issueCategories[category];
  return [...options, textField].some((name) => issues[name]);
}

/** Whether there is something to send, and words wherever "Other" is checked. */
export function isFeedbackComplete(issues: Issues, othersChecked: readonly IssueCategory[]): boolean {
  const hasAny = Object.values(issues).some(Boolean);
  return hasAny && othersChecked.every((category) => issues[issueCategories[category].textField]);
}
