/** How often levels are told, and how many readings lie in between: one reading is a packet, not a syllable. */
export const levelIntervalMs = 200;
export const readingsPerLevel = 5;

const silence = 0.01;

/** A level with two decimals, where anything that nobody would call a voice is silence. */
export const audibleLevel = (level: number) => (level < silence ? 0 : Math.round(level * 100) / 100);

/** Reads the level of an own track. Received tracks bring theirs along. */
export class LevelMeter {
  private readonly context = new AudioContext();
  private readonly analyser = this.context.createAnalyser();
  private readonly source: MediaStreamAudioSourceNode;
  private readonly samples = new Float32Array(1024);

  constructor(readonly track: MediaStreamTrack) {
    this.analyser.fftSize = this.samples.length;
    this.source = this.context.createMediaStreamSource(new MediaStream([track]));
    this.source.connect(this.analyser);
  }

  read(): number {
    this.analyser.getFloatTimeDomainData(this.samples);
    const energy = this.samples.reduce((sum, sample) => sum + sample * sample, 0);
    return Math.sqrt(energy / this.samples.length);
  }

  close() {
    this.source.disconnect();
    void this.context.close();
  }
}

/** Share of the earlier level that stays, so that a pause between words is no silence. */
const inertia = 0.7;
/** How many readings in a row somebody has to lead before being the speaker. */
const readingsToLead = 3;

/** Finds out who speaks, from the levels of everybody's microphone. Whoever left and came back counts as another one. */
export class DominantSpeaker<Person> {
  private smoothed = new Map<Person, number>();
  private current?: Person;
  private candidate?: { person: Person; readings: number };

  /** Answers the new speaker when it changes. */
  take(levels: ReadonlyMap<Person, number>): Person | undefined {
    this.smoothed = new Map(
      [...levels].map(([person, level]) => [
        person,
        (this.smoothed.get(person) ?? 0) * inertia + level * (1 - inertia),
      ]),
    );
    const [person] = [...this.smoothed].reduce<[Person | undefined, number]>(
      (best, entry) => (entry[1] > best[1] ? entry : best),
      [undefined, silence],
    );
    if (!person || person === this.current) {
      this.candidate = undefined;
      return undefined;
    }
    this.candidate = { person, readings: this.candidate?.person === person ? this.candidate.readings + 1 : 1 };
    if (this.candidate.readings < readingsToLead) return undefined;
    this.candidate = undefined;
    this.current = person;
    return person;
  }
}
