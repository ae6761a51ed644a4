import common from './common.ru.ts';
import join from './join.ru.ts';
import auth from './auth.ru.ts';
import moderator from './moderator.ru.ts';
import errors from './errors.ru.ts';
import room from './room.ru.ts';
import event from './event.ru.ts';
import warnings from './warnings.ru.ts';
import invites from './invites.ru.ts';
import integration from './integration.ru.ts';
import chat from './chat.ru.ts';
import admin from './admin.ru.ts';
import records from './records.ru.ts';
import userProfile from './userProfile.ru.ts';
import payment from './payment.ru.ts';
import unsupportedBrowser from './unsupportedBrowser.ru.ts';
import wordsEnding from './wordsEnding.ru.ts';
import pulse from './pulse.ru.ts';
import statistics from './statistics.ru.ts';
import safariRequestStorageAccess from './safariRequestStorageAccess.ru.ts';
import thanksPage from './thanksPage.ru.ts';
import waitingRoom from './waitingRoom.ru.ts';
import userRequests from './userRequests.ru.ts';
import announcements from './announcements.ru.ts';
import breakoutRooms from './breakoutRooms.ru.ts';
import userList from './userList.ru.ts';
import events from './events.ru.ts';
import language from './language.ru.ts';
import theme from './theme.ru.ts';
import afterRegisterPopup from './afterRegisterPopup.ru.ts';
import calls from './calls.ru.ts';
import deviceSettings from './deviceSettings.ru.ts';
import desktop from './desktop.ru.ts';
import sizeInBytes from './sizeInBytes.ru.ts';
import referralCode from './referralCode.ru.ts';
import feedback from './feedback.ru.ts';
import remoteControl from './remoteControl.ru.ts';
import remoteDrawing from './remoteDrawing.ru.ts';
import participantRename from './participantRename.ru.ts';
import slotsView from './slotsView.ru.ts';
import slotsPin from './slotsPin.ru.ts';
import usersRoles from './usersRoles.ru.ts';
import pdf from './pdf.ru.ts';
import onboarding from './onboarding.ru.ts';
import customSurvey from './customSurvey.ru.ts';
import freeCall from './freeCall.ru.ts';
import userJourney from './userJourney.ru.ts';
import appPage from './appPage.ru.ts';
import annotations from './annotations.ru.ts';
import devicesAccessDialog from './devicesAccessDialog.ru.ts';
import devicesAccessDialogMobile from './devicesAccessDialogMobile.ru.ts';
import callFinishedDueTimeLimit from './callFinishedDueTimeLimit.ru.ts';
import callFinishedWaitDialog from './callFinishedWaitDialog.ru.ts';
import polls from './polls.ru.ts';

/** Every Russian text, group by group. */
export default {
  common,
  join,
  auth,
  moderator,
  errors,
  room,
  event,
  warnings,
  invites,
  integration,
  chat,
  admin,
  records,
  userProfile,
  payment,
  unsupportedBrowser,
  wordsEnding,
  pulse,
  statistics,
  safariRequestStorageAccess,
  thanksPage,
  waitingRoom,
  userRequests,
  announcements,
  breakoutRooms,
  userList,
  events,
  language,
  theme,
  afterRegisterPopup,
  calls,
  deviceSettings,
  desktop,
  sizeInBytes,
  referralCode,
  feedback,
  remoteControl,
  remoteDrawing,
  participantRename,
  slotsView,
  slotsPin,
  usersRoles,
  pdf,
  onboarding,
  customSurvey,
  freeCall,
  userJourney,
  appPage,
  annotations,
  devicesAccessDialog,
  devicesAccessDialogMobile,
  callFinishedDueTimeLimit,
  callFinishedWaitDialog,
  polls,
};
