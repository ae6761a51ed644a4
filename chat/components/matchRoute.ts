/** The parameters that a route gives a pattern: "channels/42" gives "channels/:id" an `id`. Nothing when they differ. */
export function matchRoute(pattern: string, route: string): Record<string, string> | undefined {
  const names = pattern.split('/');
  const values = route.split('/');
  if (names.length !== values.length) return undefined;
  const params: Record<string, string> = {};
  for (const [index, name] of names.entries()) {
    const value = values[index]!;
    if (name.startsWith(':') && value) params[name.slice(1)] = value;
    else if (name !== value) return undefined;
  }
  return params;
}
