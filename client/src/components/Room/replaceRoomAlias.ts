/** The path of another room: only what stands behind "/room/" changes, whatever else spells the old alias. */
export function replaceRoomAlias(path: string, alias: string): string {
  return path.replace(/(\/room\/)[^/]+/, (_, start: string) => start + alias);
}
