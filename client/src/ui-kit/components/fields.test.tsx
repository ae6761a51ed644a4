// @vitest-environment happy-dom
import type { Dayjs } from 'dayjs';
import { act, type ReactNode, useEffect, useState } from 'react';
import { createRoot, type Root } from 'react-dom/client';
import { useForm } from 'react-hook-form';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { DatePicker } from './DatePicker.tsx';
import { Input } from './Input.tsx';
import { InputCopyText } from './InputCopyText.tsx';
import { InputMessage } from './InputMessage.tsx';
import { InputPhone } from './InputPhone.tsx';
import { NewInput } from './NewInput.tsx';
import { TextArea } from './TextArea.tsx';

// Tells React that updates are wrapped in `act`; without it React warns about each one.
vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);

let root: Root;
beforeEach(() => {
  document.body.innerHTML = '<div id="root"></div>';
  root = createRoot(document.getElementById('root')!);
});
afterEach(() => {
  // Unmounting comes before the real timers return, so that components clear their timers on the
  // same clock that set them.
  act(() => root.unmount());
  vi.useRealTimers();
});

const show = (content: ReactNode) => act(() => root.render(content));
const field = (id: string) => document.getElementById(id) as HTMLInputElement;
/**
 * The asynchronous `act` also waits for promises that the click has started, such as writing to
 * the clipboard.
 */
const click = (id: string) => act(async () => field(id).click());
/** As the browser does: React hears only of values that are not its own. */
const type = (id: string, text: string) =>
  act(async () => {
    const element = field(id);
    const prototype = Object.getPrototypeOf(element) as object;
    // React puts its own `value` property on the element to remember the last text. The setter of
    // the prototype goes round it, so the event that follows is seen as a change. Taking the
    // prototype from the element makes this work for a `textarea` too.
    Object.getOwnPropertyDescriptor(prototype, 'value')!.set!.call(element, text);
    element.dispatchEvent(new Event('input', { bubbles: true }));
  });

// The ids of the parts come from the one given: "email" leads to "email-input" and "email-label".
// The error is looked up through `aria-describedby`, so the test does not depend on its id.
test('a field is named by its label and described by its error', () => {
  show(
    <Input id="email" label="E-mail" hasError required>
      <InputMessage>No address</InputMessage>
    </Input>,
  );
  const input = field('email-input');
  expect(document.querySelector<HTMLLabelElement>('#email-label')!.htmlFor).toBe('email-input');
  expect(document.getElementById(input.getAttribute('aria-describedby')!)!.textContent).toBe('No address');
  expect([input.getAttribute('aria-invalid'), input.required]).toEqual(['true', true]);
});

const digitsOnly = (text: string) => text.replace(/\D/g, '');

// The first field has its text from the caller, the second keeps its own after `defaultValue`.
test('a mask refuses a letter, whoever holds the text', async () => {
  const onChange = vi.fn();
  show(
    <>
      <NewInput id="held" value="1" mask={digitsOnly} onChange={onChange} />
      <NewInput id="own" defaultValue="1" mask={digitsOnly} onChange={onChange} />
    </>,
  );
  for (const id of ['held-input', 'own-input']) {
    act(() => field(id).focus());
    await type(id, '1a');
    expect(field(id).value).toBe('1');
  }
  // The mask turns "1a" into "1", which is the text already there, so there is nothing to report.
  expect(onChange).not.toHaveBeenCalled();
  await type('own-input', '12');
  // The single call is the one for "12", which passes the mask unchanged.
  expect([field('own-input').value, onChange.mock.calls.length]).toEqual(['12', 1]);
});

test('clearing a field keeps its focus, and a text that the caller holds is left to the caller', async () => {
  const onClear = vi.fn();
  show(
    <>
      <NewInput id="held" value="1" onClear={onClear} showClearButton />
      <NewInput id="own" defaultValue="1" onClear={onClear} showClearButton />
    </>,
  );
  await click('held-input-clear-icon-button');
  await click('own-input-clear-icon-button');
  // The caller never passes another `value`, so the held "1" stays, while the field with its own
  // text is emptied. Both still report the clear.
  expect([field('held-input').value, field('own-input').value]).toEqual(['1', '']);
  expect(document.activeElement).toBe(field('own-input'));
  expect(onClear).toHaveBeenCalledTimes(2);
});

