/*
 * Renders the field, choice, date and action controls into a test DOM and drives them as a user
 * would, mostly looking elements up by their Russian accessible names. Controls that keep no value
 * of their own are either given a mock, which shows what they report, or wrapped in a small
 * component that holds the state and prints it into an output element. Date tests fake only the
 * clock, so that user-event can still wait on real timers; the one test about a delay fakes all
 * timers and presses the button directly.
 */
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useState } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { mergeClassNames } from './classNames.ts';
import { DaySelect } from './DaySelect.tsx';
import { DropdownSelect } from './DropdownSelect.tsx';
import { DueDatePicker } from './DueDatePicker.tsx';
import { InlineAction } from './InlineAction.tsx';
import { InlineEdit } from './InlineEdit.tsx';
import { PeriodFilterButton } from './PeriodFilterButton.tsx';
import { QuantityStepper } from './QuantityStepper.tsx';
import { SearchField } from './SearchField.tsx';
import { TextInput } from './TextInput.tsx';
import { useAnsweredByTyping } from './useAnsweredByTyping.ts';
import { usePeriodFilter } from './usePeriodFilter.ts';

// The names looked up below are Russian, so the language is set before anything renders.
beforeEach(() => localStorage.setItem('app_language', 'ru'));
// Some tests install fake timers; left in place they would reach into the next test, where
// user-event could wait forever.
afterEach(() => {
  cleanup();
  vi.useRealTimers();
});

test('a later class wins over an earlier one of the same kind, sizes and colours apart', () => {
  // h-11 replaces h-12 and text-text replaces text-muted, both colours. text-small survives
  // because the merger knows it as a size.
  expect(mergeClassNames('h-12 text-small text-muted', { 'h-11': true }, 'text-text')).toBe(
    'text-small h-11 text-text',
  );
});

// A null means that the attribute must be absent: fields for passwords and addresses do not get
// the Russian text profile.
test.each([
  [{ type: 'tel' } as const, { lang: 'ru', inputmode: 'text' }],
  [{ inputMode: 'decimal' } as const, { lang: 'ru', inputmode: 'decimal' }],
  [{ type: 'password' } as const, { lang: null, autocomplete: null }],
  [{ type: 'text', autoComplete: 'new-password' } as const, { lang: null, autocomplete: 'new-password' }],
  [{ type: 'email', autoComplete: 'email' } as const, { lang: null, autocomplete: 'email' }],
])('the keyboard for %j', (props, attributes) => {
  render(<TextInput {...props} value="" onChange={() => {}} aria-label="Поле" />);
  const field = screen.getByLabelText('Поле');
  // Reads just the attributes that the row names, so a row says nothing about the others.
  const given = Object.fromEntries(Object.keys(attributes).map((name) => [name, field.getAttribute(name)]));
  expect(given).toEqual(attributes);
});

test('Enter in a search field searches everywhere, but not for one letter or within a composition', () => {
  const search = vi.fn();
  const listener = (event: Event) => search((event as CustomEvent).detail);
  window.addEventListener('open-global-search', listener);
  // Three characters, but a single letter once the spaces are trimmed, which is too short to
  // search for.
  const { rerender } = render(<SearchField value=" ц " onChange={() => {}} placeholder="Поиск" />);
  const pressEnter = (init = {}) => fireEvent.keyDown(screen.getByLabelText('Поиск'), { key: 'Enter', ...init });
  pressEnter();
  rerender(<SearchField value=" цемент " onChange={() => {}} placeholder="Поиск" />);
  // Key code 229 marks an Enter that belongs to a composition, even where isComposing is not set.
  pressEnter({ keyCode: 229 });
  // Covers both presses so far: the single letter and the composition.
  expect(search).not.toHaveBeenCalled();
  pressEnter();
  // The event carries the trimmed text, not the raw value of the field.
  expect(search).toHaveBeenCalledExactlyOnceWith('цемент');
  window.removeEventListener('open-global-search', listener);
});

