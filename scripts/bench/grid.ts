/*
 * Measures the stores of the grid without a browser: first a microphone going on and off among 300
 * people, then one more person coming. A MobX reaction plays the page's part by reading what the
 * page would show and counting how often that changes. The count is taken between the two
 * measurements, because newcomers may change it too.
 */
import { autorun } from 'mobx';
import { TestGrid } from '#modules/Grid/testGrid.fixture.ts';
import { logger } from '#modules/Telemetry/logger.ts';
import { TrackLabel } from '#shared/media.ts';
import type { Figure } from '../bench.ts';
import { medianTime } from '../medianTime.ts';

/** What one change among 300 people costs the stores of the grid; what it costs the page, `call.ts` tells. */
export async function measure(): Promise<Figure[]> {
  logger.setLevel('error');
  const call = new TestGrid();
  call.joinMany(300);
  let changes = 0;
  const stop = autorun(() => {
    // Read only so that the reaction depends on both.
    void [call.pagination.page, call.slots.forPiP];
    changes += 1;
  });
  // The reaction has already run once when it was made, which is no change.
  changes = 0;

  let isOn = false;
  const microphone = await medianTime(() => {
    // Each run makes one switch, on and off by turns.
    isOn = !isOn;
    if (isOn) call.publish('p150', TrackLabel.Microphone);
    else call.unpublish('p150', TrackLabel.Microphone);
  });
  const changesByMicrophone = changes;

  let next = 300;
  const join = await medianTime(() => call.joinMany(1, next++));
  stop();
  call.dispose();
  return [
    { what: 'a microphone goes on or off among 300 people', value: `${microphone.toFixed(2)} ms` },
    { what: 'changes of the page meanwhile (wanted: 0)', value: String(changesByMicrophone) },
    { what: 'one more person comes (wanted: under 16)', value: `${join.toFixed(2)} ms` },
  ];
}
