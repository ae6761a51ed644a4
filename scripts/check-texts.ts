import { gzipSync } from 'node:zlib';
import en from '#locales/en.ts';
import ru from '#locales/ru.ts';
import { findUnknownKeys } from './keysInSources.ts';

/** The groups in their order, each with the number of its English texts (a list counts as one). */
const groups: Record<string, number> = {
  common: 236,
  join: 40,
  auth: 100,
  moderator: 41,
  errors: 94,
  room: 239,
  event: 4,
  warnings: 15,
  invites: 4,
  integration: 15,
  chat: 9,
  admin: 234,
  records: 79,
  userProfile: 31,
  payment: 163,
  unsupportedBrowser: 8,
  wordsEnding: 13,
  pulse: 9,
  statistics: 8,
  safariRequestStorageAccess: 6,
  thanksPage: 3,
  waitingRoom: 18,
  userRequests: 5,
  announcements: 39,
  breakoutRooms: 68,
  userList: 30,
  events: 115,
  language: 2,
  theme: 4,
  afterRegisterPopup: 6,
  calls: 2,
  deviceSettings: 16,
  desktop: 22,
  sizeInBytes: 1,
  referralCode: 5,
  feedback: 40,
  remoteControl: 27,
  remoteDrawing: 32,
  participantRename: 8,
  slotsView: 18,
  slotsPin: 2,
  usersRoles: 25,
  pdf: 6,
  onboarding: 44,
  customSurvey: 44,
  freeCall: 23,
  userJourney: 37,
  appPage: 5,
  annotations: 16,
  devicesAccessDialog: 7,
  devicesAccessDialogMobile: 2,
  callFinishedDueTimeLimit: 5,
  callFinishedWaitDialog: 6,
  polls: 80,
};

/** Texts beyond those numbers: a new text is named here. */
const additions = [
  'admin.notifications.linkCopyFail',
  'admin.videoEffects.flipHorizontally',
  'admin.videoEffects.flipVertically',
  'admin.videoEffects.rotate',
  'auth.showPassword',
  'common.notifications',
  'common.turnOnSound',
  'common.warnings.callTimeRestrictionWarning.message1',
  'errors.logoutFailed',
  'errors.screenSharing.nothingOverScreen',
  'errors.screenSharing.regionNotCut',
  'event.play',
  'payment.openPaymentPage',
  'payment.paymentPageReady',
  'polls.collapse',
  'polls.expand',
  'polls.hideQuestion',
  'polls.restart',
  'polls.showQuestion',
  'polls.start',
  'polls.stop',
  'remoteControl.pointThere',
  'remoteControl.typeThere',
  'remoteDrawing.request',
  'room.demo.boardStopError',
  'room.demo.desktop.nothingToShare',
  'room.reactionNames.fire',
  'room.reactionNames.heart',
  'room.reactionNames.thumb-down',
  'room.reactionNames.thumb-up',
  'room.toolbars',
  'warnings.fileNoLongerShared',
  'warnings.screenNoLongerShared',
  'warnings.stageIsFull',
  'wordsEnding.participantDative',
];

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
const kilobytes = Math.ceil(gzipSync(JSON.stringify([en, ru])).length / 1024);

const english = textsBelow(en);
const russian = textsBelow(ru);

const faults = [
  ...checkGroups('English', en),
  ...checkGroups('Russian', ru),
  ...checkNumbers(),
  ...checkLanguages(),
  ...checkPlainness(),
  ...findUnknownKeys(),
  ...(kilobytes < mostKilobytes ? [] : [`The tables must stay under ${mostKilobytes} KB gzipped.`]),
];

console.log(
  `${english.size} English and ${russian.size} Russian texts, ${kilobytes} KB gzipped; known additions: ${additions.join(', ')}`,
);
for (const fault of faults) console.error(fault);
if (faults.length) process.exitCode = 1;

function checkGroups(language: string, table: object) {
  const isInOrder = Object.keys(table).join() === Object.keys(groups).join();
  return isInOrder
    ? []
    : [`The ${language} table holds other groups, or in another order, than scripts/check-texts.ts.`];
}

function checkNumbers() {
  return Object.entries(groups).flatMap(([group, expected]) => {
    const paths = [...english.keys()].filter((path) => path.split('.')[0] === group && !additions.includes(path));
    return paths.length === expected ? [] : [`${group} has ${paths.length} English texts instead of ${expected}.`];
  });
}

function checkLanguages() {
  const paths = [...new Set([...english.keys(), ...russian.keys(), ...additions])];
  return paths.flatMap((path) => {
    const [inEnglish, inRussian] = [english.get(path), russian.get(path)];
    if (inEnglish === undefined) return onlyRussian.includes(path) && inRussian ? [] : [`${path} has no English text.`];
    if (inRussian === undefined) return onlyEnglish.includes(path) ? [] : [`${path} has no Russian text.`];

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
    const isKey = text === path.split('.').at(-1) && /[a-z][A-Z]/.test(text as string);
    const hasMarkup = /[<>]/.test(JSON.stringify(text).replaceAll(/<\/?0>/g, ''));
    return isKey || hasMarkup ? [`${path} is not a text to show: ${JSON.stringify(text)}`] : [];
  });
}

function textsBelow(value: object, path = ''): Map<string, unknown> {
  return new Map(
    Object.entries(value).flatMap(([key, below]): [string, unknown][] => {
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
  return Array.isArray(text) && !path.startsWith('wordsEnding.') ? text.length : typeof text;
}

function edgesOf(text: unknown) {
  return typeof text === 'string' && `${text.startsWith(' ')} ${text.endsWith(' ')}`;
}
