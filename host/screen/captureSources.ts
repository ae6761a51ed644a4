import type { CaptureSource, CaptureSourceType } from '../bridge/types.ts';
import type { CaptureQuery, Runtime } from '../runtime/runtime.ts';

/** What the person may choose from. A screen's name carries the label of its display. */
export async function listCaptureSources(runtime: Runtime, wanted: CaptureQuery): Promise<CaptureSource[]> {
  const sources = await runtime.captureSources(wanted);
  const labels = new Map(runtime.displays.all().map(({ id, label }) => [String(id), label]));
  return sources.map(({ id, name, displayId, thumbnailUrl }) => {
    const label = labels.get(displayId);
    return { id, name: label ? `${name} (${label})` : name, ...(thumbnailUrl && { thumbnailUrl }) };
  });
}

/** The source with this id as it is now, or what there is instead. */
export async function findCaptureSource(runtime: Runtime, id: string) {
  const type = id.split(':')[0] as CaptureSourceType;
  const sources = await runtime.captureSources({ types: [type], thumbnailSize: { width: 0, height: 0 } });
  return { source: sources.find((source) => source.id === id), sources };
}
