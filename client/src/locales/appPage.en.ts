/**
 * English texts of the app download page; the numbered tags mark the piece a component draws.
 */
export default {
  help: 'Help',
  title: 'Download <0>{{ Logo }}</0> to your device',
  subtitle: 'or use the web version',
  storeButton: 'Available on <0>{{ Store }}</0>',
  browserLink: 'Open in browser',
};
