import { isDesktopApp } from '#shared/clientInfo.ts';
import { getBoardWrapperUrl } from '#modules/Branding/appLinks.ts';
import { getBoardAddress } from '#modules/Demonstrations/getBoardAddress.ts';
import { hotkeysManager } from '#modules/Hotkeys/HotkeysManager.ts';

/**
 * The board under a link that another participant sent: nothing but boards is shown. In the desktop application it stands
 * in a page of the web client's origin, without which it would have no cookies.
 */
export const BoardFrame = ({ link, title, id }: { link: string; title: string; id?: string }) => {
  const address = getBoardAddress(link);
  return (
    <iframe
      ref={hotkeysManager.watchFrame}
      id={id}
      title={title}
      src={address && isDesktopApp() ? getBoardWrapperUrl(address) : address}
      allow="clipboard-read; clipboard-write"
      // All that a board does, but not to lead the page of the room elsewhere.
      // oxlint-disable-next-line react/iframe-missing-sandbox -- boards stand on another origin and need what they store there
      sandbox="allow-scripts allow-same-origin allow-forms allow-modals allow-downloads allow-popups allow-popups-to-escape-sandbox allow-storage-access-by-user-activation"
      allowFullScreen
      scrolling="no"
      style={{ display: 'block', width: '100%', height: '100%', border: 'none' }}
    />
  );
};
