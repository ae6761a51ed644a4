/**
 * English texts about blocked devices, shorter than devicesAccessDialog: a link replaces the
 * steps.
 */
export default {
  title: 'Access to devices is blocked',
  description: 'Follow the link for instructions',
};
