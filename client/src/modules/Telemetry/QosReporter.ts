import { settings } from '../../settings.ts';
import { type RootStore, rootStore } from '../Root/RootStore.ts';
import { getClientInfo, getUnsupportedOSInfo } from '../Shared/clientInfo.ts';
import { getClientUniqueId, getTabId } from '../Shared/identifiers.ts';
import { getQueryParam } from '../Shared/urlQueryService.ts';

/** Tells the service how people get into their calls. A report that is lost is lost. */
export class QosReporter {
  readonly uaInfo = getClientInfo();
  readonly tabId = getTabId();
  readonly isUnSupportedOS = getUnsupportedOSInfo().isUnSupportedOS;
  clientId = getClientUniqueId();

  constructor(readonly rootStore: RootStore) {}

  reportRoomJoinAttempt = () => this.report('join_attempt', 'room');
  reportPageReloadInCall = () => this.report('room_reload', 'room');
  reportParticipantNameInputNavigation = () => this.report('participant_name_input', 'room');
  reportDevicesAccessRequest = () => this.report('devices_access_request', 'device');
  reportDevicesAccessDenied = () => this.report('devices_access_denied', 'device');

  private report(type: string, category: QosEventCategory, ownFields: object = {}) {
    const { pelQuintAnalyticsApiClient, participantStore, roomStore, userStore } = this.rootStore;
    const item = {
      type,
      category,
      ...ownFields,
      timestamp: new Date().toISOString(),
      clientId: this.clientId,
      tabId: this.tabId,
      participantId: participantStore.id,
      roomId: roomStore.id ?? undefined,
      spaceId: roomStore.spaceId ?? undefined,
      tag: this.getEventTag(),
      roomType: roomStore.type ?? undefined,
      userId: userStore.id,
      callId: roomStore.calls.callId,
      ua: this.uaInfo,
      version: globalThis.qmr?.version,
    };
    void pelQuintAnalyticsApiClient.analytics.sendQoSEvents([item]);
  }

  private getEventTag(): string | undefined {
    if (this.isUnSupportedOS) return 'unsupported_os';
    const { spaceId } = this.rootStore.roomStore;
    const isOfOrganisation = spaceId !== null && settings.organisationSpaces.includes(spaceId);
    return getQueryParam('sessionTag') || (isOfOrganisation ? 'gumbrathok' : undefined);
  }
}

type QosEventCategory = 'general' | 'room' | 'device' | 'media' | 'chat' | 'connection';

export const qosReporter = new QosReporter(rootStore);
