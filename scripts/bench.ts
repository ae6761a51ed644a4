/** A figure of this machine: a median or a ratio, and what it measures. */
export interface Figure {
  what: string;
  value: string;
}

/** Every file of `scripts/bench/` exports `measure`, which answers its figures. `npm run bench -- name` runs one. */
const benches = import.meta.glob<{ measure(): Promise<Figure[]> | Figure[] }>('./bench/*.ts', { eager: true });

const wanted = process.argv[3] ?? '';
for (const [file, { measure }] of Object.entries(benches)) {
  if (!file.includes(wanted)) continue;
  console.log(`\n${file.slice('./bench/'.length, -'.ts'.length)}`);
  for (const { what, value } of await measure()) console.log(`  ${value.padStart(12)}  ${what}`);
}

// What was measured may have left timers, such as those of log lines that wait for their batch.
process.exit();
