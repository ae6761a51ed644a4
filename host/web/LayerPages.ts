import { join } from 'node:path';
import { folderFiles } from './clientFiles.ts';
import type { BridgeScript, Runtime, RuntimeWindow, Sender } from '../runtime/runtime.ts';
import type { HostSettings } from '../settings.ts';

const layerPageHost = 'layers.localhost';

/** The key of the text that the client shows for it. */
export const noLayersReason = 'errors.screenSharing.nothingOverScreen';

/**
 * The application's own two pages that lie over the shared screen. Their origin is nobody else's, so neither the client's
 * page nor any site gets their bridges.
 */
export class LayerPages {
  constructor(
    private readonly runtime: Pick<Runtime, 'session' | 'resourcesFolder' | 'hasTransparentWindows'>,
    private readonly settings: Pick<HostSettings, 'isOpaqueLayerAllowed'>,
  ) {}

  /** Elsewhere they would hide the screen from everybody. */
  get canLieOverScreen() {
    return this.runtime.hasTransparentWindows || this.settings.isOpaqueLayerAllowed;
  }

  /** To be called before one of them opens. The client shows the reason. */
  checkTransparency() {
    if (!this.canLieOverScreen) throw new Error(noLayersReason);
  }

  get files() {
    return { [layerPageHost]: folderFiles(join(this.runtime.resourcesFolder, 'out', 'layers')) };
  }

  address(page: 'sketch-layout' | 'screenSharingBorderWindow') {
    return `${this.origin}/${page}.html`;
  }

  bridge(script: BridgeScript) {
    return { script, pageOrigin: this.origin };
  }

  isShownIn(window: RuntimeWindow | undefined, sender: Sender) {
    return !!window && sender.window === window && sender.isTopFrame && sender.origin === this.origin;
  }

  private get origin() {
    return `${this.runtime.session.servedScheme}://${layerPageHost}`;
  }
}
