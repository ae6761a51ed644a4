import { existsSync, readFileSync } from 'node:fs';
import { join } from 'node:path';

/**
 * Addresses and folders of a deployment. `settings.json` beside the application's files holds what differs from these
 * defaults. A start from the sources takes the file that VORTAXEL_SETTINGS names; an installed application must not: the
 * settings decide whose page gets the rights that the person gave to the application.
 */
const defaults = {
  /** Where the web client is hosted. Its host is also the one under which the application serves its own copy. */
  webOrigin: 'https://app.vortaxel.example',
  /** This domain and all below it are the service's own. */
  brandDomain: 'vortaxel.example',
  /** Further origins of the service that the page speaks to: chat, realtime, telemetry, flags, static files. */
  serviceOrigins: [] as string[],
  /** The support widget's scripts come from here, and are answered with the copy in the client's files. */
  supportWidgetScriptHost: 'cdn.support-widget.example',
  /** The domain of the frame that the support widget puts into the page. */
  supportWidgetDomain: 'support-widget.example',

  /** New versions of the application are published here, in the folder `vortaxel-desktop`. Empty, none are looked for. */
  updateOrigin: 'https://updates.vortaxel.example',
  /** Pictures that the page shows come from here. */
  staticFilesOrigin: 'https://static.vortaxel.example',

  /**
   * A sign-in in the browser comes back to an address of this machine, for a start from the sources: the system knows no
   * application for its links. The page on which people sign in must allow it too.
   */
  isLoopbackSignInAllowed: false,
  /**
   * Opens the windows that lie over the screen also where they would hide it. For checks, which look at what is in these
   * windows and not through them.
   */
  isOpaqueLayerAllowed: false,

  /** The web client's built files. Without them the window shows the client as the service hosts it. */
  clientFolder: null as string | null,
  /** Settings for the page, where they differ from the client's own defaults. */
  client: {} as Record<string, unknown>,
};

export type HostSettings = Readonly<typeof defaults>;

export function readHostSettings({ resourcesFolder, isPackaged }: { resourcesFolder: string; isPackaged: boolean }) {
  const chosen = isPackaged ? undefined : process.env['VORTAXEL_SETTINGS'];
  const file = chosen ?? join(resourcesFolder, 'settings.json');
  const own = existsSync(file) ? (JSON.parse(readFileSync(file, 'utf8')) as Partial<HostSettings>) : {};
  const clientFolder = isPackaged ? join(resourcesFolder, 'spa-bundle') : null;
  return { ...defaults, clientFolder, ...own } satisfies HostSettings;
}
