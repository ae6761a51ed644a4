/*
 * Renders specimens of text fields, date pickers, sliders, a colour picker, progress bars and
 * shortened text. Three pieces of local state make the results visible: the text of the limited
 * area, a log shared by the date pickers, and the list of chosen colours. The log and the colours
 * are printed in output elements beside their controls. The remaining specimens run on fixed props
 * or keep their own value.
 */
import Pipette from 'lucide-react/icons/pipette';
import { useState } from 'react';
import { ColorPicker } from '#ui-kit/components/ColorPicker.tsx';
import { DatePicker } from '#ui-kit/components/DatePicker.tsx';
import { FixedText } from '#ui-kit/components/FixedText.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { InputCopyText } from '#ui-kit/components/InputCopyText.tsx';
import { LinearProgress } from '#ui-kit/components/LinearProgress.tsx';
import { Slider } from '#ui-kit/components/Slider.tsx';
import { TextArea } from '#ui-kit/components/TextArea.tsx';
import { TruncatedText } from '#ui-kit/components/TruncatedText.tsx';
import { getDatePickerPlaceholder } from '#ui-kit/datePickerFormat.ts';
import { Specimen } from '../Specimen.tsx';

/**
 * The progress bars at the end take their value from their place, 30 + index * 20, which gives 30,
 * 50, 70 and 90.
 */
const TextAndDates = () => {
  // Starts with 64 characters against a maxLength of 40. A browser holds typing to maxlength but
  // does not cut a value set by code, so the field opens above its limit. Typing and the reset
  // both come back through this state.
  const [text, setText] = useState('A text that is longer than its limit, as one from outside may be');
  // Shared by the date, range and time pickers, so the printed order is the order of their calls,
  // whichever picker made them.
  const [reports, setReports] = useState<string[]>([]);
  // Colours in the order of choice; the same colour chosen twice is listed twice.
  const [colors, setColors] = useState<string[]>([]);
  // Takes any value and stores its text, so a missing one is logged as "undefined". The updater
  // form builds on the latest list, so several calls before the next render are all kept. The
  // range picker hands over days.length instead of the days: two days are logged as "2".
  const report = (value: unknown) => setReports((earlier) => [...earlier, String(value)]);
  return (
    <>
      <Specimen of="TextArea">
        <div style={{ width: 320 }}>
          <TextArea
            id="kit-limited"
            label="Description"
            required
            hint="Seen by everybody"
            maxLength={40}
            clearable
            value={text}
            onChange={(event) => setText(event.target.value)}
            onReset={() => setText('')}
          />
        </div>
        <div style={{ width: 320 }}>
          <TextArea id="kit-plain-area" label="Plain" placeholder="Write here" />
        </div>
        <div style={{ width: 320 }}>
          <TextArea label="Disabled" defaultValue="Cannot be changed" disabled />
        </div>
      </Specimen>
      <Specimen of="InputCopyText">
        <InputCopyText
          id="kit-link"
          label="Link"
          defaultValue="https://example.com/room"
          readOnly
          buttonHint="Copy link"
        />
        <InputCopyText id="kit-key" label="Key" type="password" value="s3cret" readOnly />
      </Specimen>
      <Specimen of="DatePicker">
        <div style={{ width: 200 }}>
          <DatePicker id="kit-date" label="Start date" placeholder={getDatePickerPlaceholder('en')} onChange={report} />
        </div>
        <div style={{ width: 280 }}>
          <DatePicker
            id="kit-range"
            label="Период"
            currentLocale="ru"
            placeholder={getDatePickerPlaceholder('ru')}
            range
            rangeHover
            dateSeparator=" — "
            onChange={(days) => report(days.length)}
          />
        </div>
        <div style={{ width: 120 }}>
          <DatePicker
            id="kit-time"
            label="Time"
            format="hh:mm A"
            placeholder="__:__"
            disableDayPicker
            onChange={report}
          />
        </div>
        <div style={{ width: 120 }}>
          <DatePicker id="kit-date-disabled" label="Disabled" value="2026-03-01" disabled />
        </div>
        <output id="kit-dates">{reports.join(', ')}</output>
      </Specimen>
      <Specimen of="Slider and ColorPicker">
        <div style={{ width: 240 }}>
          <Slider id="kit-opacity" label="Opacity" min={32} max={255} defaultValue={128} showMinMax />
        </div>
        <div style={{ width: 240 }}>
          <Slider label="Disabled" min={0} max={10} defaultValue={5} disabled />
        </div>
        <ColorPicker
          id="kit-color"
          aria-label="Background"
          icon={<Icon of={Pipette} size={18} />}
          onSelect={(color, reset) => {
            // The picker passes this callback along with the colour, and it is called on each
            // selection, before the colour is recorded.
            reset();
            // A new array is needed here: React compares state by identity, so pushing into the
            // old one would not bring a new render.
            setColors([...colors, color]);
          }}
        />
        <output id="kit-colors">{colors.join(', ')}</output>
      </Specimen>
      <Specimen of="LinearProgress">
        {['', 'info', 'warn', 'error'].map((color, index) => (
          <LinearProgress key={color} aria-label="Progress" color={color} value={30 + index * 20} />
        ))}
      </Specimen>
      <Specimen of="TruncatedText and FixedText">
        <div style={{ width: 160 }}>
          <TruncatedText>A title that is longer than its place</TruncatedText>
        </div>
        <div style={{ width: 160 }}>
          <TruncatedText>Short</TruncatedText>
        </div>
        <span>
          <FixedText value={128} />|
        </span>
      </Specimen>
    </>
  );
};

export default TextAndDates;
