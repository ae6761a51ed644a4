/**
 * English texts for the dialog about a blocked camera or microphone: what is lost, two steps to
 * allow access, and a way to continue without.
 */
export default {
  title: 'Camera or microphone is blocked',
  description:
    'Without a camera other participants will not see you, and without a microphone they will not hear you, until you allow access in your browser.',
  instructions: 'How to enable access:',
  step1: 'Click the camera or lock icon in the address bar.',
  step2: 'Select "Allow access to devices".',
  learnMore: 'Learn more in instruction',
  continueWithoutDevices: 'I want to continue anyway',
};
