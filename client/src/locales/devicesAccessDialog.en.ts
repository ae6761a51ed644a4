export default {
  title: 'No access to camera and microphone',
  description: 'Other participants will not be able to see or hear you until you allow access in your browser.',
  instructions: 'How to enable access:',
  step1: 'Click the camera or lock icon in the address bar.',
  step2: 'Select "Allow access to devices".',
  learnMore: 'Learn more in instruction',
  continueWithoutDevices: 'I want to continue without camera and microphone',
};
