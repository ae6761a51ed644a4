import {
  PIP_CELL_HEIGHT,
  type PipFrameData,
  type PipSlotRenderData,
  type PipTemplates,
  type PipTransform,
} from './pipFrame.ts';
import type { VideoFrameProvider } from './VideoFrameProvider.ts';

/** Gathers what the grid of the call shows. */
export class PipFrameSource {
  constructor(private readonly params: PipFrameSourceParams) {}

  prepareFrameData(): PipFrameData {
    const { slots: grid, templates } = this.params;
    const mySlot = this.getSlotRenderData(grid.mySlot);
    const dynamicSlot = this.getSlotRenderData(grid.dynamicSlot);
    const places = Math.max(...templates.keys()) - (dynamicSlot ? 1 : 0);
    const slots = grid.forPiP.slice(0, places).map((slot) => this.getSlotRenderData(slot));

    const count = slots.length + (dynamicSlot ? 1 : 0);
    const isSingleHeight = !mySlot || count === 0;
    return {
      mySlot,
      dynamicSlot,
      slots,
      templateGrid: templates.get(count)?.grid ?? [],
      isSingleHeight,
      outputHeight: isSingleHeight ? PIP_CELL_HEIGHT : 2 * PIP_CELL_HEIGHT,
    };
  }

  private getSlotRenderData(slot: PipGridSlot | null): PipSlotRenderData | null {
    if (!slot) return null;
    const { videoFrameProvider } = this.params;
    const frame = videoFrameProvider ? readTrack(slot, videoFrameProvider) : findPicture(slot);
    if (frame === undefined) return null;
    const { slotId, peer, transformParams } = slot;
    return { frame, slotId, peer: { name: peer.name ?? '', peerId: peer.peerId }, transformParams };
  }
}

export interface PipFrameSourceParams {
  slots: PipGridSlots;
  templates: PipTemplates;
  /** Without it the pictures come from the video elements of the page. */
  videoFrameProvider: VideoFrameProvider | null;
}

/** The tiles of the call that the small window shows. */
export interface PipGridSlots {
  readonly mySlot: PipGridSlot | null;
  readonly dynamicSlot: PipGridSlot | null;
  readonly forPiP: readonly PipGridSlot[];
}

interface PipGridSlot {
  readonly slotId: string;
  readonly isDynamicSlot: boolean;
  readonly videoTrackLabel: string;
  readonly peer: {
    readonly name?: string;
    readonly peerId: string;
    readonly publishers: { get(label: string): { readonly kind: string; readonly paused: boolean } | undefined };
  };
  readonly videoTrack: PipVideoTrack | null;
  readonly transformParams: PipTransform;
}

export interface PipVideoTrack {
  readonly isMuted: boolean;
  readonly track: MediaStreamTrack;
  unmute(): Promise<void>;
}

function isVideoActive({ peer, videoTrackLabel }: PipGridSlot) {
  const publisher = peer.publishers.get(videoTrackLabel);
  return publisher?.kind === 'video' && !publisher.paused;
}

/** A copy: the provider keeps its own frame. Undefined while there is none. */
function readTrack(slot: PipGridSlot, provider: VideoFrameProvider) {
  const { videoTrack } = slot;
  if (videoTrack?.isMuted) void videoTrack.unmute();
  provider.startTrack(videoTrack);
  return isVideoActive(slot) ? provider.getLatestFrame(videoTrack?.track.id)?.clone() : undefined;
}

/** Undefined while there is none. The speaker's tile has its place even then, but only as long as the camera is on. */
function findPicture(slot: PipGridSlot): HTMLVideoElement | null | undefined {
  if (slot.isDynamicSlot && !isVideoActive(slot)) return undefined;
  const element = document.querySelector<HTMLVideoElement>(`[data-slot-id="${CSS.escape(slot.slotId)}"] video`);
  if (element && element.videoWidth > 0 && element.readyState >= element.HAVE_CURRENT_DATA) return element;
  return slot.isDynamicSlot ? null : undefined;
}
