import { fetchModule } from './fetchModule.ts';

/** What has come or is on its way, by its address. The first files are named by the page. */
const files = new Map<string, Promise<void>>(
  [...document.querySelectorAll('script[src], link[href]')].map((element) => [
    element.getAttribute('src') ?? element.getAttribute('href')!,
    Promise.resolve(),
  ]),
);

/**
 * The build puts this around each `import()`, and names all files that the module needs. Many browsers keep a module
 * that failed to load, or whose hint did, as failed for the life of the page. So neither is asked for before all of it
 * has come into the browser's cache.
 */
export async function __vitePreload<Module>(load: () => Promise<Module>, names: string[] = []): Promise<Module> {
  const addresses = names.map((name) => `/${name}`);
  const freshScripts = addresses.filter((address) => !files.has(address) && !isStyles(address));
  const coming = addresses.map(loadOnce);
  // Whoever tries again does so for all that failed.
  await Promise.allSettled(coming);
  await Promise.all(coming);
  // Else the browser would find what the modules import one after the other.
  for (const href of freshScripts) document.head.append(createLink('modulepreload', href));
  return load();
}

function loadOnce(address: string): Promise<void> {
  let coming = files.get(address);
  if (!coming) {
    coming = isStyles(address) ? loadStyles(address) : fetchModule(address);
    files.set(address, coming);
    coming.catch(() => files.delete(address));
  }
  return coming;
}

/** At once, since their order counts. A link that failed before keeps its place. */
function loadStyles(href: string) {
  return new Promise<void>((resolve, reject) => {
    const link = createLink('stylesheet', href);
    link.addEventListener('load', () => resolve());
    link.addEventListener('error', () => reject(new Error(`Unable to preload CSS for ${href}`)));
    const failed = document.querySelector(`link[href="${href}"]`);
    if (failed) failed.replaceWith(link);
    else document.head.append(link);
  });
}

function createLink(rel: string, href: string) {
  const link = Object.assign(document.createElement('link'), { rel, crossOrigin: '', href });
  const nonce = document.querySelector<HTMLElement>('meta[property=csp-nonce]')?.nonce;
  if (nonce) link.nonce = nonce;
  return link;
}

const isStyles = (address: string) => address.endsWith('.css');
