/*
 * Turns the drawn size of a video into the number of the spatial layer to receive. New sizes,
 * locking and unlocking all end in `applyLayer`, which lists the layers with a known size, picks
 * one and hands its number to the switch monitor. The last size and the lock are kept between
 * calls, so either can change without the other being given again. Once disposed, or when the
 * track has ended, the controller asks for nothing and answers with nulls.
 */
import type { ReceivedTrack } from '#media-client/types.ts';
import { logger } from '../Telemetry/logger.ts';
import { LayerSwitchMonitor } from './LayerSwitchMonitor.ts';
import { selectPreferredLayer, type DrawnSize, type Resolution } from './videoLayerSelector.ts';

export interface LayerAdjustment {
  /**
   * Null when nothing was asked for: no usable layer, no size yet, or an error on the way.
   */
  requestedLayer: number | null;
  /**
   * Can be null beside a requested layer, when the lock forces layer 0 and that layer has no known
   * size.
   */
  requestedResolution: Resolution | null;
  /** What arrives now. */
  currentLayer: number | null;
}

/** Receives a video in the size at which it is drawn, and no larger. */
export class VideoLayerController {
  readonly switchMonitor: LayerSwitchMonitor;
  isLockedToLowestLayer = false;
  lastParams: DrawnSize | null = null;
  disposed = false;

  constructor(readonly peerTrack: ReceivedTrack) {
    if (peerTrack.kind !== 'video') throw new Error('VideoLayerController can only be used with video tracks');
    this.switchMonitor = new LayerSwitchMonitor(peerTrack);
  }

  /** The tile calls this with every new size. */
  adjustVideoToParams(params: DrawnSize): LayerAdjustment {
    // Kept even if it can't be applied now, since `unlock` chooses by it later.
    this.lastParams = params;
    return this.applyLayer();
  }

  lockToLowestLayer() {
    if (this.isLockedToLowestLayer) return;
    this.isLockedToLowestLayer = true;
    this.applyLayer();
  }

  unlock() {
    if (!this.isLockedToLowestLayer) return;
    this.isLockedToLowestLayer = false;
    // Without any size so far this changes nothing, and the low layer stays until the tile reports
    // one.
    this.applyLayer();
  }

  getCurrentLayer(): number | null {
    // Layer 0 is a valid answer, so callers must compare with null and not test for truth.
    return this.isAdjustableVideoTrack() ? (this.peerTrack.consumer.currentSpatialLayer ?? null) : null;
  }

  dispose() {
    if (this.disposed) return;
    // From here on `isAdjustableVideoTrack` is false, which keeps later calls away from the
    // disposed monitor.
    this.disposed = true;
    this.switchMonitor.dispose();
  }

  applyLayer(): LayerAdjustment {
    // The current layer is read before the request, so the result can still show the old layer
    // next to the new request.
    const unchanged = { requestedLayer: null, requestedResolution: null, currentLayer: this.getCurrentLayer() };
    const candidates = this.isAdjustableVideoTrack() ? this.getUsableLayers() : [];
    if (candidates.length === 0) return unchanged;

    try {
      const requestedLayer = this.chooseLayer(candidates);
      if (requestedLayer === null) return unchanged;
      this.switchMonitor.ensureLayer(requestedLayer);
      // A forced layer 0 may be missing from the candidates, hence the empty fallback.
      const { width, height } = candidates.find(({ layer }) => layer === requestedLayer) ?? {};
      const requestedResolution = width && height ? { width, height } : null;
      return { ...unchanged, requestedLayer, requestedResolution };
    } catch (error) {
      logger.debug('VideoLayerController: Failed to adjust video layers', {
        case: 'applyLayer()',
        error,
        trackLabel: this.peerTrack.label,
        trackId: this.peerTrack.mediaStreamTrack.id,
        isLockedToLowestLayer: this.isLockedToLowestLayer,
        ...this.lastParams,
      });
      // An error while choosing or asking does not reach the tile; it gets the same answer as when
      // there is nothing to do.
      return unchanged;
    }
  }

  isAdjustableVideoTrack(): boolean {
    const { kind, mediaStreamTrack } = this.peerTrack;
    return !this.disposed && kind === 'video' && mediaStreamTrack.readyState !== 'ended';
  }

  private chooseLayer(candidates: readonly NumberedLayer[]): number | null {
    // Comes before the check for a size, so that the lock works before the first drawing.
    if (this.isLockedToLowestLayer) return LOWEST_LAYER;
    if (!this.lastParams) return null;
    // The selector answers with a position in `candidates`, not a layer number: with sizes for
    // layers 1 and 2 only, position 0 means layer 1. `applyLayer` has made sure that the list is
    // not empty.
    return candidates[selectPreferredLayer(candidates, this.lastParams)]!.layer;
  }

  /** Layers without a size can't be chosen, but they keep their place in the numbering. */
  private getUsableLayers(): NumberedLayer[] {
    // A width or height of 0 counts as no size too.
    const layers = this.peerTrack.consumer.availableSpatialLayers ?? [];
    return layers.flatMap(({ width, height }, layer) => (width && height ? { layer, width, height } : []));
  }
}

interface NumberedLayer extends Resolution {
  layer: number;
}

/**
 * Fixed, and not the first usable layer: the lock asks for 0 even if its size is unknown.
 */
const LOWEST_LAYER = 0;
