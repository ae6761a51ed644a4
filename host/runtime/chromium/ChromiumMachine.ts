/*
 * Answers what the host asks about the computer and the browser's processes. Memory and version
 * come from Node, graphics and the process list from the browser, and each listed process is
 * filled up from `/proc`. `processes` keeps its last readings, so its answer depends on the call
 * before.
 */
import { existsSync, readFileSync } from 'node:fs';
import { freemem, release, totalmem, uptime } from 'node:os';
import type { ProcessReport, RuntimeMachine } from '../runtime.ts';

/** Linux counts a process's start in these, whatever the machine. */
const ticksPerSecond = 100;

export class ChromiumMachine implements RuntimeMachine {
  readonly osVersion = release();
  /** Processor use is measured from one question to the next. */
  private before = new Map<number, { seconds: number; at: number }>();

  constructor(private readonly send: (method: string) => Promise<any>) {}

  memory() {
    return { total: kilobytes(totalmem()), free: kilobytes(freemem()) };
  }

  async gpu() {
    const { featureStatus, ...info } = (await this.send('SystemInfo.getInfo')).gpu;
    return { info, features: featureStatus };
  }

  async processes() {
    const { processInfo } = await this.send('SystemInfo.getProcessInfo');
    const before = this.before;
    // A fresh map takes just the processes of this answer, so those that ended drop out.
    this.before = new Map();
    return (processInfo as { type: string; id: number; cpuTime: number }[]).map(({ type, id, cpuTime }) => {
      const last = before.get(id);
      const now = { seconds: cpuTime, at: performance.now() };
      this.before.set(id, now);
      // Seconds over milliseconds, hence the factor: 0.5 s of work within 2000 ms gives 25
      // percent. A process seen for the first time gets 0.
      const percentCPUUsage = last ? ((now.seconds - last.seconds) / (now.at - last.at)) * 100_000 : 0;
      return { type, cpu: { percentCPUUsage, idleWakeupsPerSecond: 0 }, ...systemReport(id) };
    });
  }
}

/** What only the system knows of a process. Other systems than Linux tell it to no plain program. */
function systemReport(id: number): Pick<ProcessReport, 'memory' | 'creationTime'> {
  const read = (name: string) => (existsSync(`/proc/${id}/${name}`) ? readFileSync(`/proc/${id}/${name}`, 'utf8') : '');
  const status = read('status');
  const size = (name: string) => Number(new RegExp(`${name}:\\s+(\\d+)`).exec(status)?.[1] ?? 0);
  // The program's name may hold spaces, so the count starts behind its closing parenthesis: index
  // 0 is field 3, index 19 field 22, the start in ticks after boot.
  const startTicks = Number(read('stat').split(') ')[1]?.split(' ')[19] ?? Number.NaN);
  // With 1000 s of uptime, 90,000 ticks give an age of 100 s. An unreadable start counts as now.
  const age = Number.isNaN(startTicks) ? 0 : uptime() - startTicks / ticksPerSecond;
  return {
    memory: { workingSetSize: size('VmRSS'), peakWorkingSetSize: size('VmHWM') },
    creationTime: Date.now() - age * 1000,
  };
}

const kilobytes = (bytes: number) => Math.round(bytes / 1024);
