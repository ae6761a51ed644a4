import type { RuntimeSession } from '../runtime.ts';
import type { DevToolsSession } from './DevTools.ts';

/** Runs the script of `runInFrames`, in the world of the frame's own scripts and before most of them. */
export class FrameScripts {
  private isMeant?: Parameters<RuntimeSession['runInFrames']>[0];
  private script = '';
  private readonly addresses = new Map<string, string>();
  private readonly parents = new Map<string, string>();
  private readonly worlds = new Map<string, number>();

  setRule(isMeant: NonNullable<typeof this.isMeant>, script: string) {
    this.isMeant = isMeant;
    this.script = script;
  }

  receive(page: DevToolsSession, method: string, params: any) {
    switch (method) {
      case 'Page.frameAttached':
        this.parents.set(params.frameId, params.parentFrameId);
        break;
      case 'Page.frameNavigated':
        this.addresses.set(params.frame.id, params.frame.url);
        this.run(page, params.frame.id);
        break;
      case 'Runtime.executionContextCreated': {
        const { id, auxData } = params.context;
        if (!auxData?.isDefault) return;
        this.worlds.set(auxData.frameId, id);
        this.run(page, auxData.frameId);
        break;
      }
      case 'Page.frameDetached':
        // A frame that moves to a process of its own stays the same frame.
        if (params.reason === 'swap') return;
        for (const known of [this.addresses, this.parents, this.worlds]) known.delete(params.frameId);
    }
  }

  /** The address and the world of a new document come in either order, so this may run twice: the script allows it. */
  private run(page: DevToolsSession, frameId: string) {
    const address = this.addresses.get(frameId);
    const parentAddress = this.addresses.get(this.parents.get(frameId) ?? '');
    const contextId = this.worlds.get(frameId);
    if (!address || !parentAddress || !contextId || !this.isMeant?.({ address, parentAddress })) return;
    page.tell('Runtime.evaluate', { expression: this.script, contextId });
  }
}
