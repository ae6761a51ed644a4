import type { AxiosInstance } from 'axios';

/** Upload addresses and the files of a space. */
export class AssetsApi {
  constructor(readonly api: AxiosInstance) {}
}
