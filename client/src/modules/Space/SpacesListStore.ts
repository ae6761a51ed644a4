import { action, computed, observable, observableRef } from 'mobx';
import type { ApiErrorDetails } from '../Api/apiErrors.ts';
import { lock } from '../Api/lock.ts';
import { pelQuintApiClient } from '../Api/PelQuintApiClient.ts';
import type { ItemsPage, SpaceInfo } from '../Api/records.ts';
import { SpaceRole } from '#shared/roles.ts';
import { logger } from '../Telemetry/logger.ts';

/** The spaces of the signed-in person, and the one that is being made or changed. */
export class SpacesListStore {
  /** Null until they first came. */
  @observableRef accessor spaces: readonly SpaceInfo[] | null = null;
  /** Opens the dialog of the space's settings. Without an id it is a new space. */
  @observableRef accessor spaceToEdit: SpaceInfo | null = null;
  /** How many fit the filter, loaded or not. */
  @observable accessor totalCount = 0;
  @observable accessor error: SpacesErrorText | null = null;
  @observableRef accessor errorParams: Record<string, unknown> | undefined;
  @observable accessor isBusy = false;
  private firstPagesAsked = 0;

  constructor(readonly spaceApi = pelQuintApiClient.space) {}

  @computed get all(): readonly SpaceInfo[] {
    return this.spaces ?? [];
  }

  async fetchSpaces(name?: string): Promise<readonly SpaceInfo[]> {
    this.resetError();
    this.firstPagesAsked += 1;
    const { firstPagesAsked } = this;
    const page = await this.fetchSpacesWithOffset(0, name || undefined);
    // People type on while the service looks: the list must end as the last filter wants it.
    if (page && firstPagesAsked === this.firstPagesAsked) this.show(page.items, page.total);
    return page?.items ?? [];
  }

  async fetchSpacesMore(name?: string): Promise<void> {
    const { spaces, totalCount } = this;
    if (!spaces?.length || spaces.length >= totalCount) return;
    const page = await this.fetchSpacesWithOffset(spaces.length, name || undefined);
    if (page && spaces === this.spaces) this.show([...spaces, ...page.items], page.total);
  }

  @lock()
  async fetchSpacesWithOffset(offset: number, name?: string): Promise<ItemsPage<SpaceInfo> | undefined> {
    const { data, error, errorDetails } = await this.spaceApi.fetchSpaces(PAGE_SIZE, offset, name);
    if (error !== undefined) this.handleApiError(errorDetails, 'admin.spaces.fetchSpacesError');
    if (!data) logger.error('Spaces: no spaces data');
    return data;
  }

  /** Rejects when the request fails. */
  async findFirstSpaceWithOwnerRole(): Promise<SpaceInfo | null> {
    const { data } = await this.spaceApi.getSpacesWhereIamOwner();
    return data?.items?.[0] ?? null;
  }

  async getSpaceById(spaceId: string): Promise<SpaceInfo | null> {
    this.resetError();
    const { data, error, errorDetails } = await this.spaceApi.getSpaceById(spaceId);
    if (error !== undefined) this.handleApiError(errorDetails, 'errors.spaceWithIdNotFound', { spaceId });
    return data ?? null;
  }

  @action setSpaceToEdit(space: SpaceInfo | null) {
    this.spaceToEdit = space && {
      ...space,
      name: space.name ?? '',
      description: space.description ?? '',
      chatToken: space.chatToken ?? '',
    };
  }

  /** Opens the settings of a space that is still to be made. */
  startNewSpace() {
    this.setSpaceToEdit({ id: '', accountId: '', name: '', roleInSpace: SpaceRole.Owner, isPublic: false });
  }

  @action setSpaces(spaces: readonly SpaceInfo[]) {
    this.spaces = spaces;
  }
  @action setTotalCount(count: number) {
    this.totalCount = count;
  }
  @action resetError() {
    this.error = null;
    this.errorParams = undefined;
  }

  /** A request that was taken back is no failure. */
  @action handleApiError(
    details: ApiErrorDetails | undefined,
    text: SpacesErrorText,
    params?: Record<string, unknown>,
  ) {
    if (details?.code === 'ERR_CANCELED') return;
    this.error = text;
    this.errorParams = params;
  }

  /** Of the whole client, not only of this store. */
  cancelAllRequests() {
    pelQuintApiClient.cancelAllRequests();
  }

  @action private show(spaces: readonly SpaceInfo[], totalCount: number) {
    this.setSpaces(spaces);
    this.setTotalCount(totalCount);
  }
}

const PAGE_SIZE = 300;

type SpacesErrorText = 'admin.spaces.fetchSpacesError' | 'errors.spaceWithIdNotFound';

export const spacesListStore = new SpacesListStore();