test('a list of choices shows the chosen one, or its name for none', async () => {
  const choose = vi.fn();
  const options = [
    { value: 'all', label: 'Все типы' },
    { value: 'pdf', label: 'PDF' },
  ];
  const { rerender } = render(<DropdownSelect label="Тип" value="pdf" options={options} onChange={choose} />);
  const trigger = screen.getByRole('button', { name: 'Тип: PDF' });
  // The button shows the option's label alone, while its accessible name also has the label of the
  // list. The class chrome-on marks that something is chosen.
  expect([trigger.textContent, trigger.className.includes('chrome-on')]).toEqual(['PDF', true]);
  await userEvent.click(trigger);
  await userEvent.click(screen.getByRole('option', { name: 'Все типы' }));
  expect(choose).toHaveBeenCalledExactlyOnceWith('all');
  expect(screen.queryByRole('listbox')).toBeNull();
  // No option has an empty value, so the button falls back to the label of the list and loses its
  // mark.
  rerender(<DropdownSelect label="Тип" value="" options={options} onChange={choose} />);
  expect([trigger.textContent, trigger.className.includes('chrome-on')]).toEqual(['Тип', false]);
});

// A step is 1. 2,5 becomes 3,5 with a decimal comma; 0.3 less 1 would be -0.7 and stops at 0; an
// empty field counts as 0 and becomes 1.
test.each([
  ['2,5', 'Больше', '3,5'],
  ['0.3', 'Меньше', '0'],
  ['', 'Больше', '1'],
])('%j and "%s" make %s', (value, button, result) => {
  const change = vi.fn();
  render(<QuantityStepper value={value} unit="кг" onChange={change} />);
  screen.getByRole('button', { name: button }).click();
  expect(change).toHaveBeenCalledExactlyOnceWith(result);
});

/**
 * The stepper shows the value it is given, so typing needs a parent that hands each change back.
 */
function Quantity() {
  const [text, setText] = useState('');
  return <QuantityStepper value={text} unit="кг" onChange={setText} />;
}

test('a quantity takes a decimal comma, and no sign or letters', async () => {
  render(<Quantity />);
  const field = screen.getByLabelText<HTMLInputElement>('Количество, кг');
  // The minus, the space and the letters are dropped one by one as they are typed, which leaves
  // 1,5.
  await userEvent.type(field, '-1,5 кг');
  expect(field.value).toBe('1,5');
});

test('an edited value stays in its field until it is saved', async () => {
  // Only the first save fails; later calls return undefined and count as a success.
  const save = vi.fn().mockRejectedValueOnce(new Error('нет сети'));
  render(<InlineEdit label="Адрес" value="" onSave={save} />);
  await userEvent.click(screen.getByRole('button', { name: 'Адрес: —' }));
  await userEvent.keyboard('Лесная, 8{Enter}');
  // After the failure the field is still open with the typed text, so a second Enter can try
  // again.
  expect(screen.getByLabelText('Адрес')).toHaveProperty('value', 'Лесная, 8');
  await userEvent.keyboard('{Enter}');
  expect(save).toHaveBeenCalledTimes(2);
  // The save went through, but the parent still passes an empty value, and the closed control
  // shows what the parent passes.
  expect(screen.getByRole('button', { name: 'Адрес: —' })).toBeTruthy();
});

test('who goes on to another field while a value is saved stays there, and who waits goes on from the value', async () => {
  // Each save puts its own resolver here, so the test decides when the saving ends.
  let finish = () => {};
  const save = () => new Promise<void>((resolve) => (finish = resolve));
  render(
    <>
      <InlineEdit label="Имя" value="Склад" onSave={save} />
      <input aria-label="Описание" />
    </>,
  );
  // In the first round the user moves to the other field before the save ends, and the focus must
  // stay there. In the second nobody moves, and the focus must land on the button that shows the
  // value.
  for (const next of ['Описание', 'Имя: Склад']) {
    await userEvent.click(screen.getByRole('button', { name: 'Имя: Склад' }));
    await userEvent.keyboard('{Enter}');
    if (next === 'Описание') await userEvent.click(screen.getByLabelText(next));
    // An async act also lets the code that waits for the save run before the focus is checked.
    await act(async () => finish());
    expect(document.activeElement).toBe(screen.getByLabelText(next));
  }
});

