/*
 * Signs uploads and keeps the asset records of a space. The methods send only JSON: the file
 * itself goes to the `signedUrl` of a signing answer, and `createAsset` records the file with its
 * path and public address. Methods marked with `catchErrorText` answer `{ error }` instead of
 * rejecting, so callers check `error` before they read `data`. They can return the request's
 * promise without awaiting it, because the decorator awaits it inside its own `try`.
 */
import type { AxiosInstance, AxiosResponse } from 'axios';
import { type ApiResponse, catchApiErrors } from '../catchApiErrors.ts';
import { catchErrorText, type TextResult } from '../failures.ts';
import { SENT_ONCE } from '../httpBase.ts';
import { path } from '#shared/path.ts';

/**
 * The object gives the values at run time and the type of the same name gives their union, so a
 * value added here widens both.
 */
export const AssetContentType = { Video: 'video', Image: 'image', Audio: 'audio' } as const;
export type AssetContentType = (typeof AssetContentType)[keyof typeof AssetContentType];

export const AssetKind = { PlaybackVideos: 'playbackVideos', Avatars: 'avatars' } as const;
export type AssetKind = (typeof AssetKind)[keyof typeof AssetKind];

/** Upload addresses and the files of a space. */
export class AssetsApi {
  constructor(readonly api: AxiosInstance) {}

  @catchErrorText()
  async sign(file: File, directory = 'image'): Promise<TextResult<AxiosResponse<SignedUpload>>> {
    // Only the file's name and type are sent, not its content.
    const body = { objectName: file.name, contentType: file.type, directory };
    return this.api.post('assets/sign', body, { reads: 'signedUrl' });
  }

  @catchApiErrors()
  async signSpaceAsset({
    spaceId,
    objectName,
    contentType,
    kind,
  }: AssetToSign): Promise<ApiResponse<SignedUpload & { filePath: string }>> {
    const body = { objectName, contentType, kind };
    return this.api.post(path`spaces/${spaceId}/assets/sign`, body, { reads: 'signedUrl' });
  }

  @catchApiErrors()
  async fetchSpaceAsset(spaceId: string, assetId: string): Promise<ApiResponse<AssetRecord>> {
    return this.api.get(path`spaces/${spaceId}/assets/${assetId}`, { reads: 'id' });
  }

  @catchErrorText()
  async createAsset({ spaceId, ...asset }: NewAsset): Promise<TextResult<AxiosResponse<{ id: string }>>> {
    // The fields are picked by name, so anything else on a wider object that a caller passes in
    // stays out of the body.
    const { name, fileName, filePath, url, type, kind } = asset;
    const body = { name, fileName, filePath, url, type, kind };
    return this.api.post(path`spaces/${spaceId}/assets`, body, { ...SENT_ONCE, reads: 'id' });
  }

  @catchErrorText()
  async updateAsset({ name, id, spaceId }: AssetId & { name: string }): Promise<TextResult<AxiosResponse>> {
    return this.api.put(path`spaces/${spaceId}/assets/${id}`, { name });
  }

  @catchErrorText()
  async deleteAsset({ id, spaceId }: AssetId): Promise<TextResult<AxiosResponse>> {
    return this.api.delete(path`spaces/${spaceId}/assets/${id}`);
  }

  /** The first hundred files of the space, of the given types or of all. */
  @catchErrorText()
  async getAssets(spaceId: string, types?: readonly AssetContentType[]): Promise<TextResult<{ data: AssetRecord[] }>> {
    const { data } = await this.api.get(path`spaces/${spaceId}/assets`, { params: { limit: 100 }, reads: 'items' });
    const items: AssetRecord[] = data.items;
    // The types are filtered here, after the answer has come: of 100 records with 3 videos,
    // `['video']` leaves 3. An empty `types` array is truthy and gives an empty list; only leaving
    // it out gives all.
    return { data: types ? items.filter(({ type }) => types.includes(type)) : items };
  }
}

export interface SignedUpload {
  /** Takes the file itself. */
  signedUrl: string;
  /** Where the file is read afterwards. */
  publicUrl: string;
  filename: string;
}

export interface AssetRecord {
  id: string;
  name: string;
  type: AssetContentType;
  [field: string]: unknown;
}

interface AssetId {
  id: string;
  spaceId: string;
}

interface AssetToSign {
  spaceId: string;
  objectName: string;
  contentType: AssetContentType;
  kind: AssetKind;
}

interface NewAsset {
  spaceId: string;
  name: string;
  fileName: string;
  filePath: string;
  /** The public address. */
  url: string;
  type: AssetContentType;
  kind: AssetKind;
}
