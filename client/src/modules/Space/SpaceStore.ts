/*
 * Holds the current space with the person's role in it, and activates invites to spaces. Loading
 * replaces the space only when data arrives, and the role getters are derived from it. Both ways
 * of accepting an invite go through one activation step, which throws on failure. They differ in
 * how they report that: one posts an app error, the other logs it and carries on as if there were
 * no invite.
 */
import { isAxiosError } from 'axios';
import { action, computed, observable, observableRef } from 'mobx';
import { AccessLinks } from '../AccessLinks/AccessLinks.ts';
import { ErrorCode } from '../Api/errorCodes.ts';
import { lock } from '../Api/lock.ts';
import { pelQuintApiClient } from '../Api/PelQuintApiClient.ts';
import { eventBus } from '../Bus/eventBus.ts';
import type { SpaceInfo } from '../Api/records.ts';
import { isSpaceAdminRole, SpaceRole } from '#shared/roles.ts';
import { AppEvent } from '#shared/busEvents.ts';
import { addDiagnostics } from '#shared/diagnostics.ts';
import { logger } from '../Telemetry/logger.ts';
import type { Metrics } from '../Telemetry/Metrics.ts';

/** The space that the person works in: that of the room, or the one whose page is open. */
export class SpaceStore {
  @observableRef accessor space: SpaceInfo | null = null;
  @observable accessor isBusy = false;
  /**
   * Set once an activation succeeds, and kept until resetInviteStatus, whatever happens to the
   * space.
   */
  @observable accessor _isInviteActivated = false;
  readonly accessLinks = new AccessLinks();

  constructor(readonly metrics: Metrics) {}

  @computed get isInviteActivated() {
    return this._isInviteActivated;
  }

  @computed get isSpaceOwner() {
    return this.space?.roleInSpace === SpaceRole.Owner;
  }

  @computed get isSpaceAdmin() {
    return isSpaceAdminRole(this.space?.roleInSpace);
  }

  @computed get chatToken() {
    return this.space?.chatToken;
  }

  /**
   * Also puts the id and name into the diagnostics; a null space passes both as undefined.
   */
  @action setSpaceInfo({ space }: { space: SpaceInfo | null }) {
    this.space = space;
    addDiagnostics({ spaceId: space?.id, spaceName: space?.name });
  }

  @action reset() {
    this.space = null;
  }

  @lock('isBusy')
  async loadSpaceInfo(spaceId: string) {
    // Without data the space loaded before stays, so callers cannot take a settled promise as
    // proof that the new one is there.
    const { data } = await pelQuintApiClient.space.getSpaceById(spaceId);
    if (data) this.setSpaceInfo({ space: data });
    else logger.error('Spaces: Failed to load space info', { spaceId, case: 'loadSpaceInfo' });
  }

  /** For a signed-in person on an invite's page. A failure shows on the error page. */
  async activateSpaceInvite(spaceId: string, inviteId: string): Promise<boolean> {
    try {
      await this.performInviteActivation(spaceId, inviteId);
      return true;
    } catch (error) {
      // An error without a response has no status. It is looked up as 0, which has no entry, and
      // so ends as SOMETHING_WENT_WRONG.
      const status = isAxiosError(error) ? error.response?.status : undefined;
      eventBus.post(AppEvent.Error, inviteErrors[status ?? 0] ?? ErrorCode.SOMETHING_WENT_WRONG);
      return false;
    }
  }

  /** Whoever joins a space as its moderator needs no first space of their own. */
  async activateSpaceInviteForJustSignedUpUser(signUp: { email: string; inviteId?: string; inviteSpaceId?: string }) {
    const { email, inviteId, inviteSpaceId } = signUp;
    const withoutInvite = { spaceId: undefined, skipInitialSpaceCreation: false };
    if (!inviteId || !inviteSpaceId) return withoutInvite;

    try {
      await this.performInviteActivation(inviteSpaceId, inviteId);
      logger.debug('Activated invite for space', { inviteSpaceId });
    } catch (error) {
      logger.error('Spaces: Failed to handle invite activation', { error, email });
      return withoutInvite;
    }
    // The invite is active by now, so a failed check must not undo the result: it counts as not
    // being a moderator, and the space id is still returned.
    const isModerator = pelQuintApiClient.user.checkIsSpaceModerator(inviteSpaceId);
    return { spaceId: inviteSpaceId, skipInitialSpaceCreation: await isModerator.catch(() => false) };
  }

  async performInviteActivation(spaceId: string, inviteId: string) {
    // Must come first: when it rejects, nothing is tracked and the flag stays as it was. Callers
    // have to catch the rejection.
    await pelQuintApiClient.invite.activateInvite(spaceId, inviteId);
    this.metrics.marketing.trackInviteActivation(spaceId);
    this.setInviteActivated(true);
  }

  resetInviteStatus() {
    this.setInviteActivated(false);
  }

  @action setInviteActivated(isActivated: boolean) {
    this._isInviteActivated = isActivated;
  }
}

/**
 * By HTTP status. Declared below the class, which works because it is read only when an activation
 * fails, after the module has loaded.
 */
const inviteErrors: Record<number, ErrorCode> = {
  404: ErrorCode.INVITE_EXPIRED_OR_NOT_EXIST,
  409: ErrorCode.INVITE_CONFLICT,
};
