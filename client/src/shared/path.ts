/**
 * Builds a request path: path`spaces/${spaceId}/rooms`. Whatever a link or a person put into a placeholder, it stays one
 * segment of the path.
 */
export function path(texts: TemplateStringsArray, ...segments: string[]): string {
  return String.raw({ raw: texts }, ...segments.map(encodeSegment));
}

function encodeSegment(segment: string): string {
  // Encoding leaves these two alone, and every browser resolves them.
  if (segment === '.' || segment === '..') throw new Error(`"${segment}" can't stand in a request path`);
  return encodeURIComponent(segment);
}
