import type { AuthStore } from '../Auth/AuthStore.ts';
import { getBrandConfig } from '../Branding/getBrandConfig.ts';
import type { RoomStore } from '../Room/RoomStore.ts';
import type { BoardType, DemoBoard } from './DemoBoard.ts';
import { DemonstrationType } from './DemonstrationType.ts';
import { Microboard } from './Microboard.ts';
import { MiroBoard } from './MiroBoard.ts';

export function createDemoBoard(
  { room, auth }: { room: RoomStore; auth: AuthStore },
  isBrandBoardOn = false,
): DemoBoard {
  const isMiro = getBoardType(isBrandBoardOn) === DemonstrationType.Miro;
  return isMiro ? new MiroBoard(room, auth) : new Microboard(room, auth);
}

/** The brand's own kind of board once the service has switched that on, and the common one until then. */
export const getBoardType = (isBrandBoardOn: boolean): BoardType =>
  isBrandBoardOn ? getBrandConfig().board : DemonstrationType.Miro;
