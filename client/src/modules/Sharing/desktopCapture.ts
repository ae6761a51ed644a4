import { type RegionRectangle, ScreensharingKind } from '#bridge/types.ts';
import type { RoomStore } from '../Room/RoomStore.ts';
import { getDisplayMedia } from '#shared/browserSupport.ts';
import { isMacOS, isVersionLower } from '#shared/clientInfo.ts';
import type { VideoConfigStore } from '../VideoConfig/VideoConfigStore.ts';

/** What the person chose in the desktop application's own dialog. */
export interface DesktopCaptureChoice {
  sourceId: string | null;
  kind: ScreensharingKind;
  withSound: boolean;
}

interface Stores {
  roomStore: Pick<RoomStore, 'type'>;
  participantStore: {
    videoConfigStore: Pick<VideoConfigStore, 'videoConfig'>;
    screenTrackSharing: RegionHolder;
  };
}

interface RegionHolder {
  setScreenRegionToShare(region: RegionRectangle | null): void;
}

/**
 * Lets the page capture what was chosen, whatever the capture is asked for. It stays so until the next choice: the media
 * client captures only after the dialog has done its part.
 */
export function applyChoiceToCapture(choice: DesktopCaptureChoice, stores: Stores) {
  if (navigator.mediaDevices) navigator.mediaDevices.getDisplayMedia = () => captureChoice(choice, stores);
}

export async function captureChoice(
  { sourceId, kind, withSound }: DesktopCaptureChoice,
  { roomStore, participantStore }: Stores,
  capture = getDisplayMedia,
): Promise<MediaStream> {
  if (!capture) throw new Error('Sharing screen is not supported on current device');
  if (!roomStore.type) throw new Error('Room type is unknown');
  const { width, height } = participantStore.videoConfigStore.videoConfig.screenSharingConfig.options;
  if (!sourceId) throw new Error('getDisplayMedia called when sourceId is unknown');

  const { desktopApi } = globalThis;
  try {
    await desktopApi?.setSelectedScreenSource({ selectedKind: kind, selectedSourceId: sourceId });
    if (kind === ScreensharingKind.Region) await followRegion(participantStore.screenTrackSharing);
    return await capture({
      // The computer's sound is no voice, but it holds those of the call: their echo still has to go.
      audio: withSound && !isMacOS && { noiseSuppression: false, autoGainControl: false, ...(await withoutOwnSound()) },
      video: { deviceId: sourceId, width: { max: width }, height: { max: height } },
    });
  } catch (error) {
    // The frame of a region is there already, and windows may be hidden for the picture.
    await desktopApi?.closeScreenSharingPanel();
    // The system may have forbidden it.
    await desktopApi?.showSystemScreenPrivacySettings();
    throw error;
  }
}

/** The others would hear themselves in the sound of the call. Older systems can't leave it out, and may refuse. */
async function withoutOwnSound() {
  const system = await globalThis.desktopApi?.getOSInfo();
  const isPossible = system?.platform === 'win32' && !isVersionLower(system.osVersion, '10.0.20348');
  return isPossible && { restrictOwnAudio: true };
}

/** The application keeps every listener for the life of the page, so it gets one. */
let followed: RegionHolder | undefined;

async function followRegion(sharing: RegionHolder) {
  const isFirst = !followed;
  followed = sharing;
  const region = await globalThis.desktopApi?.getRegion();
  // Never that of the time before: it may lie on another display.
  sharing.setScreenRegionToShare(isWhole(region) ? region : null);
  if (!isFirst) return;
  globalThis.desktopApi?.onRegionChange((next) => {
    if (isWhole(next)) followed?.setScreenRegionToShare(next);
  });
}

const isWhole = (region: RegionRectangle | null | undefined): region is RegionRectangle =>
  Boolean(region) && sides.every((side) => Number.isFinite(region![side]));

const sides = ['left', 'top', 'width', 'height'] as const;
