/*
 * Turns the chat's settings into the address and options that the Centrifuge client is created
 * with. Transport endpoints win over the plain socketUrl and keep their order. The length of
 * configuredTransportOrder matters as well: the socket store counts transport errors against it
 * before it reports a failed connection.
 */
import type { ChatAppSettings } from '../models/ChatAppSettings.ts';
import type { TransportEndpointRecord } from '../models/records.ts';

export interface SocketOptions {
  socketUrl: string;
  /** One address, or transports that are tried in order. */
  centrifugeEndpoint: string | TransportEndpointRecord[];
  socketTransportEndpoints: TransportEndpointRecord[];
  centrifugeOptions: { emulationEndpoint?: string };
  configuredTransportOrder: string[];
}

type SocketSettings = Pick<ChatAppSettings, 'socketUrl' | 'socketEmulationEndpoint'> &
  Partial<Pick<ChatAppSettings, 'socketTransportEndpoints'>>;

export function buildSocketOptions(settings: SocketSettings): SocketOptions {
  const { socketUrl, socketEmulationEndpoint: emulationEndpoint } = settings;
  // Entries without an endpoint are dropped, so a list of nothing else leads to socketUrl, just as
  // a missing list does.
  const socketTransportEndpoints = (settings.socketTransportEndpoints ?? [])
    .filter(({ endpoint }) => endpoint)
    .map(({ transport, endpoint }) => ({ transport, endpoint }));

  if (socketTransportEndpoints.length) {
    return {
      socketUrl,
      centrifugeEndpoint: socketTransportEndpoints,
      socketTransportEndpoints,
      centrifugeOptions: emulationEndpoint ? { emulationEndpoint } : {},
      configuredTransportOrder: socketTransportEndpoints.map(({ transport }) => transport),
    };
  }
  // The page's address is the base for a relative socketUrl and has no effect on an absolute one.
  // Where there is no location, a relative one throws.
  const address = new URL(socketUrl, globalThis.location?.href);
  address.searchParams.set('cf_protocol_version', 'v2');
  return {
    socketUrl,
    centrifugeEndpoint: address.href,
    socketTransportEndpoints,
    centrifugeOptions: {},
    configuredTransportOrder: ['websocket'],
  };
}
