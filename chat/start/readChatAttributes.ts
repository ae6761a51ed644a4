/** A page of the chat's own may name the chat that it shows: `<div id="vortaxel-chat" data-channel-id="…">`. */
export function readChatAttributes() {
  const element = globalThis.document?.getElementById('vortaxel-chat');
  return {
    channelIdFromAttr: element?.dataset.channelId,
    appIdFromAttr: element?.dataset.appId,
    apiUrlFromAttr: element?.dataset.apiUrl,
  };
}
