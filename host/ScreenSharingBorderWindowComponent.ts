import type { RegionRectangle } from './bridge/types.ts';

/** The frame around a shared region of the screen. Region shares can't be started yet, so it is never open. */
export class ScreenSharingBorderWindowComponent {
  readonly isOpened: boolean = false;
  /** The shared part of the display. */
  readonly rect: RegionRectangle | null = null;

  close() {}
}
