/**
 * Tells the outside counters what people do. Nothing is counted yet: the counters of the page's scripts take these
 * methods over.
 */
export class Marketing {
  trackPageView(_url: string) {}
  reachGoal(_goal: string) {}
  trackStatsEvent(_name: string, _value?: unknown) {}
  trackAbEvent(_name: string, _value: object) {}

  trackUserRegistrationAttempt(_email: string) {}
  trackUserRegistration(_email: string) {}
  trackUserLogin(_email: string) {}
  trackInviteActivation(_inviteId: string) {}

  trackSpaceCreation(_spaceId: string) {}
  trackEnterSpaceAttempt(_spaceId: string) {}
  trackEnterSpace(_spaceId: string) {}
  trackSpaceSearchOpen(_isOpen: boolean) {}

  trackRoomCreation(_roomAlias: string) {}
  trackEnterRoomAttempt(_roomAlias: string) {}
  trackEnterRoom(_roomAlias: string) {}
  trackLeaveRoom(_roomAlias: string) {}
  trackModeratorLeavesRoom(_roomAlias: string) {}
  trackRoomPresence(_roomAlias: string, _tag = '') {}
  trackRoomUnstableConnection(_roomAlias: string) {}
  trackSentChatMessage(_roomAlias: string) {}
  trackRoomSearchOpen(_isOpen: boolean) {}

  trackLeaveEvent(_eventId: string) {}
  trackRoomRecordDownload(_recordName: string) {}
  trackRoomReportDownload(_roomAlias: string) {}
  trackRoomStatsDateSelect() {}
  trackRecordingPlayback(_userStatus: string, _userRole?: string, _userTariff?: string) {}
}
