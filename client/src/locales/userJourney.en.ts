/**
 * English texts that lead a person from the first room, through settings and invitation, to what
 * follows a call. The nesting is part of a text's key, as in `postCall.noShow.title`, so moving a
 * text changes the key its callers must use. After a call the texts split by outcome: `recorded`
 * repeats those of `successful` and adds one for sharing the recording, while `noShow` has its
 * own. `linkCopied` stands both under `invite` and under `postCall`, so a new wording has to be
 * made twice. `inviteText` ends in a blank, which keeps whatever is appended apart from it.
 */
export default {
  title: 'Your first meeting room is ready',
  subtitle: "Send the link to participants — and you're good to go",
  inviteGuest: 'Invite participant',
  startMeeting: 'Start meeting',
  featureRecord: 'Record meeting in one click',
  featureScreenShare: 'Screen sharing',
  featureChat: 'Chat and reactions',
  skip: 'Skip',
  settings: {
    title: 'Meeting settings',
    waitingRoom: 'Waiting room (admin can let participants in when ready)',
    collectEmail: 'Request participant email when joining the meeting',
    collectPhone: 'Request participant phone when joining the meeting',
  },
  invite: {
    title: 'Invite participant',
    subtitle: 'Choose how to send the invitation',
    telegram: 'Telegram',
    email: 'Email',
    copyLink: 'Copy link only',
    linkCopied: 'Link copied',
    inviteText: 'Join my meeting: ',
  },
  postCall: {
    returnToRoom: 'Return to the room',
    linkCopied: 'Link copied',
    scheduleWithParticipant: 'Schedule next meeting with this participant',
    calendarEventTitle: 'Next meeting',
    footerNote:
      'The room keeps its chat history and documents. For confidential meetings with different participants, we recommend creating separate rooms.',
    successful: {
      title: 'Meeting ended',
      newMeeting: 'Create new meeting',
      scheduleNext: 'Schedule next meeting',
    },
    recorded: {
      title: 'Meeting ended',
      newMeeting: 'Create new meeting',
      scheduleNext: 'Schedule next meeting',
      shareRecording: 'Share recording',
    },
    newMeetingModal: {
      addToCalendar: 'Add to calendar',
      titleNoShow: 'Invite participant',
      titleValid: 'Schedule next meeting',
    },
    noShow: {
      title: 'It seems no one showed up',
      newMeeting: 'Create new meeting',
      saveLink: 'Save link for the next call',
    },
  },
};
