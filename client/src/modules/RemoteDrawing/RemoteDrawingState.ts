/*
 * Keeps the state of one drawer on one shared video and opens the channel for the strokes once
 * drawing is granted. The status given at construction turns active in startRemoteDrawingSession,
 * which builds the channel from the stored params. From then on the channel's callbacks switch the
 * flag for visible drawing on and off. The owner calls dispose when the session ends.
 */
import { action, computed, observable, observableRef } from 'mobx';
import { logger } from '../Telemetry/logger.ts';
import { RemoteDrawingSession, type RemoteDrawingSessionParams } from './RemoteDrawingSession.ts';

export const RemoteSessionStatus = {
  /** This participant asked and waits. */
  Requested: 'requested',
  /** Somebody asks this participant. */
  Confirmation: 'confirmation',
  Active: 'active',
} as const;
export type RemoteSessionStatus = (typeof RemoteSessionStatus)[keyof typeof RemoteSessionStatus];

/** Who draws on what of whom. */
export interface DrawingParties {
  hostId: string;
  drawerId: string;
  /** The producer id of the shared video. */
  demoId: string;
}

type StateParams = DrawingParties &
  Pick<RemoteDrawingSessionParams, 'centrifuge' | 'isCustomVideoTrackDrawing' | 'onClosed'> & {
    status: RemoteSessionStatus;
  };

/** One drawer on one demonstration, from the request on. */
export class RemoteDrawingState implements DrawingParties {
  readonly hostId: string;
  readonly drawerId: string;
  readonly demoId: string;
  @observable accessor status: RemoteSessionStatus;
  /**
   * Null until a channel is opened, after dispose, and when opening failed, so readers must allow
   * for null even while the status is active.
   */
  @observableRef accessor remoteDrawingSession: RemoteDrawingSession | null = null;
  /** The one who shares sees something that was drawn in this session. */
  @observable accessor hasDrawerPaths = false;

  constructor(private readonly params: StateParams) {
    this.hostId = params.hostId;
    this.drawerId = params.drawerId;
    this.demoId = params.demoId;
    this.status = params.status;
  }

  /** It is about this participant's own shared file. */
  get isCustomVideoTrackDrawing() {
    return this.params.isCustomVideoTrackDrawing;
  }
  @computed get isActive() {
    return this.status === RemoteSessionStatus.Active;
  }
  @computed get isBusy() {
    return !this.isActive;
  }

  /**
   * All three ids must match: the same drawer and host on another demonstration count as different
   * parties.
   */
  isBetween({ hostId, drawerId, demoId }: DrawingParties) {
    return this.hostId === hostId && this.drawerId === drawerId && this.demoId === demoId;
  }

  @action markDrawerPaths() {
    this.hasDrawerPaths = true;
  }
  @action clearDrawerPaths() {
    this.hasDrawerPaths = false;
  }

  @action startRemoteDrawingSession(channel: string, isDrawer: boolean) {
    const { drawerId, demoId, params } = this;
    this.status = RemoteSessionStatus.Active;
    // A repeated start would otherwise leave the earlier channel open beside the new one.
    this.dispose();
    try {
      this.remoteDrawingSession = new RemoteDrawingSession({
        channel,
        isDrawer,
        drawerId,
        demoId,
        centrifuge: params.centrifuge,
        isCustomVideoTrackDrawing: params.isCustomVideoTrackDrawing,
        onClosed: params.onClosed,
        onDrawerPaths: () => this.markDrawerPaths(),
        onDrawerPathsDeleted: () => this.clearDrawerPaths(),
      });
    } catch (error) {
      // The status stays active here although there is no channel, and the caller gets no
      // exception.
      logger.error('Remote drawing: Failed to open a session', { case: 'startRemoteDrawingSession', error });
    }
  }

  /**
   * Can be called repeatedly. Status and hasDrawerPaths keep their values, so ending a session for
   * others also means removing it from their list.
   */
  @action dispose() {
    this.remoteDrawingSession?.dispose();
    this.remoteDrawingSession = null;
  }
}
