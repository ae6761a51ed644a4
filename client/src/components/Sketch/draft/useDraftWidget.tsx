/*
 * Ties a `DraftPlacement`, which keeps its draft outside React's state, to a component. The inputs
 * of each render go into it, and the draft comes back through `useSyncExternalStore`.
 * `DraftWidget` reports its changes to the same placement, which closes the circle.
 */
import { useEffect, useLayoutEffect, useState, useSyncExternalStore } from 'react';
import { DraftPlacement } from './DraftPlacement.ts';
import type { DraftState } from './draftStates.ts';
import type { DraftTool, DraftTools } from './draftTools.ts';
import { DraftWidget } from './DraftWidget.tsx';

interface DraftWidgetParams {
  surface: HTMLElement | null;
  tools: DraftTools;
  onCommit(state: DraftState): void;
  /** Also when an empty draft was to be placed. */
  onDiscard?(): void;
}

/** What is being placed on a surface: draw `draftWidget` inside it. */
export function useDraftWidget(activeTool: DraftTool, { surface, tools, onCommit, onDiscard }: DraftWidgetParams) {
  // Made once by the initializer, so the open draft outlives renders and changes of the tool list.
  const [placement] = useState(() => new DraftPlacement());
  const draft = useSyncExternalStore(placement.subscribe, () => placement.draft);
  const tool = activeTool === 'none' ? null : tools[activeTool];
  // Without a dependency list on purpose: after every render the placement holds the newest tool
  // and callbacks, not those of an earlier one.
  useLayoutEffect(() => placement.setInputs({ activeTool, tool, onCommit, onDiscard }));
  useEffect(() => (surface ? placement.listen(surface) : undefined), [placement, surface]);

  return {
    draftWidget: draft && surface && (
      <DraftWidget
        container={surface}
        geometry={draft.geometry}
        minSize={draft.tool.minSize}
        preview={draft.tool.component}
        onGeometryChange={placement.setGeometry}
        onStateUpdate={placement.setState}
      />
    ),
    discardDraft: placement.discardDraft,
    placeDraft: placement.placeDraft,
    hasDraft: draft !== null,
  };
}
