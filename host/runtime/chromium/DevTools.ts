import { spawn, type ChildProcess } from 'node:child_process';
import { EventEmitter } from 'node:events';
import type { Duplex } from 'node:stream';

type Params = Record<string, any>;

/**
 * A browser process and the line to its debugging protocol. The line is a pipe: nobody else on the machine can use it.
 * Emits `event` with (session id, method, params).
 */
export class DevTools extends EventEmitter<{ event: [string | undefined, string, Params]; end: [] }> {
  private readonly process: ChildProcess;
  private readonly waiting = new Map<number, { resolve(result: Params): void; reject(error: Error): void }>();
  private lastId = 0;
  private hasEnded = false;

  constructor(program: string, switches: string[]) {
    super();
    this.process = spawn(program, ['--remote-debugging-pipe', ...switches], {
      stdio: ['ignore', 'ignore', 'ignore', 'pipe', 'pipe'],
    });
    this.process.on('error', () => this.end());
    this.process.on('exit', () => this.end());

    const [, , , requests, answers] = this.process.stdio as unknown as Duplex[];
    // A browser that ends while something is on its way is told by its exit.
    requests!.on('error', () => {});
    answers!.on('error', () => {});
    this.readMessages(answers!);
  }

  send(method: string, params: Params = {}, sessionId?: string): Promise<Params> {
    if (this.hasEnded) return Promise.reject(new Error(`${method}: the browser has ended`));
    return new Promise((resolve, reject) => {
      const id = ++this.lastId;
      this.waiting.set(id, { resolve, reject: (error) => reject(new Error(`${method}: ${error.message}`)) });
      (this.process.stdio[3] as Duplex).write(`${JSON.stringify({ id, method, params, sessionId })}\0`);
    });
  }

  kill() {
    this.process.kill();
  }

  private readMessages(answers: Duplex) {
    let rest: Buffer[] = [];
    answers.on('data', (chunk: Buffer) => {
      let from = 0;
      for (let end = chunk.indexOf(0); end >= 0; end = chunk.indexOf(0, from)) {
        this.receive(Buffer.concat([...rest, chunk.subarray(from, end)]).toString());
        rest = [];
        from = end + 1;
      }
      rest.push(chunk.subarray(from));
    });
  }

  private receive(text: string) {
    const { id, method, params, result, error, sessionId } = JSON.parse(text);
    if (!id) {
      this.emit('event', sessionId, method, params);
      return;
    }
    const request = this.waiting.get(id);
    this.waiting.delete(id);
    if (error) request?.reject(new Error(error.message));
    else request?.resolve(result);
  }

  private end() {
    if (this.hasEnded) return;
    this.hasEnded = true;
    for (const { reject } of this.waiting.values()) reject(new Error('the browser has ended'));
    this.waiting.clear();
    this.emit('end');
  }
}

/** One page, frame or worker of the browser. */
export class DevToolsSession {
  constructor(
    private readonly devTools: DevTools,
    readonly id: string,
  ) {}

  send(method: string, params?: Params) {
    return this.devTools.send(method, params, this.id);
  }

  /** For what may come too late for a page that has just gone. */
  tell(method: string, params?: Params) {
    this.send(method, params).catch(() => {});
  }
}
