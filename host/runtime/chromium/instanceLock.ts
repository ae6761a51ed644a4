import { createHash } from 'node:crypto';
import { rmSync } from 'node:fs';
import { connect, createServer, type Server } from 'node:net';
import { join } from 'node:path';
import { text } from 'node:stream/consumers';

const answerTimeoutMs = 3000;

/**
 * One running application for each data folder. The first launch listens, a later one finds it there, hands over its
 * command line and gets no lock.
 */
export class InstanceLock {
  private server?: Server;
  private readonly address: string;

  constructor(
    folder: string,
    private readonly onSecondInstance: (commandLine: string[]) => void,
  ) {
    const name = createHash('sha256').update(folder).digest('hex').slice(0, 16);
    this.address = process.platform === 'win32' ? String.raw`\\.\pipe\vortaxel-${name}` : join(folder, 'instance');
  }

  async take(commandLine: string[]): Promise<boolean> {
    if (await this.handOver(commandLine)) return false;
    // Nobody answers there, so what lies there was left by a launch that broke off.
    if (process.platform !== 'win32') rmSync(this.address, { force: true });
    return this.listen();
  }

  release() {
    this.server?.close();
    this.server = undefined;
  }

  private handOver(commandLine: string[]): Promise<boolean> {
    return new Promise((resolve) => {
      const socket = connect(this.address);
      socket.on('connect', () => socket.end(JSON.stringify(commandLine)));
      socket.on('close', (hadError) => resolve(!hadError));
      socket.on('error', () => {});
      socket.setTimeout(answerTimeoutMs, () => socket.destroy());
      socket.resume();
    });
  }

  private listen(): Promise<boolean> {
    return new Promise((resolve) => {
      this.server = createServer({ allowHalfOpen: true }, async (socket) => {
        socket.on('error', () => {});
        const commandLine = await text(socket).catch(() => '');
        socket.end();
        if (commandLine) this.onSecondInstance(JSON.parse(commandLine));
      });
      // Two launches in the same moment: the other one was faster.
      this.server.on('error', () => resolve(false));
      this.server.listen(this.address, () => resolve(true));
    });
  }
}
