/*
 * Compares the English and Russian tables path by path, looks for entries that aren't plain texts
 * and for unknown keys, and limits the gzipped size. The nested tables are first flattened into
 * maps from dotted path to text. The checks return their complaints as strings, and a single one
 * makes the process fail.
 */
import { gzipSync } from 'node:zlib';
import en from '#locales/en.ts';
import ru from '#locales/ru.ts';
import { findUnknownKeys } from './keysInSources.ts';

/** Where the languages differ on purpose. */
const onlyEnglish = [
  'errors.screenSharing.togglePolicyError',
  'errors.screenSharing.togglePermissionError',
  'errors.screenSharing.toggleUnexpectedError',
];
const onlyRussian = [
  'errors.screenSharing.screensharingTogglePolicyError',
  'errors.screenSharing.screensharingTogglePermissionError',
  'errors.screenSharing.screensharingToggleUnexpectedError',
  'payment.haveActivePlan',
];
const placeholdersOnlyInRussian: Record<string, string> = {
  'admin.videoEffects.imageTooBig': '{{size}}',
  'payment.subscriptionExpireShort': '{{verb}}',
  'payment.vortaxelTrialPersonalNotification': '{{verb}}',
};

/** Both tables come with the first page, gzipped. */
const mostKilobytes = 90;
/**
 * Rounded up, so 89.1 KB counts as 90 and already breaks the limit.
 */
const kilobytes = Math.ceil(gzipSync(JSON.stringify([en, ru])).length / 1024);

/**
 * Both maps must exist before the faults are gathered, since the checks read them at once.
 */
const english = textsBelow(en);
const russian = textsBelow(ru);

const faults = [
  ...checkLanguages(),
  ...checkPlainness(),
  ...findUnknownKeys(),
  ...(kilobytes < mostKilobytes ? [] : [`The tables must stay under ${mostKilobytes} KB gzipped.`]),
];

console.log(`${english.size} English and ${russian.size} Russian texts, ${kilobytes} KB gzipped`);
for (const fault of faults) console.error(fault);
if (faults.length) process.exitCode = 1;

function checkLanguages() {
  const paths = [...new Set([...english.keys(), ...russian.keys()])];
  return paths.flatMap((path) => {
    const [inEnglish, inRussian] = [english.get(path), russian.get(path)];
    // The exception excuses only the missing English side; an empty Russian text is still
    // reported.
    if (inEnglish === undefined) return onlyRussian.includes(path) && inRussian ? [] : [`${path} has no English text.`];
    if (inRussian === undefined) return onlyEnglish.includes(path) ? [] : [`${path} has no Russian text.`];

    // The extra placeholder lands at the end, hence another sort before comparing. Order doesn't
    // matter, but number does.
    const expected = marksIn(inEnglish).concat(placeholdersOnlyInRussian[path] ?? []);
    return [
      ...(marksIn(inRussian).join() === expected.toSorted().join()
        ? []
        : [`${path} has other placeholders in Russian.`]),
      ...(shapeOf(path, inRussian) === shapeOf(path, inEnglish)
        ? []
        : [`${path} is a list of another length in Russian.`]),
      ...(edgesOf(inRussian) === edgesOf(inEnglish) ? [] : [`${path} has other blanks at its edges in Russian.`]),
    ];
  });
}

/** A key in place of a text, or markup that nothing reads. */
function checkPlainness() {
  return [...english, ...russian].flatMap(([path, text]) => {
    // A text equal to its key is suspect only with a capital inside: "haveActivePlan" is reported,
    // "cancel" under the key cancel is not.
    const isKey = text === path.split('.').at(-1) && /[a-z][A-Z]/.test(text as string);
    const hasMarkup = /[<>]/.test(JSON.stringify(text).replaceAll(/<\/?0>/g, ''));
    return isKey || hasMarkup ? [`${path} is not a text to show: ${JSON.stringify(text)}`] : [];
  });
}

function textsBelow(value: object, path = ''): Map<string, unknown> {
  return new Map(
    Object.entries(value).flatMap(([key, below]): [string, unknown][] => {
      // A list stays one entry: { a: { b: ['x', 'y'] } } gives the single path a.b.
      const isText = typeof below === 'string' || Array.isArray(below);
      return isText ? [[path + key, below]] : [...textsBelow(below as object, `${path}${key}.`)];
    }),
  );
}

/** The placeholders and slots of a text, without the blanks that a name may have around it. */
function marksIn(text: unknown) {
  const marks = JSON.stringify(text).match(/\{\{.*?\}\}|<\/?0>/g) ?? [];
  return marks.map((mark) => mark.replaceAll(' ', '')).toSorted();
}

/** Words have as many forms as their language needs; every other list is as long in both. */
function shapeOf(path: string, text: unknown) {
  // A string gives 'string', a list of three gives 3, and a list below wordsEnding gives 'object'
  // whatever its length.
  return Array.isArray(text) && !path.startsWith('wordsEnding.') ? text.length : typeof text;
}

function edgesOf(text: unknown) {
  // The text ' and ' gives 'true true'. A list gives false, so its edges aren't compared.
  return typeof text === 'string' && `${text.startsWith(' ')} ${text.endsWith(' ')}`;
}
