import type { Plugin } from 'vite';

/**
 * Adds to the build the files by which phones open the product's links in its applications. Which applications these are
 * is a setting (`.env`).
 */
export function mobileAppLinks({ VITE_IOS_APPS = '', VITE_ANDROID_APPS = '' }: Record<string, string>): Plugin {
  const iosApps = words(VITE_IOS_APPS);
  const files = {
    'apple-app-site-association': {
      applinks: { details: [{ appIDs: iosApps, components: iosAddresses }] },
      webcredentials: { apps: iosApps },
    },
    'assetlinks.json': words(VITE_ANDROID_APPS).map((app) => {
      const [name, ...fingerprints] = app.split('=').flatMap((part) => part.split(','));
      return {
        relation: ['delegate_permission/common.handle_all_urls'],
        target: { namespace: 'android_app', package_name: name, sha256_cert_fingerprints: fingerprints },
      };
    }),
  };
  return {
    name: 'mobile-app-links',
    generateBundle() {
      for (const [name, content] of Object.entries(files)) {
        this.emitFile({ type: 'asset', fileName: `.well-known/${name}`, source: JSON.stringify(content, null, 2) });
      }
    },
  };
}

/** The first that fits counts. */
const iosAddresses = [
  { '/': '/room/*/statistics/*', exclude: true },
  { '/': '/room/*/records' },
  { '/': '/room/*', '?': { fromAppPage: '1' }, exclude: true },
  { '/': '/room/*' },
  { '/': '/space/*' },
  { '/': '/invite/*' },
];

const words = (text: string) => text.split(/\s+/).filter(Boolean);
