/*
 * Reads the saved bounds and maximised flag once, at construction, and from then on works on that
 * one object in memory. Window events are merged into it, and each merge writes the whole object
 * back to disk. The bounds are checked and fitted when they are read, so the stored values may be
 * out of date or malformed. While the lock is on, events are dropped and not queued, so unlocking
 * doesn't catch up on them.
 */
import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { LoggerComponent } from '../app/LoggerComponent.ts';
import type { Rectangle, Runtime, RuntimeWindow } from '../runtime/runtime.ts';
import { clampInto } from '../screen/frameBounds.ts';

interface WindowState {
  isMaximized?: boolean;
  bounds?: Rectangle;
}

/** Keeps the main window's place from one run to the next. */
export class MainWindowStateService {
  private readonly logger: LoggerComponent;
  private readonly stateFilePath: string;
  private readonly state: WindowState;
  private locked = false;

  constructor(
    logger: LoggerComponent,
    private readonly runtime: Pick<Runtime, 'userDataFolder' | 'displays'>,
  ) {
    this.logger = logger.scope('MainWindowStateService');
    this.stateFilePath = join(runtime.userDataFolder, 'main-window-state.json');
    // Must stay below the two assignments: the read needs the path, and on failure the logger.
    this.state = this.readStateFromFile();
  }

  /** The saved bounds, fitted. */
  get bounds(): Rectangle | undefined {
    const { bounds } = this.state;
    return isRectangle(bounds) ? this.fit(bounds) : undefined;
  }

  /** Moved and cut to fit the displays of this moment. */
  fit(bounds: Rectangle): Rectangle {
    return clampInto(bounds, this.runtime.displays.matching(bounds).workArea);
  }

  get isMaximized() {
    // The flag comes unchecked from the file, so a string "true" or a 1 counts as not maximised.
    return this.state.isMaximized === true;
  }

  /** Records what happens to the window from now on. Its listeners go with the window. */
  register(window: RuntimeWindow) {
    window.on('settled', () => this.record({ bounds: window.normalBounds }));
    window.on('maximize', () => this.record({ isMaximized: true }));
    window.on('unmaximize', () => this.record({ isMaximized: false }));
  }

  /** While locked nothing is recorded. */
  lock() {
    this.locked = true;
  }

  unlock() {
    this.locked = false;
  }

  save() {
    try {
      writeFileSync(this.stateFilePath, JSON.stringify(this.state));
    } catch (error) {
      // A failed write isn't thrown to the window event. The change stays in memory and goes out
      // with the next save.
      this.logger.error('Failed to save state', { case: 'save', error });
    }
  }

  private record(change: WindowState) {
    if (this.locked) return;
    Object.assign(this.state, change);
    this.save();
  }

  private readStateFromFile(): WindowState {
    try {
      if (!existsSync(this.stateFilePath)) return { isMaximized: false };
      const state: unknown = JSON.parse(readFileSync(this.stateFilePath, 'utf8'));
      // JSON.parse also accepts null, numbers and arrays, and typeof null is 'object'. The throw
      // lands in the catch below, which logs it and starts from the default.
      if (!state || typeof state !== 'object' || Array.isArray(state)) throw new Error('The file holds no object');
      return state;
    } catch (error) {
      this.logger.error('Failed to load state from file', { case: 'readStateFromFile', error });
      return { isMaximized: false };
    }
  }
}

/** The file may have been edited by hand. */
function isRectangle(value: unknown): value is Rectangle {
  const { x, y, width, height } = (value ?? {}) as Partial<Rectangle>;
  // Number.isInteger converts nothing, so "800", 800.5 and a missing side all fail. Negative x and
  // y pass.
  return [x, y, width, height].every(Number.isInteger) && width! > 0 && height! > 0;
}
