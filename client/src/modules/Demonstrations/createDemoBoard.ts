import type { AuthStore } from '../Auth/AuthStore.ts';
import { getBrandConfig } from '../Branding/getBrandConfig.ts';
import type { RoomStore } from '../Room/RoomStore.ts';
import { type BoardType, DemoBoard } from './DemoBoard.ts';
import { DemonstrationType } from './DemonstrationType.ts';

export const createDemoBoard = ({ room, auth }: { room: RoomStore; auth: AuthStore }, isBrandBoardOn = false) =>
  new DemoBoard(room, auth, getBoardType(isBrandBoardOn));

/** The brand's own kind of board once the service has switched that on, and the common one until then. */
export const getBoardType = (isBrandBoardOn: boolean): BoardType =>
  isBrandBoardOn ? getBrandConfig().board : DemonstrationType.Miro;
