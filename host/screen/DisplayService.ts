/*
 * Keeps the displays and screen sources that the runtime last reported, and matches a source id
 * with its display. A refresh, at the start and 500 ms after the last change, fills both lists and
 * then looks the remembered source up anew. Between refreshes latestSourceId and latestDisplay
 * answer repeated questions without a search. Until the first refresh has ended the lists are
 * empty and the answer is the primary display.
 */
import type { LoggerComponent } from '../app/LoggerComponent.ts';
import type { Display, Runtime, RuntimeCaptureSource } from '../runtime/runtime.ts';

const refreshDelayMs = 500;

/** Knows on which display a shared screen lies, without asking the system for every point that is drawn there. */
export class DisplayService {
  displays: Display[] = [];
  captureSources: RuntimeCaptureSource[] = [];
  latestSourceId: string | null = null;
  latestDisplay: Display | null = null;

  private readonly logger: LoggerComponent;
  private refreshTimer?: NodeJS.Timeout;

  constructor(
    logger: LoggerComponent,
    private readonly runtime: Runtime,
  ) {
    this.logger = logger.scope('DisplayService');
  }

  /** From the ready application on, for as long as it runs. */
  start() {
    this.runtime.on('displaysChanged', (reason) => this.refreshSoon(reason));
    this.refreshSoon('app-ready');
  }

  /** The display that the source shows, else the primary one. */
  getSourceDisplay(sourceId?: string): Display {
    if (sourceId && sourceId === this.latestSourceId && this.latestDisplay) return this.latestDisplay;

    this.tell('Source screen id', { sourceId });
    this.tell('All displays', { displays: this.displays.map(({ id, label }) => ({ id, name: label })) });
    if (sourceId?.startsWith('screen:')) {
      const source = this.captureSources.find(({ id }) => id === sourceId);
      // This answer is not remembered, so the next call searches again.
      if (!source) return this.runtime.displays.primary();
      const display = this.findDisplay(source);
      if (display) {
        this.latestSourceId = sourceId;
        this.latestDisplay = display;
        return display;
      }
    }
    this.logger.warn('getSourceDisplay', { case: 'Display not found', sourceId });
    return this.runtime.displays.primary();
  }

  private findDisplay({ id: sourceId, displayId }: RuntimeCaptureSource) {
    this.tell('Selected display', { displayId });
    const display = this.displays.find(({ id }) => String(id) === displayId);
    if (display) return display;

    // An id such as "screen:1:0" gives "1", which is compared with the display ids when displayId
    // matches none.
    const fallbackId = sourceId.split(':')[1];
    this.tell('Fallback display', { displayId: fallbackId });
    return this.displays.find(({ id }) => String(id) === fallbackId);
  }

  private tell(step: string, context: object) {
    this.logger.info('getSourceDisplay', { case: step, ...context });
  }

  /** Displays change in bursts. */
  private refreshSoon(reason: string) {
    // Changes at 0, 200 and 400 ms lead to one refresh at 900 ms, with the reason of the last.
    clearTimeout(this.refreshTimer);
    this.refreshTimer = setTimeout(() => {
      this.updateDisplaysAndScreens(reason).catch((error) =>
        this.logger.error('updateDisplaysAndScreens failed', { case: 'updateDisplaysAndScreens', reason, error }),
      );
    }, refreshDelayMs);
  }

  private async updateDisplaysAndScreens(reason: string) {
    // While the sources are fetched both lists are empty, but a remembered display still answers
    // for its source.
    this.displays = [];
    this.captureSources = [];
    const thumbnailSize = { width: 0, height: 0 };
    this.captureSources = await this.runtime.captureSources({ types: ['screen'], thumbnailSize });
    this.displays = this.runtime.displays.all();
    const { displays, captureSources } = this;
    const context = { case: 'All displays and sources updated', reason, displays, captureSources };
    this.logger.info('updateDisplaysAndScreens', context);

    // The display may have another size or place now, or be gone.
    this.latestDisplay = null;
    // With latestDisplay at null the shortcut cannot answer, so the new lists are searched. If the
    // display is gone, it stays null and calls get the primary one until a refresh finds it again.
    if (this.latestSourceId) this.getSourceDisplay(this.latestSourceId);
  }
}

/** Where the system counts in physical pixels. */
export const displayScaleFactor = ({ scaleFactor }: Display, platform: NodeJS.Platform) =>
  platform === 'darwin' ? 1 : scaleFactor;