test('Escape leaves the field of one line and nothing else', async () => {
  const closeDialog = vi.fn();
  // Stands for a dialog that listens on the window and would close on the same Escape.
  window.addEventListener('keydown', closeDialog);
  const { rerender } = render(<InlineEdit label="Имя" value="Склад" />);
  await userEvent.click(screen.getByRole('button'));
  await userEvent.keyboard(' 2');
  // A new value from the parent must not overwrite what is being typed: the field keeps its draft,
  // Склад 2.
  rerender(<InlineEdit label="Имя" value="Склад на Лесной" />);
  expect(screen.getByLabelText('Имя')).toHaveProperty('value', 'Склад 2');
  // The typed characters may have reached the listener too; only Escape counts from here.
  closeDialog.mockClear();
  await userEvent.keyboard('{Escape}');
  // Escape drops the draft and shows the parent's latest value, not the one from when the editing
  // began.
  expect(screen.getByRole('button').textContent).toBe('Склад на Лесной');
  expect(closeDialog).not.toHaveBeenCalled();
  window.removeEventListener('keydown', closeDialog);
});

test('an inline action runs once, shows its success and can be pressed again', async () => {
  // Set before the render, so that the delay after the success runs on the fake clock.
  vi.useFakeTimers();
  let finish = () => {};
  const work = vi.fn(() => new Promise<void>((resolve) => (finish = resolve)));
  render(<InlineAction actionText="Принять" onAction={work} />);
  const button = screen.getByRole('button');
  const status = () => button.dataset.status;
  // Both clicks fall into one act, with no render between them, so a guard that relied on rendered
  // state would let the second one through.
  act(() => {
    button.click();
    button.click();
  });
  expect([status(), work.mock.calls.length]).toEqual(['loading', 1]);
  await act(async () => finish());
  expect(status()).toBe('success');
  // Two seconds are enough for the success to give way to idle.
  act(() => vi.advanceTimersByTime(2000));
  expect(status()).toBe('idle');
});

test('an inline action whose caller says that it is busy ignores presses', () => {
  const work = vi.fn();
  const { rerender } = render(<InlineAction actionText="Принять" status="loading" onAction={work} />);
  screen.getByRole('button').click();
  expect(work).not.toHaveBeenCalled();
  // With the status given by the caller, it alone decides: while it says idle, both presses run.
  rerender(<InlineAction actionText="Принять" status="idle" onAction={work} />);
  screen.getByRole('button').click();
  screen.getByRole('button').click();
  expect(work).toHaveBeenCalledTimes(2);
});

test('31 March in February is its last day', () => {
  const change = vi.fn();
  render(<DaySelect label="от" value="2024-03-31" onChange={change} />);
  // Months are numbered from 0 in the options, so 1 is February. It has no 31st, and the day falls
  // back to 29 in the leap year 2024.
  fireEvent.change(screen.getByLabelText('от, месяц'), { target: { value: '1' } });
  expect(change).toHaveBeenCalledExactlyOnceWith('2024-02-29');
});

/**
 * The output element has the role status, by which the test reads the range next to the button.
 */
function PeriodFilterOnScreen() {
  const filter = usePeriodFilter();
  return (
    <>
      <PeriodFilterButton filter={filter} />
      <output>{`${filter.range.from}…${filter.range.to}`}</output>
    </>
  );
}

test('a period of own days is put in order and can be removed', async () => {
  // 22:30 UTC on 9 March is already 01:30 on 10 March in Moscow, so a day taken from UTC would
  // fail here.
  vi.useFakeTimers({ now: new Date('2026-03-09T22:30:00Z'), toFake: ['Date'] });
  render(<PeriodFilterOnScreen />);
  const range = () => screen.getByRole('status').textContent;
  await userEvent.click(screen.getByRole('button', { name: 'Период' }));
  await userEvent.click(screen.getByRole('option', { name: 'Своя дата' }));
  expect(range()).toBe('2026-03-10…2026-03-10');
  // Sets the end to 5 March, before the start on 10 March; the range comes out with the two
  // swapped.
  fireEvent.change(screen.getByLabelText('до, день'), { target: { value: '5' } });
  expect(range()).toBe('2026-03-05…2026-03-10');
  await userEvent.click(screen.getByText('Готово'));
  expect(screen.getByRole('button', { name: '5–10 мар' })).toBeTruthy();
  await userEvent.click(screen.getByRole('button', { name: 'Сбросить фильтр' }));
  // Finding a single button also proves that the one for resetting is gone, since getByRole throws
  // when several match.
  expect([range(), screen.getByRole('button').textContent]).toEqual(['…', 'Период']);
});

/**
 * Holds the due date as a form would and prints the exact string that the picker reports.
 */
function DueDateOnScreen({ initial }: { initial: string }) {
  const [due, setDue] = useState(initial);
  return (
    <>
      <DueDatePicker value={due} onChange={setDue} />
      <output>{due}</output>
    </>
  );
}

