/**
 * English notices about what an administrator did to a participant's devices and demonstrations,
 * and a warning about an old system. The `forbidden` and `allowed` texts tell of a changed
 * permission, the `adminTurnedOff` ones of something that was switched off. In `unsupportedOS`,
 * `os` 'Android' and `minVersion` 10 give 'with Android version below 10'.
 */
export default {
  forbiddenBroadcastAudio: 'Administrator has disabled your microphone',
  forbiddenBroadcastVideo: 'Administrator has disabled your camera',
  forbiddenBroadcastScreen: 'Administrator has disabled your sharing functionality',
  allowedBroadcastAudio: 'Administrator has enabled your microphone',
  allowedBroadcastVideo: 'Administrator has enabled your camera',
  allowedBroadcastScreen: 'Administrator has enabled your screen sharing',
  adminTurnedOffCamera: 'Administrator has turned off your camera',
  adminTurnedOffMicrophone: 'Administrator has turned off your microphone',
  adminTurnedOffScreenSharing: 'Administrator has turned off your screen sharing',
  adminTurnedOffPdfDemonstration: 'Administrator has turned off your PDF demonstration',
  adminTurnedOffMiroBoard: 'Administrator has turned off your Miro board demonstration',
  adminTurnedOffEmbeddedContent: 'Administrator has turned off your link demonstration',
  unsupportedOS: {
    msg: 'The service might work unstable with {{os}} version below {{minVersion}}',
    hint: 'Please use desktop version for more comfortable work',
    buttonText: 'Enter',
  },
};
