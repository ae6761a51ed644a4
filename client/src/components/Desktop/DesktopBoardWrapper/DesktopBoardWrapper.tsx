import { getQueryParam } from '#shared/urlQueryService.ts';
import { getBoardAddress } from '#modules/Demonstrations/getBoardAddress.ts';

/** A board over the whole window, for the frames of the desktop application. Another participant sent its address. */
export const DesktopBoardWrapper = () => (
  // oxlint-disable-next-line react/iframe-missing-sandbox -- that of the frame around this page holds here too
  <iframe
    id="board-iframe-wrapper"
    title="board"
    src={getBoardAddress(getQueryParam('accessLink'))}
    allow="clipboard-read; clipboard-write"
    allowFullScreen
    scrolling="no"
    style={{ display: 'block', width: '100vw', height: '100vh', border: 'none' }}
  />
);
