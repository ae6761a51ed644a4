/*
 * Decides which tiles may be magnified and keeps one zoom session per slotId, made lazily by the
 * first zoom step or by binding an element. Reads such as isZoomed and getState fall back to the
 * unmagnified state when a tile has no session or is no longer zoomable. The bind methods hand DOM
 * elements to the session; unbind and clearAll dispose it so that its listeners go. canUseZoom
 * only answers callers: zoomIn and zoomOut check isSlotZoomable, not remote control or drawing.
 */
import { action, observable } from 'mobx';
import { DemoSlotZoomSession, INITIAL_ZOOM_STATE } from './DemoSlotZoomSession.ts';
import type { FullScreenSlot } from './FullScreenSlot.ts';
import type { GridRoom } from './gridParams.ts';
import type { PeerTrackSlot } from './PeerTrackSlot.ts';
import type { Slot } from './Slot.ts';

/** Magnified demonstrations: which tiles can be looked at closely, and how each of them is now. Nobody else sees it. */
export class DemoSlotZoom {
  /**
   * Keyed by slotId, so a session outlives a Slot object replaced under the same id. With deep
   * off, MobX tracks which sessions exist, while each session observes its own state.
   */
  private readonly sessions = observable.map<string, DemoSlotZoomSession>(undefined, { deep: false });

  constructor(
    private readonly room: GridRoom,
    private readonly fullScreen: FullScreenSlot,
  ) {}

  /** Not while this participant works on the picture by other means. */
  canUseZoom(slot: Slot): boolean {
    return this.isSlotZoomable(slot) && !this.isRemoteControlBlockingZoom(slot) && !this.isDrawingBlockingZoom(slot);
  }
  isZoomed(slot: Slot): boolean {
    return this.getForSlot(slot)?.isZoomed ?? false;
  }
  getState(slot: Slot) {
    return this.getForSlot(slot)?.state ?? INITIAL_ZOOM_STATE;
  }
  canZoomIn(slot: Slot): boolean {
    // A tile without a session stands at the smallest scale, so it can be zoomed in but not out.
    return this.isSlotZoomable(slot) && (this.getForSlot(slot)?.canZoomIn() ?? true);
  }
  canZoomOut(slot: Slot): boolean {
    return this.getForSlot(slot)?.canZoomOut() ?? false;
  }

  zoomIn(slot: Slot) {
    if (this.isSlotZoomable(slot)) this.getOrCreateSession(slot).zoomIn();
  }
  zoomOut(slot: Slot) {
    if (this.isSlotZoomable(slot)) this.getOrCreateSession(slot).zoomOut();
  }
  /** Also for a tile that can't be magnified any more. */
  reset(slot: Slot) {
    this.sessions.get(slot.slotId)?.reset();
  }

  resetForDemoId(demoId: string, slots: readonly Slot[]) {
    // The id is matched against the producer of the tile's video track; a demonstration without a
    // tile among these slots changes nothing.
    const shown = slots.find((slot) => slot.isPeerSlot() && producerIdOf(slot) === demoId);
    if (shown) this.reset(shown);
  }
  resetForControlledScreenShare(peerId: string, slots: readonly Slot[]) {
    const shown = slots.find((slot) => slot.isPeerSlot() && slot.isScreenSharingSlot && slot.peer.peerId === peerId);
    if (shown) this.reset(shown);
  }
  @action
  clearAll() {
    // Disposal comes first: once the map is empty, the sessions can't be reached from here to take
    // their listeners off.
    for (const session of this.sessions.values()) session.dispose();
    this.sessions.clear();
  }

  /** Null when the element goes. Another one may have taken its place by then, and stays. */
  bindViewport(slot: Slot, element: HTMLElement | null) {
    if (element) {
      if (this.isSlotZoomable(slot)) this.getOrCreateSession(slot).bindViewport(element);
      return;
    }
    const session = this.sessions.get(slot.slotId);
    // A viewport still in the document belongs to the element that came later; only a detached one
    // is let go.
    if (session && !session.hasConnectedViewport()) session.bindViewport(null);
  }
  bindWheelZone(slot: Slot, element: HTMLElement | null, isEnabled: boolean) {
    this.sessionToBind(slot, element, isEnabled)?.bindWheel(element, isEnabled);
  }
  bindPointerZone(slot: Slot, element: HTMLElement | null, isEnabled: boolean) {
    this.sessionToBind(slot, element, isEnabled)?.bindPointerZone(element, isEnabled);
  }
  @action
  unbind(slot: Slot) {
    const session = this.sessions.get(slot.slotId);
    // The same guard keeps the session, with its scale, for an element that has already taken
    // over.
    if (!session || session.hasConnectedViewport()) return;
    session.dispose();
    this.sessions.delete(slot.slotId);
  }

  isSlotZoomable(slot: Slot): boolean {
    if (!slot.isPeerSlot()) return false;
    // A tile that can't zoom in the grid may still do so while it fills the screen.
    return slot.canZoom || (this.fullScreen.slot === slot && this.isPeerDemoZoomable(slot));
  }
  /** What others show, and the own screen. */
  isPeerDemoZoomable(slot: PeerTrackSlot): boolean {
    const isDemo = slot.isScreenVideoSlot || (slot.isCustomVideoSlot && !slot.peer.isMe);
    return isDemo && Boolean(slot.videoTrack?.track);
  }
  isRemoteControlBlockingZoom(slot: Slot): boolean {
    const { isController, remoteControlSession, controlledId } = this.room.remoteControl;
    if (!isController || !remoteControlSession || !slot.isPeerSlot()) return false;
    return slot.isScreenSharingSlot && slot.peer.peerId === controlledId;
  }
  isDrawingBlockingZoom(slot: Slot): boolean {
    const drawnId = getDrawnDemoId(this.room);
    // Without the Boolean check, an undefined drawn id would equal the undefined producer id of a
    // tile that has no video, and block it.
    return Boolean(drawnId) && slot.isPeerSlot() && producerIdOf(slot) === drawnId;
  }

  getForSlot(slot: Slot): DemoSlotZoomSession | null {
    // A session left from when the tile was zoomable is hidden, not deleted.
    return this.isSlotZoomable(slot) ? (this.sessions.get(slot.slotId) ?? null) : null;
  }
  @action
  getOrCreateSession(slot: Slot): DemoSlotZoomSession {
    const known = this.sessions.get(slot.slotId);
    if (known) return known;
    const session = new DemoSlotZoomSession();
    this.sessions.set(slot.slotId, session);
    return session;
  }

  private sessionToBind(slot: Slot, element: HTMLElement | null, isEnabled: boolean) {
    // Taking listeners off needs no new session: a null element or a disabled zone goes to the
    // existing one, if there is one.
    const isWanted = element && isEnabled && this.isSlotZoomable(slot);
    return isWanted ? this.getOrCreateSession(slot) : this.sessions.get(slot.slotId);
  }
}

/** The demonstration that this participant draws on, while the tools for it are on the screen. */
export function getDrawnDemoId({ myPeer, remoteDrawing }: GridRoom): string | undefined {
  if (!myPeer || !remoteDrawing.isSlotAnnotationsPanelVisible) return undefined;
  return remoteDrawing.sessions.find(({ drawerId, status }) => drawerId === myPeer.peerId && status === 'active')
    ?.demoId;
}

const producerIdOf = ({ videoTrack }: PeerTrackSlot) => videoTrack?.peerTrack.consumer.producerId;