/**
 * Keeps the copied text as the hint, so copying draws the field again while it shows "Copied" in
 * place of the password.
 */
const CopiedKey = () => {
  const [copied, setCopied] = useState('');
  return <InputCopyText id="key" type="password" value="s3cret" hint={copied} onCopyText={setCopied} readOnly />;
};

test('a copied password is never seen, not even when the screen is drawn again meanwhile', async () => {
  vi.useFakeTimers();
  const writeText = vi.spyOn(navigator.clipboard, 'writeText').mockResolvedValue();
  show(<CopiedKey />);
  const seen: string[] = [];
  // Type and value are noted together: the password in a field of type "text" would be readable.
  const look = () => seen.push(`${field('key-input').type} ${field('key-input').value}`);

  await click('key-copy-icon-button');
  look();
  act(() => vi.advanceTimersByTime(700));
  // The second copy starts the 800 ms anew. At 799 ms after it, 1499 after the first, "Copied"
  // must still be there; one more millisecond brings the password back.
  await click('key-copy-icon-button');
  act(() => vi.advanceTimersByTime(799));
  look();
  act(() => vi.advanceTimersByTime(1));
  look();
  expect(seen).toEqual(['text Copied', 'text Copied', 'password s3cret']);
  // The second copy happens while the field shows "Copied", and must still write the password.
  expect(writeText.mock.calls).toEqual([['s3cret'], ['s3cret']]);
});

const counter = () => document.getElementById('text-textarea-count')!;

test('the counter follows a text from anywhere, and a clear is reported apart from changes', async () => {
  const onChange = vi.fn();
  const onReset = vi.fn();
  const area = (value?: string) => (
    <TextArea id="text" value={value} maxLength={5} onChange={onChange} onReset={onReset} clearable />
  );
  show(area('1234567'));
  // The limit does not cut the text: 7 characters of 5 stay and make the field invalid. Exactly 5
  // are still valid.
  expect([counter().textContent, field('text-textarea').getAttribute('aria-invalid')]).toEqual(['7/5', 'true']);
  show(area('12345'));
  expect([counter().textContent, field('text-textarea').getAttribute('aria-invalid')]).toEqual(['5/5', null]);

  await click('text-clear-button-icon-button');
  // `[[]]` is one call without arguments. The text stays until the caller passes an empty one, as
  // the next step does.
  expect([onReset.mock.calls, onChange.mock.calls]).toEqual([[[]], []]);
  show(area(''));
  expect(counter().textContent).toBe('0/5');
  expect(field('text-clear-button-icon-button').disabled).toBe(true);
});

test('quick changes of a date are one report, to whoever listens when it is due', async () => {
  vi.useFakeTimers();
  const reports: string[] = [];
  const picker = (name: string) => (
    <DatePicker id="start" onChange={(day) => reports.push(`${name} ${day && day.format('D MMM YYYY')}`)} />
  );
  show(picker('first'));
  // The changes come at 0, 100 and 200 ms, each before the 500 ms of the one before are over.
  // After the loop 100 ms have passed since the last, so 399 more are one too few.
  for (const text of ['1/1/2026', '1/2/2026', '1/31/2026']) {
    await type('start-date-picker', text);
    act(() => vi.advanceTimersByTime(100));
  }
  // The listener is replaced while the report is pending; the new one must get it, not the one
  // that was there when the text was typed.
  show(picker('second'));
  act(() => vi.advanceTimersByTime(399));
  expect(reports).toEqual([]);
  act(() => vi.advanceTimersByTime(1));
  expect(reports).toEqual(['second 31 Jan 2026']);

  // February has no 31st day: the date must be reported as invalid, not moved on into March.
  await type('start-date-picker', '2/31/2026');
  act(() => vi.advanceTimersByTime(500));
  expect(reports[1]).toBe('second Invalid Date');

  act(() => field('start-date-picker').focus());
  await type('start-date-picker', '2/1/2026');
  // Leaving the field reports at once. The 500 ms that follow show that the pending report was
  // dropped and does not come a second time.
  act(() => field('start-date-picker').blur());
  expect(reports[2]).toBe('second 1 Feb 2026');
  act(() => vi.advanceTimersByTime(500));
  expect(reports).toHaveLength(3);
});

