import common from './common.en.ts';
import join from './join.en.ts';
import auth from './auth.en.ts';
import moderator from './moderator.en.ts';
import errors from './errors.en.ts';
import room from './room.en.ts';
import event from './event.en.ts';
import warnings from './warnings.en.ts';
import invites from './invites.en.ts';
import integration from './integration.en.ts';
import chat from './chat.en.ts';
import admin from './admin.en.ts';
import records from './records.en.ts';
import userProfile from './userProfile.en.ts';
import payment from './payment.en.ts';
import unsupportedBrowser from './unsupportedBrowser.en.ts';
import wordsEnding from './wordsEnding.en.ts';
import pulse from './pulse.en.ts';
import statistics from './statistics.en.ts';
import safariRequestStorageAccess from './safariRequestStorageAccess.en.ts';
import thanksPage from './thanksPage.en.ts';
import waitingRoom from './waitingRoom.en.ts';
import userRequests from './userRequests.en.ts';
import announcements from './announcements.en.ts';
import breakoutRooms from './breakoutRooms.en.ts';
import userList from './userList.en.ts';
import events from './events.en.ts';
import language from './language.en.ts';
import theme from './theme.en.ts';
import afterRegisterPopup from './afterRegisterPopup.en.ts';
import calls from './calls.en.ts';
import deviceSettings from './deviceSettings.en.ts';
import desktop from './desktop.en.ts';
import sizeInBytes from './sizeInBytes.en.ts';
import referralCode from './referralCode.en.ts';
import feedback from './feedback.en.ts';
import remoteControl from './remoteControl.en.ts';
import remoteDrawing from './remoteDrawing.en.ts';
import participantRename from './participantRename.en.ts';
import slotsView from './slotsView.en.ts';
import slotsPin from './slotsPin.en.ts';
import usersRoles from './usersRoles.en.ts';
import pdf from './pdf.en.ts';
import onboarding from './onboarding.en.ts';
import customSurvey from './customSurvey.en.ts';
import freeCall from './freeCall.en.ts';
import userJourney from './userJourney.en.ts';
import appPage from './appPage.en.ts';
import annotations from './annotations.en.ts';
import devicesAccessDialog from './devicesAccessDialog.en.ts';
import devicesAccessDialogMobile from './devicesAccessDialogMobile.en.ts';
import callFinishedDueTimeLimit from './callFinishedDueTimeLimit.en.ts';
import callFinishedWaitDialog from './callFinishedWaitDialog.en.ts';
import polls from './polls.en.ts';

/** Every English text, group by group. */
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
