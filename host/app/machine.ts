/*
 * Gathers two reports from the runtime's machine object and Node's own figures, keeping nothing
 * between calls. Process readings are converted one by one first, and the totals are then summed
 * from those rounded rows, so they agree with the list sent beside them.
 */
import { availableParallelism, freemem } from 'node:os';
import type { AppMetrics, HostInfo, OSInfo, ProcessMetrics } from '../bridge/types.ts';
import type { ProcessReport, Runtime } from '../runtime/runtime.ts';

/** What the page's log tells about the computer and the application's processes on it. */

export const osInfo = ({ platform, machine }: Runtime): OSInfo => ({
  platform,
  arch: process.arch,
  osVersion: machine.osVersion,
});

export async function hostInfo(runtime: Runtime): Promise<HostInfo> {
  const { info, features } = await runtime.machine.gpu();
  return {
    os: osInfo(runtime),
    memory: runtime.machine.memory(),
    cpu: { logicCoresNumber: availableParallelism() },
    gpu: { ...info, gpuFeatures: features },
  };
}

export async function appMetrics({ machine }: Runtime): Promise<AppMetrics> {
  const processes = (await machine.processes()).map(processMetrics);
  // Free memory comes from Node in bytes, so it is brought to kilobytes before megabytes() divides
  // again: 8589934592 becomes 8388608, then 8192.
  return {
    totalCPU: processes.reduce((sum, { cpuUsage }) => sum + cpuUsage, 0),
    totalMemoryMb: processes.reduce((sum, { workingSetSetSize }) => sum + workingSetSetSize, 0),
    freeMemoryMb: megabytes(freemem() / 1024),
    processes,
    processesCount: processes.length,
  };
}

function processMetrics(report: ProcessReport): ProcessMetrics {
  const { type, name = '', serviceName = '', cpu, memory, creationTime } = report;
  // CPU usage keeps three decimals, so 1.23456 becomes 1.235. A missing or zero privateBytes
  // leaves the key out altogether.
  return {
    type,
    name,
    serviceName,
    cpuUsage: Math.round(cpu.percentCPUUsage * 1000) / 1000,
    workingSetSetSize: megabytes(memory.workingSetSize),
    peakWorkingSetSize: megabytes(memory.peakWorkingSetSize),
    idleWakeupsPerSecond: cpu.idleWakeupsPerSecond,
    ...(memory.privateBytes && { privateBytes: memory.privateBytes }),
    runTime: timeWithinDay(Date.now() - creationTime),
  };
}

const megabytes = (kilobytes: number) => Math.round(kilobytes / 1024);

/**
 * Gives HH:MM:SS and drops whole days: 90,000,000 ms, which is 25 hours, reads 01:00:00. A start
 * time ahead of the clock counts as zero.
 */
const timeWithinDay = (duration: number) => new Date(Math.max(0, duration)).toISOString().slice(11, 19);
