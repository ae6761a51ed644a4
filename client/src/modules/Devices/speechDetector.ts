import { action, observable } from 'mobx';

/**
 * Tells speech from silence by the levels of the microphone, whole numbers from 0 to 10. Speech is a level that keeps
 * changing at speaking loudness; silence is a microphone that stays completely quiet.
 */
export class SpeechRecognize {
  @observable accessor speechScores = 0;
  @observable accessor silenceScores = 0;

  /** From this speech score on, it is worth checking whether somebody speaks. */
  @observable accessor minScoresForSpeechWatching = 15;
  /** From this speech score on, somebody speaks. */
  @observable accessor minScoresForSpeech = 50;
  @observable accessor minAudioLevelForSpeech = 6;
  @observable accessor maxAudioLevelForSilence = 2;
  /** Above this silence score the microphone is silent, and what was heard before no longer counts. */
  @observable accessor minSilenceScoresForSilence = 100;
  @observable accessor checkingSpeechPeriodInSec = 5;
  @observable accessor delayBeforeNextCheckingSpeechSec = 15;

  /** The device store still holds the level before this one while it hands the new one over. */
  constructor(private readonly deviceStore: { readonly microphoneAudioLevel: number }) {}

  @action processAudioLevelScores(level: number) {
    if (level !== this.deviceStore.microphoneAudioLevel && level >= this.minAudioLevelForSpeech) {
      this.speechScores += 1;
    }
    if (!this.isSilent && level <= this.maxAudioLevelForSilence) this.silenceScores += 1;
    if (level > 0) this.silenceScores = 0;
    if (this.isSilent) this.speechScores = 0;
  }

  @action resetSpeechScores() {
    this.speechScores = 0;
  }
  @action resetSilenceScores() {
    this.silenceScores = 0;
  }

  // The tuning panel turns these.
  @action setLooksLikeSpeechTriggerLevel(score: number) {
    this.minScoresForSpeechWatching = score;
  }
  @action setIsSpeechScoresTriggerLevel(score: number) {
    this.minScoresForSpeech = score;
  }
  @action setSoundLevelForSpeech(level: number) {
    this.minAudioLevelForSpeech = level;
  }
  @action setIsSilenceScoresTriggerLevel(score: number) {
    this.minSilenceScoresForSilence = score;
  }
  @action setSoundLevelForSilence(level: number) {
    this.maxAudioLevelForSilence = level;
  }
  @action setCheckingSpeechPeriodInSec(seconds: number) {
    this.checkingSpeechPeriodInSec = seconds;
  }
  @action setDelayBeforeCheckingSpeechSec(seconds: number) {
    this.delayBeforeNextCheckingSpeechSec = seconds;
  }

  private get isSilent() {
    return this.silenceScores > this.minSilenceScoresForSilence;
  }
}
