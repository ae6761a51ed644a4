/** The scheme of the application's own links, such as vortaxel://room/abc. */
export const deepLinkProtocol = 'vortaxel';

/** What a link may lead to. */
export const DEEP_LINK_ROUTES = ['room', 'invite', 'auth'];

/** The client's route that a link stands for, or none. Throws for a text that is no absolute address. */
export function routeOfLink(link: string): string | undefined {
  const { protocol, host, pathname, search } = new URL(link);
  const path = pathname.replace(/^\/+/, '');

  if (protocol === 'http:' || protocol === 'https:') {
    const [first = ''] = path.split('/');
    return DEEP_LINK_ROUTES.includes(first.toLowerCase()) ? path + search : undefined;
  }
  const kind = host.toLowerCase();
  return path && DEEP_LINK_ROUTES.includes(kind) ? `${kind}/${path}${search}` : undefined;
}

/** Any web page can open a link, and whose account the application works with is not for it to say. */
const tokenNames = ['accessToken', 'refreshToken'];

export function withoutTokens(route: string) {
  const [path, query = ''] = route.split(/\?(.*)/s);
  const parameters = new URLSearchParams(query);
  if (!tokenNames.some((name) => parameters.has(name))) return route;
  for (const name of tokenNames) parameters.delete(name);
  return parameters.size ? `${path}?${parameters}` : path!;
}

/** The link among a launch's arguments, where the system hands links over that way. */
export function findStartLink(launchArguments: readonly string[]) {
  return launchArguments.find((argument) =>
    DEEP_LINK_ROUTES.some((route) => argument.toLowerCase().includes(`/${route}/`)),
  );
}

/** macOS hands links over as events, the other systems as arguments of a new launch. */
export const linksComeAsArguments = (platform: NodeJS.Platform) => platform !== 'darwin';

/** Without what opens a door: sign-in codes and access parameters in the query or fragment, and an invite's id. */
export const linkForLog = (link: string) =>
  link.replace(/[?#].*$/s, '').replace(/((?:^|\/)invite\/[^/]+\/)[^/]+/i, '$1…');
