import { getQueryParam } from '../../modules/Shared/urlQueryService.ts';
import { getBoardAddress } from './getBoardAddress.ts';

/** A board over the whole window, for the frames of the desktop application. Another participant sent its address. */
export const DesktopBoardWrapper = () => (
  <iframe
    id="board-iframe-wrapper"
    title="board"
    src={getBoardAddress(getQueryParam('accessLink'))}
    allowFullScreen
    scrolling="no"
    style={{ display: 'block', width: '100vw', height: '100vh', border: 'none' }}
  />
);
