/**
 * English texts for a browser that cannot run the service. Names ending in `Outdated` are the
 * variants for a browser that needs an update.
 */
export default {
  headTitle: 'Unsupported browser',
  headTitleOutdated: 'Browser is outdated',
  title: 'Unsupported browser',
  titleOutdated: 'Browser is outdated',
  hint: 'Please change the browser to use service',
  hintOutdated:
    'Unfortunately, the current version of your browser is not compatible with service.\nFor proper functioning, please update your system or use any of the supported browsers.',
  button: 'Download on browser page',
  openApp: 'Open app',
};
