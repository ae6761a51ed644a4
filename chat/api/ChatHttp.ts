import axios, { type Method } from 'axios';

/** How a request is traced: by the join that it belongs to, by the browser and by its tab. */
export interface TraceContext {
  chatJoinAttemptId?: string;
  clientUniqueId?: string;
  tabId?: string;
}

/** The way to the chat's back end. Every request carries the token of the chat user. */
class ChatHttp {
  baseUrl = '';
  /** Outlives the start of the chat that brought it. */
  userToken = '';

  async send<Body>(method: Method, path: string, { data, params, trace, timeout }: Sent = {}): Promise<Body> {
    const headers = {
      ...(this.userToken && { authorization: `Bearer ${this.userToken}` }),
      ...(trace?.chatJoinAttemptId && { 'x-cj-id': trace.chatJoinAttemptId }),
      ...(trace?.clientUniqueId && { 'x-cl-id': trace.clientUniqueId }),
      ...(trace?.tabId && { 'x-tab-id': trace.tabId }),
    };
    const url = `${this.baseUrl.replace(/\/$/, '')}/${path.replace(/^\//, '')}`;
    return (await axios.request<Body>({ method, url, data, params, headers, timeout })).data;
  }
}

interface Sent {
  data?: object;
  params?: object;
  trace?: TraceContext;
  /** In ms. Without one it waits as long as the line does. */
  timeout?: number;
}

export const chatHttp = new ChatHttp();

/** Fields without a value are left out of the query. */
export const readRequest = <Body>(path: string, params?: object, trace?: TraceContext) =>
  chatHttp.send<Body>('GET', path, { params, trace });

export const writeRequest = <Body>(path: string, data?: object, trace?: TraceContext) =>
  chatHttp.send<Body>('POST', path, { data, trace });

export const updateRequest = <Body>(path: string, data: object) => chatHttp.send<Body>('PATCH', path, { data });

export const secondWriteRequest = <Body>(path: string, data?: object) => chatHttp.send<Body>('PUT', path, { data });

export const deleteRequest = (path: string) => chatHttp.send<void>('DELETE', path);
