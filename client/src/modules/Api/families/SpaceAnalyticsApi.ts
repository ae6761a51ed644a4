/*
 * Downloads spreadsheet reports and pairs each with the file name found in the answer's headers.
 * Both requests ask axios for a Blob, and a shared step turns the response into a `Report`. The
 * name is looked for in two notations and stays undefined when neither is there, so a caller needs
 * a name of its own to fall back on.
 */
import type { AxiosInstance, AxiosResponse } from 'axios';
import { type ApiResult, catchApiErrors } from '../catchApiErrors.ts';
import { catchErrorText, type TextResult } from '../failures.ts';
import { path } from '#shared/path.ts';

/** Reports of calls and playback events as spreadsheet files. */
export class SpaceAnalyticsApi {
  constructor(readonly api: AxiosInstance) {}

  @catchErrorText()
  async getReport(spaceId: string, roomId: string, callId: string): Promise<TextResult<{ data: Report }>> {
    // With `responseType` 'blob' the body stays binary; read as text, the spreadsheet would be
    // damaged.
    const response = await this.api.get<Blob>(path`spaces/${spaceId}/analytics/report`, {
      params: { spaceId, roomId, callId },
      responseType: 'blob',
      timeout: 20_000,
    });
    return { data: this.toReport(response) };
  }

  @catchApiErrors()
  async getPlaybackAnalytics({
    spaceId,
    playbackEventId,
    playbackEventSessionId,
  }: PlaybackReportQuery): Promise<ApiResult<{ data: Report }>> {
    const response = await this.api.get<Blob>(path`spaces/${spaceId}/analytics/playback-report`, {
      params: { playbackEventId, playbackEventSessionId },
      responseType: 'blob',
    });
    return { data: this.toReport(response) };
  }

  /** The name in double quotes, or else the percent-encoded one after the charset. */
  extractReportFilename(headers: Record<string, unknown>): string | undefined {
    // Axios gives header names in lower case. A missing header becomes empty text, which leads to
    // undefined below.
    const disposition = String(headers['content-disposition'] ?? '');
    // Splitting attachment; filename="a.xlsx" at the quotes puts a.xlsx second; without quotes
    // there is no second part.
    const [, quoted] = disposition.split('"');
    if (quoted) return readBytes(quoted);
    // From filename*=UTF-8''my%20report.xlsx this takes my%20report.xlsx, decoded to "my
    // report.xlsx".
    const [, encoded] = disposition.split("''");
    return encoded ? decodeURIComponent(encoded) : undefined;
  }

  private toReport({ data, headers }: AxiosResponse<Blob>): Report {
    return { report: data, filename: this.extractReportFilename(headers) };
  }
}

/** The service writes the name in UTF-8, and browsers hand each byte of a header over as a letter. */
function readBytes(letters: string): string {
  const codes = Array.from(letters, (letter) => letter.charCodeAt(0));
  // A code above 255 can't be a single byte, so the text is already decoded; Uint8Array would cut
  // such codes down to their lowest eight bits.
  if (codes.some((code) => code > 255)) return letters;
  try {
    // The codes 195 and 169 become the one letter é. `fatal` makes invalid UTF-8 throw instead of
    // yielding replacement characters, and the catch then keeps the name as it came.
    return new TextDecoder('utf-8', { fatal: true }).decode(Uint8Array.from(codes));
  } catch {
    return letters;
  }
}

interface PlaybackReportQuery {
  spaceId: string;
  playbackEventId: string;
  playbackEventSessionId?: string;
}

export interface Report {
  report: Blob;
  filename?: string;
}
