import { observable, observableRef } from 'mobx';
import type { ParticipantStore } from '../Participant/ParticipantStore.ts';
import type { RoomStore } from '../Room/RoomStore.ts';

/** One participant draws on what another one shares. */
export interface DrawingSession {
  drawerId: string;
  hostId: string;
  demoId: string;
  status: string;
}

/** Drawing on another participant's screen. */
export class RemoteDrawingStore {
  @observable accessor isSlotAnnotationsPanelVisible = false;
  @observableRef accessor sessions: readonly DrawingSession[] = [];
  @observableRef accessor error: { readonly text: string } | null = null;

  constructor(
    readonly room: RoomStore,
    readonly participantStore: ParticipantStore,
  ) {}

  /** Those who ask to draw on this participant's screen. */
  get waitingForRemoteDrawing() {
    return this.sessions.filter(({ status }) => status === 'confirmation');
  }

  /** The peer draws on what this participant shares. */
  isDrawingActive({ drawerId }: Pick<DrawingSession, 'drawerId'>) {
    const myId = this.room.myPeer?.peerId;
    return this.sessions.some(
      (session) => session.status === 'active' && session.drawerId === drawerId && session.hostId === myId,
    );
  }
  /** Something that the peer drew there can still be taken away. */
  isDrawingErasable(drawer: Pick<DrawingSession, 'drawerId'>) {
    return this.isDrawingActive(drawer);
  }

  isDrawer(peerId: string) {
    return this.sessions.some(({ drawerId, status }) => drawerId === peerId && status === 'active');
  }

  // Not built yet: the room already tells it what it must know.
  async acceptDrawingRequest(_session: Omit<DrawingSession, 'status'>) {}
  async rejectDrawingRequest(_session: Omit<DrawingSession, 'status'>, _reason: 'user_reject') {}
  async acceptDrawingRequestFor(_sessions: readonly DrawingSession[], _isOverlayNeeded: boolean) {}
  async rejectDrawingRequestFor(_sessions: readonly DrawingSession[], _reason: 'user_reject') {}
  async finishDrawing(_drawerId: string) {}
  async deleteDrawerPaths(_drawer: { drawerId: string; notThis: boolean }) {}
  setSlotAnnotationsPanelVisible(_isVisible: boolean) {}
  setActiveTool(_tool: 'pencil' | 'pointer') {}
  reset() {}
}
