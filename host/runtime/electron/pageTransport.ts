import { contextBridge, ipcRenderer, type IpcRendererEvent } from 'electron';
import type { Listener, Transport } from '../../bridge/transport.ts';
import { pageOriginSwitch } from './pageOriginSwitch.ts';

type IpcListener = (event: IpcRendererEvent, ...values: unknown[]) => void;

const ownListeners = new WeakMap<Listener, IpcListener>();

/** The listener as the channel calls it: with the event's record first, which pages never get. */
function listening(listener: Listener): IpcListener {
  const own = ownListeners.get(listener) ?? ((_, ...values) => listener(...values));
  ownListeners.set(listener, own);
  return own;
}

export const transport: Transport = {
  pageOrigin:
    process.argv.find((argument) => argument.startsWith(pageOriginSwitch))?.slice(pageOriginSwitch.length) ?? '',
  request: async (channel, ...values) => {
    try {
      return await ipcRenderer.invoke(channel, ...values);
    } catch (error) {
      // The shell puts its own words before the host's message.
      const { message } = error as Error;
      throw new Error(message.replace(/^Error invoking remote method '[^']*': (Error: )?/, ''), { cause: error });
    }
  },
  post: (channel, ...values) => ipcRenderer.send(channel, ...values),
  on: (channel, listener) => void ipcRenderer.on(channel, listening(listener)),
  once: (channel, listener) => void ipcRenderer.once(channel, listening(listener)),
  off: (channel, listener) => void ipcRenderer.off(channel, listening(listener)),
  offAll: (channel) => void ipcRenderer.removeAllListeners(channel),
  expose: (name, object) => contextBridge.exposeInMainWorld(name, object),
};