test('a due date is chosen in Moscow time', async () => {
  vi.useFakeTimers({ now: new Date('2026-03-09T22:30:00Z'), toFake: ['Date'] });
  render(<DueDateOnScreen initial="" />);
  const due = () => screen.getByRole('status').textContent;
  await userEvent.click(screen.getByRole('button', { name: /Выбрать срок/ }));
  await userEvent.click(screen.getByRole('button', { name: 'Следующий месяц' }));
  // Today is 10 March in Moscow, so one step forward shows April.
  await userEvent.click(screen.getByRole('button', { name: '30 апреля' }));
  await userEvent.click(screen.getByText('09:00'));
  // 09:00 in Moscow, three hours ahead of UTC, is 06:00 UTC.
  expect(due()).toBe('2026-04-30T06:00:00.000Z');
  await userEvent.click(screen.getByText('Сбросить срок'));
  expect(due()).toBe('');
});

// A new day keeps the time, and a new time keeps the day. A value without a time stays a bare date
// when only its day changes, and becomes a full UTC time once 09:00 is chosen.
test.each([
  ['2026-03-18T12:00:00+00:00', 'Завтра', '2026-03-10T12:00:00.000Z'],
  ['2026-03-18', 'Завтра', '2026-03-10'],
  ['2026-03-18T12:00:00+00:00', '20 марта', '2026-03-20T12:00:00.000Z'],
  ['2026-03-18', '20 марта', '2026-03-20'],
  ['2026-03-18', '09:00', '2026-03-18T06:00:00.000Z'],
])('of %s «%s» changes one half', async (initial, button, due) => {
  vi.useFakeTimers({ now: new Date('2026-03-09T12:00:00Z'), toFake: ['Date'] });
  render(<DueDateOnScreen initial={initial} />);
  await userEvent.click(screen.getByRole('button', { name: /Выбрать срок/ }));
  await userEvent.click(screen.getByRole('button', { name: button }));
  expect(screen.getByRole('status').textContent).toBe(due);
});

test('Tab stops at one day of the calendar, and the arrows lead to the others', async () => {
  render(<DueDateOnScreen initial="2026-03-18T09:00:00Z" />);
  await userEvent.click(screen.getByRole('button', { name: /Выбрать срок/ }));
  screen.getByRole('button', { name: 'Следующий месяц' }).focus();
  // Tab enters the grid at the chosen day, the 18th. Down leads to the 25th, left to the 24th, and
  // Enter takes it with the time unchanged.
  await userEvent.tab();
  await userEvent.keyboard('{ArrowDown}{ArrowLeft}{Enter}');
  expect(screen.getByRole('status').textContent).toBe('2026-03-24T09:00:00.000Z');
  // One more Tab leaves the whole grid for the times, instead of walking through the remaining
  // days.
  await userEvent.tab();
  expect(document.activeElement?.textContent).toBe('09:00');
});

test('a minute between the steps is kept until another one is chosen', async () => {
  render(<DueDateOnScreen initial="2026-03-05T09:07:00Z" />);
  await userEvent.click(screen.getByRole('button', { name: /5 марта 2026 г., 12:07/ }));
  // 09:07 UTC is 12:07 in Moscow. Changing the hour to 13 gives 10:07 UTC: the 7 minutes are not
  // rounded to a step.
  fireEvent.change(screen.getByLabelText('Часы'), { target: { value: '13' } });
  expect(screen.getByRole('status').textContent).toBe('2026-03-05T10:07:00.000Z');
});

function CodeForm() {
  const [code, setCode] = useState('');
  const [error, setError] = useState('');
  useAnsweredByTyping(error !== '', () => setError(''));
  const type = (text: string) => {
    setCode(text);
    // The error comes up while the second character is being handled, the very input event that
    // must not clear it again.
    if (text.length === 2) setError('Код неверен');
  };
  return (
    <>
      <TextInput aria-label="Код" value={code} onChange={type} />
      {error}
    </>
  );
}

test('an error stays with the letter that brought it up, and goes with the next', async () => {
  const { container } = render(<CodeForm />);
  const field = screen.getByLabelText('Код');
  await userEvent.type(field, '12');
  expect(container.textContent).toBe('Код неверен');
  // The text is now three characters long, so the error is not set anew and the listener clears
  // it.
  await userEvent.type(field, '3');
  expect(container.textContent).toBe('');
});
