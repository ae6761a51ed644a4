/*
 * Opens a form that changes the speech detector's thresholds while it runs. The form walks through
 * a table that pairs each label with a way to read and a way to set one value. There is no step to
 * apply: each change of an input goes straight to the detector, and the form shows the detector's
 * own values and its two running scores beside the inputs.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import type { SpeechRecognize } from '#modules/Devices/speechDetector.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import styles from './FeaturesPanel.module.css';

/** What the detector of speech into a switched-off microphone goes by. */
export const MicNotificationTuningPanel = () => {
  // Closing unmounts the form: what was typed is gone from the inputs, but what was passed to the
  // detector isn't taken back.
  const [isOpen, setOpen] = useState(false);
  return (
    <>
      <IconButton
        id="speechTuning"
        size="small"
        aria-expanded={isOpen}
        text="Настройки распознавания речи"
        onClick={() => setOpen(!isOpen)}
      />
      {isOpen && <TuningForm />}
    </>
  );
};

/**
 * An observer because it reads the detector while drawing; the `value` functions of the table run
 * in the same render and are tracked with it. The inputs are uncontrolled and start empty, so the
 * current value stands in the output next to them.
 */
const TuningForm = observer(() => {
  const detector = useStores().participantStore.deviceStore.speechRecognize;
  return (
    <div className={styles.tuning}>
      <FigmaTypography size="main-text-bold">Настройка триггера речи:</FigmaTypography>
      <FigmaTypography size="label-text-medium">
        -Счетчик речи считает каждое изменение уровня звука за 1 поинт
      </FigmaTypography>
      <FigmaTypography size="label-text-medium">
        -Счетчик тишины считает каждую милисикунду уровня звука меньше порога за 1 поинт (длительность тишины)
      </FigmaTypography>
      {fields.map(({ label, set, value }) => (
        <label key={label} className={styles.field}>
          {label}
          <input type="number" onChange={(event) => set(detector, Number(event.target.value))} />
          <output>{value(detector)}</output>
        </label>
      ))}
      <span>Очки речи: {detector.speechScores}</span>
      <span>Очки тишины: {detector.silenceScores}</span>
    </div>
  );
});

/**
 * One row of the form. The label is also the React key, so no two rows may share it.
 */
interface TuningField {
  label: string;
  value(detector: SpeechRecognize): number;
  /**
   * Called at each change of the input: typing 12 passes 1 and then 12, and clearing the input
   * passes 0.
   */
  set(detector: SpeechRecognize, value: number): void;
}

/**
 * Rows appear in this order. The setters are named differently from the fields they stand beside,
 * so this table is where to look up which belongs to which.
 */
const fields: readonly TuningField[] = [
  {
    label: 'Время в течении которого будем слушать речь это или нет в сек.',
    // In seconds: how long to listen before deciding whether it is speech.
    value: (detector) => detector.checkingSpeechPeriodInSec,
    set: (detector, value) => detector.setCheckingSpeechPeriodInSec(value),
  },
  {
    label: 'Уровень звука при котором считаем что это звук речи (1 - 10)',
    value: (detector) => detector.minAudioLevelForSpeech,
    set: (detector, value) => detector.setSoundLevelForSpeech(value),
  },
  {
    label: 'Уровень звука при котором считаем что это тишина (1 - 10)',
    value: (detector) => detector.maxAudioLevelForSilence,
    set: (detector, value) => detector.setSoundLevelForSilence(value),
  },
  {
    label: 'Порог счетчика для старта проверки на речь',
    // The score at which the check for speech starts; the next row has the score at which it
    // counts as speech.
    value: (detector) => detector.minScoresForSpeechWatching,
    set: (detector, value) => detector.setLooksLikeSpeechTriggerLevel(value),
  },
  {
    label: 'Порог счетчика при котором это речь',
    value: (detector) => detector.minScoresForSpeech,
    set: (detector, value) => detector.setIsSpeechScoresTriggerLevel(value),
  },
  {
    label: 'Порог счетчика тишины для сброса счетчика речи на 0, меньше него считается паузой между словами',
    // By the form's own text silence scores one point a millisecond, so 500 means half a second. A
    // shorter silence counts as a pause between words and doesn't reset the speech score.
    value: (detector) => detector.minSilenceScoresForSilence,
    set: (detector, value) => detector.setIsSilenceScoresTriggerLevel(value),
  },
  {
    label: 'Пауза перед следующей проверкой на речь в сек',
    // In seconds, unlike the silence score above.
    value: (detector) => detector.delayBeforeNextCheckingSpeechSec,
    set: (detector, value) => detector.setDelayBeforeCheckingSpeechSec(value),
  },
];
