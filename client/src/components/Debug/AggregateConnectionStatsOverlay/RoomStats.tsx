/*
 * Lists the names and ids by which the service knows the call and the person, under a link to the
 * channel's dashboard. It reads them from the stores as an observer, so it keeps no copy.
 */
import { observer } from 'mobx-react-lite';
import { useStores } from '#modules/Root/StoresContext.ts';
import { settings } from '../../../settings.ts';

/** Where the call is served, and who the person is to the service. */
export const RoomStats = observer(() => {
  const { participantStore, roomStore, userStore } = useStores();
  const { datacenterName, nodeId } = participantStore.client.meta;
  // The keys are the labels on screen. An empty value shows as a dash.
  const lines = {
    'dc name': datacenterName,
    nodeId,
    channelId: roomStore.channelId,
    roomId: roomStore.id,
    spaceId: roomStore.spaceId,
    accountId: userStore.accountId,
    plan_alias: userStore.planAlias,
  };
  const dashboard = `${settings.monitoringOrigin}/d/channel-overview/mediaserver-channel-overview`;
  // Encodes the id for the address; without a channel the variable is sent empty.
  const query = new URLSearchParams({ 'var-channelId': roomStore.channelId ?? '' });
  return (
    <>
      <a href={`${dashboard}?${query}`} target="_blank" rel="noopener noreferrer">
        Observe channel state
      </a>
      {Object.entries(lines).map(([name, value]) => (
        <div key={name}>
          {name}: {value || '-'}
        </div>
      ))}
    </>
  );
});