// An hour such as 21 or 00 needs no am or pm, though the format has one. "9:07" could be either,
// so it is refused, and "12:07 am" is just after midnight.
test.each([
  ['9:07 pm', '21:07'],
  ['09:07PM', '21:07'],
  ['21:07', '21:07'],
  ['00:07', '00:07'],
  ['12:07 am', '00:07'],
  // Morning or evening?
  ['9:07', undefined],
  ['25:00', undefined],
])('a time typed as "%s" is %s', async (typed, expected) => {
  const onChange = vi.fn();
  show(<DatePicker id="time" format="hh:mm A" disableDayPicker onChange={onChange} />);
  act(() => field('time-date-picker').focus());
  await type('time-date-picker', typed);
  act(() => field('time-date-picker').blur());
  const [[time]] = onChange.mock.calls as [[Dayjs]];
  // An invalid time becomes `undefined`, to be compared with the cases that expect none.
  expect(time.isValid() ? time.format('HH:mm') : undefined).toBe(expected);
  expect(field('time-date-picker').getAttribute('aria-invalid')).toBe(expected ? null : 'true');
});

// Pressing "45" twice changes nothing more, and no half of the day is made up until "PM" is
// pressed.
test.each([
  [['PM'], '07:30 PM'],
  [['45', '45'], '07:45'],
  [['45', 'PM'], '07:45 PM'],
])('of a time typed as "7:30" the columns keep what they are not asked to change: %s', async (pressed, expected) => {
  show(<DatePicker id="time" format="hh:mm A" disableDayPicker />);
  act(() => field('time-date-picker').focus());
  await type('time-date-picker', '7:30');
  for (const text of pressed) {
    // The options are found by their text. "45" can only be a minute, as no hour goes so far.
    const option = [...document.querySelectorAll('button')].find(({ textContent }) => textContent === text)!;
    await act(async () => option.click());
  }
  expect(field('time-date-picker').value).toBe(expected);
});

interface PhoneFormProps {
  phone: string;
  required: boolean;
  onReady(validate: () => Promise<boolean>): void;
}

const PhoneForm = ({ phone, required, onReady }: PhoneFormProps) => {
  const { control, trigger, formState } = useForm({ defaultValues: { phone } });
  const { errors } = formState;
  // Hands the check out of the component, so that the test can start it without a submit button.
  // Called without a name, `trigger` checks the whole form.
  useEffect(() => onReady(() => trigger()), [onReady, trigger]);
  return (
    <>
      <InputPhone
        name="phone"
        control={control}
        required={required}
        requiredFailedMessage="required"
        validationFailedMessage="wrong"
      />
      <output>{errors.phone?.message}</output>
    </>
  );
};

// A lone "+7" is not empty, so it fails as a wrong number rather than a missing one. Where no
// number is required the same text passes.
test.each([
  ['a required number that is missing', true, '', 'required'],
  ['the calling code alone', true, '+7', 'wrong'],
  ['too short a number', true, '+7916', 'wrong'],
  ['a number', true, '+79161234567', undefined],
  ['anything where none is required', false, '+7', undefined],
])('a form checks its phone: %s', async (_, required, phone, expected) => {
  const check = vi.fn<(trigger: () => Promise<boolean>) => void>();
  show(<PhoneForm phone={phone} required={required} onReady={check} />);
  // The first argument of the first `onReady` call is the check. Awaiting it inside `act` lets the
  // error reach the page before it is read.
  await act(async () => void (await check.mock.calls[0]![0]()));
  expect(document.querySelector('output')!.textContent || undefined).toBe(expected);
});
