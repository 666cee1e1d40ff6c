/*
 * Checks how dialogs, sheets and menus behave together: which one a closing key reaches, where the
 * focus goes and returns, and when a confirmation or a form fires. Small host components hold the
 * open state, as a real screen would, and the tests drive them through clicks and keys. The
 * closing tests run once for Escape and once for the back button. Assertions read the focused
 * element and the dialogs present in the document, so they cover the hooks behind the components
 * without calling them directly.
 */
import { act, cleanup, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useRef, useState } from 'react';
import { afterEach, expect, onTestFinished, test, vi } from 'vitest';
import { AnchoredPopover } from './AnchoredPopover.tsx';
import { BottomSheet } from './BottomSheet.tsx';
import { ConfirmDialog } from './ConfirmDialog.tsx';
import { dispatchHardwareBack, useHardwareBack } from './hardwareBack.ts';
import { Modal } from './Modal.tsx';
import { SheetDialog } from './SheetDialog.tsx';

// Unmounting also takes the portals out of the body; a dialog left there would be found by the
// role queries of the next test.
afterEach(cleanup);

/**
 * Children land inside the sheet, so one Sheet can be nested in another. A new version changes the
 * key and remounts the dialog while the open state, which lives here, survives.
 */
function Sheet({ name, version, children }: { name: string; version?: number; children?: React.ReactNode }) {
  const [open, setOpen] = useState(false);
  return (
    <>
      <button type="button" onClick={() => setOpen(true)}>
        Открыть {name}
      </button>
      <SheetDialog key={version} open={open} onClose={() => setOpen(false)} title={name}>
        <input aria-label={`Поле ${name}`} />
        {children}
      </SheetDialog>
    </>
  );
}

function Menu() {
  const anchor = useRef<HTMLButtonElement>(null);
  const [open, setOpen] = useState(false);
  return (
    <>
      <button type="button" ref={anchor} onClick={() => setOpen(!open)}>
        Меню
      </button>
      <AnchoredPopover open={open} onClose={() => setOpen(false)} anchorRef={anchor}>
        <button type="button">Пункт</button>
        <button type="button">Последний</button>
      </AnchoredPopover>
    </>
  );
}

/**
 * One state holds either the menu or the form, so choosing the row closes the menu in the same
 * render that opens the form.
 */
function MenuWithForm() {
  const anchor = useRef<HTMLButtonElement>(null);
  const [shown, show] = useState<'menu' | 'form' | null>(null);
  return (
    <>
      <button type="button" ref={anchor} onClick={() => show('menu')}>
        Меню
      </button>
      <AnchoredPopover open={shown === 'menu'} onClose={() => show(null)} anchorRef={anchor}>
        <button type="button" onClick={() => show('form')}>
          Приход
        </button>
      </AnchoredPopover>
      <SheetDialog open={shown === 'form'} onClose={() => show(null)} title="Приход" onSubmit={() => {}}>
        <input aria-label="Количество" />
      </SheetDialog>
    </>
  );
}

/**
 * Confirming removes the row and closes the question in one update, so the button that opened the
 * question no longer exists when the focus has to go back.
 */
function Rows() {
  const [names, setNames] = useState(['Цемент', 'Песок', 'Кабель']);
  const [doomed, setDoomed] = useState('');
  const remove = () => {
    setNames(names.filter((name) => name !== doomed));
    setDoomed('');
  };
  return (
    <>
      {names.map((name) => (
        <button key={name} type="button" onClick={() => setDoomed(name)}>
          {name}
        </button>
      ))}
      <ConfirmDialog
        open={doomed !== ''}
        onClose={() => setDoomed('')}
        onConfirm={remove}
        title="Удалить?"
        description=""
      />
    </>
  );
}

/**
 * The question is open from the first render, so the screen and the dialog take up the back button
 * in the same mount, with no later opening to put them in order.
 */
function ScreenWithQuestion({ onLeave }: { onLeave: () => void }) {
  const [asks, setAsks] = useState(true);
  useHardwareBack(true, onLeave);
  return (
    <Modal open={asks} onClose={() => setAsks(false)} title="Выйти?">
      Черновик сохранён
    </Modal>
  );
}

/**
 * Names come in document order. Only sheets carry an aria-label; a Modal is named by its heading
 * and would give null here.
 */
const openDialogs = () => screen.queryAllByRole('dialog').map((dialog) => dialog.getAttribute('aria-label'));

const closings = {
  Escape: () => userEvent.keyboard('{Escape}'),
  'the back button': async () => void dispatchHardwareBack(),
};

test.each(Object.entries(closings))('%s closes the upper one of two sheets', async (_, close) => {
  render(
    <Sheet name="Задача">
      <Sheet name="Участники" />
    </Sheet>,
  );
  await userEvent.click(screen.getByText('Открыть Задача'));
  await userEvent.click(screen.getByText('Открыть Участники'));
  expect(openDialogs()).toEqual(['Задача', 'Участники']);

  // The back button is dispatched outside act, so the new render may come after the call has
  // returned. Waiting for the upper sheet to go also keeps the second closing from hitting it
  // again.
  await close();
  await vi.waitFor(() => expect(openDialogs()).toEqual(['Задача']));
  await close();
  await vi.waitFor(() => expect(openDialogs()).toEqual([]));
});

test.each(Object.entries(closings))(
  '%s closes a menu and leaves the sheet in which it was opened',
  async (_, close) => {
    render(
      <Sheet name="Задача">
        <Menu />
      </Sheet>,
    );
    await userEvent.click(screen.getByText('Открыть Задача'));
    await userEvent.click(screen.getByText('Меню'));
    await close();
    await vi.waitFor(() => expect(screen.queryByText('Пункт')).toBeNull());
    expect(openDialogs()).toEqual(['Задача']);
    await vi.waitFor(() => expect(document.activeElement).toBe(screen.getByText('Меню')));
  },
);

test('arrows and Tab go round in a menu', async () => {
  render(<Menu />);
  await userEvent.click(screen.getByText('Меню'));
  const visited: (string | null | undefined)[] = [];
  // With two rows, the third ArrowDown wraps from the last to the first and ArrowUp wraps back.
  // Tab then goes from the last to the first, and Shift+Tab returns.
  for (const key of ['{ArrowDown}', '{ArrowDown}', '{ArrowDown}', '{ArrowUp}', '{Tab}', '{Shift>}{Tab}{/Shift}']) {
    await userEvent.keyboard(key);
    visited.push(document.activeElement?.textContent);
  }
  expect(visited).toEqual(['Пункт', 'Последний', 'Пункт', 'Последний', 'Пункт', 'Последний']);
});

test('Tab stays in the sheet, and the focus returns to what opened it', async () => {
  render(<Sheet name="Задача" />);
  await userEvent.click(screen.getByText('Открыть Задача'));
  // Without onSubmit the sheet doesn't look for a first field, so the focus rests on the dialog
  // element.
  expect(document.activeElement).toBe(screen.getByRole('dialog'));

  // The first Tab reaches the first stop, Shift+Tab wraps from there to the field, which is the
  // last, and Tab wraps forward again.
  await userEvent.tab();
  const first = document.activeElement;
  await userEvent.tab({ shift: true });
  expect(document.activeElement).toBe(screen.getByLabelText('Поле Задача'));
  await userEvent.tab();
  expect(document.activeElement).toBe(first);

  await userEvent.keyboard('{Escape}');
  expect(document.activeElement).toBe(screen.getByText('Открыть Задача'));
});

test('Tab does not leave a question for the page under it, also after its work has failed', async () => {
  const work = () => Promise.reject(new Error('нет сети'));
  render(
    <>
      <button type="button">Под вопросом</button>
      <ConfirmDialog open onClose={() => {}} onConfirm={work} title="Удалить?" description="Навсегда" />
    </>,
  );
  // The pressed button is disabled while the work runs, so it may lose the focus; the Tabs that
  // follow must still land in the dialog.
  await userEvent.click(screen.getByRole('button', { name: 'Подтвердить' }));
  // The question has three stops: the cross and two buttons. Five Tabs therefore pass its end at
  // least once.
  for (let stop = 0; stop < 5; stop++) {
    await userEvent.tab();
    expect(screen.getByRole('dialog').contains(document.activeElement)).toBe(true);
  }
});

test('a field that asks for the focus gets it, and gives it back to what opened the sheet', async () => {
  render(
    <Sheet name="Задача">
      {/* biome-ignore lint/a11y/noAutofocus: this is what the test is about */}
      <input aria-label="Название" autoFocus />
    </Sheet>,
  );
  await userEvent.click(screen.getByText('Открыть Задача'));
  expect(document.activeElement).toBe(screen.getByLabelText('Название'));
  await userEvent.keyboard('{Escape}');
  expect(document.activeElement).toBe(screen.getByText('Открыть Задача'));
});

test('a form that a menu opened gives the focus back to the button of the menu', async () => {
  render(<MenuWithForm />);
  await userEvent.click(screen.getByText('Меню'));
  await userEvent.click(screen.getByText('Приход'));
  // The form's field has the focus although the row that was clicked has gone with its menu.
  expect(document.activeElement).toBe(screen.getByLabelText('Количество'));
  await userEvent.keyboard('{Escape}');
  expect(document.activeElement).toBe(screen.getByText('Меню'));
});

// A row in the middle hands the focus to the next one: Песок to Кабель. The last row has no next,
// so Кабель hands it back to Песок.
test.each([
  ['Песок', 'Кабель'],
  ['Кабель', 'Песок'],
])('when the question about %s has deleted its row, %s gets the focus', async (row, neighbour) => {
  render(<Rows />);
  await userEvent.click(screen.getByText(row));
  await userEvent.click(screen.getByText('Подтвердить'));
  expect(document.activeElement).toBe(screen.getByText(neighbour));
});

test('a sheet that is opened again while it still leaves holds nothing of the last time', async () => {
  // Stands for an exit animation that is still running: its promise never settles, so the sheet
  // can't finish leaving before it is opened again.
  const exit = { effect: { getComputedTiming: () => ({ endTime: 200 }) }, finished: new Promise(() => {}) };
  Element.prototype.getAnimations = () => [exit as unknown as Animation];
  // The stub sits on the shared prototype and has to go even when the test fails, or later tests
  // would see endless animations.
  onTestFinished(() => void Reflect.deleteProperty(Element.prototype, 'getAnimations'));
  render(<Sheet name="Задача" />);
  await userEvent.click(screen.getByText('Открыть Задача'));
  await userEvent.type(screen.getByLabelText('Поле Задача'), 'Купить цемент{Escape}');
  await userEvent.click(screen.getByText('Открыть Задача'));
  // This query throws on two matches, so the leaving sheet must not remain beside the new one.
  const field = screen.getByLabelText<HTMLInputElement>('Поле Задача');
  expect(field.value).toBe('');
  expect(field.closest('[role="dialog"]')?.contains(document.activeElement)).toBe(true);
});

test('a sheet that takes the place of another one gives the focus back to what opened the first', async () => {
  const { rerender } = render(<Sheet name="Письмо" />);
  await userEvent.click(screen.getByText('Открыть Письмо'));
  // The new key unmounts the open sheet and mounts another that is open from its first render. The
  // second one never saw the click on the button, yet must return the focus there.
  rerender(<Sheet name="Письмо" version={2} />);
  await userEvent.keyboard('{Escape}');
  expect(document.activeElement).toBe(screen.getByText('Открыть Письмо'));
});

test('a sheet without anything to focus keeps the focus itself', async () => {
  // A bare BottomSheet has no DialogLayout and so no cross, which leaves Tab without a single
  // stop.
  render(
    <BottomSheet open onClose={() => {}} label="Пусто">
      Текст
    </BottomSheet>,
  );
  await userEvent.tab();
  expect(document.activeElement).toBe(screen.getByRole('dialog'));
});

test('the back button closes the question over a screen that uses the button too', async () => {
  const leaveScreen = vi.fn();
  render(<ScreenWithQuestion onLeave={leaveScreen} />);
  // act applies the state change before it returns, so the next line can look at the dialogs
  // without waiting.
  await act(async () => expect(dispatchHardwareBack()).toBe(true));
  expect(openDialogs()).toEqual([]);
  expect(leaveScreen).not.toHaveBeenCalled();

  // With the question gone, the same button now reaches the screen.
  expect(dispatchHardwareBack()).toBe(true);
  expect(leaveScreen).toHaveBeenCalledOnce();
});

// React events bubble along the component tree even through a portal, so the card would get this
// click if DialogFrame didn't stop it.
test('a press in a dialog does not reach the card that it belongs to', async () => {
  const openCard = vi.fn();
  render(
    // biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useKeyWithClickEvents: stands for a card
    <div onClick={openCard}>
      <Modal open onClose={() => {}} title="Удалить?">
        Навсегда
      </Modal>
    </div>,
  );
  await userEvent.click(screen.getByText('Навсегда'));
  expect(openCard).not.toHaveBeenCalled();
});

test('a double tap confirms once; after a failure the dialog stays and can be confirmed again', async () => {
  let fail = () => {};
  // Each call puts its own reject into fail, which lets the test decide when the latest attempt
  // breaks.
  const work = vi.fn(() => new Promise((_, reject) => (fail = () => reject(new Error('нет сети')))));
  render(<ConfirmDialog open onClose={() => {}} onConfirm={work} title="Удалить?" description="Навсегда" danger />);
  const confirm = screen.getByRole('button', { name: 'Подтвердить' });
  // Two native clicks in a row leave no time for a render, so the button is not yet disabled at
  // the second. Only the reference in useSingleRun turns it away.
  confirm.click();
  confirm.click();
  expect(work).toHaveBeenCalledOnce();
  await vi.waitFor(() => expect(confirm).toHaveProperty('disabled', true));

  // The rejection is swallowed by useSingleRun, which then frees the button; the next click starts
  // the second call.
  fail();
  await vi.waitFor(() => expect(confirm).toHaveProperty('disabled', false));
  await userEvent.click(confirm);
  expect(work).toHaveBeenCalledTimes(2);
});

test('a form in a sheet starts in its first field, and only its own Enter submits it', async () => {
  const onSubmit = vi.fn();
  const form = (canSubmit: boolean) => (
    <SheetDialog open onClose={() => {}} title="Форма" onSubmit={onSubmit} canSubmit={canSubmit}>
      <input type="checkbox" />
      <input aria-label="Название" />
      <textarea aria-label="Описание" />
      <input aria-label="Шаг" onKeyDown={(event) => event.preventDefault()} />
      <Sheet name="выбор" />
    </SheetDialog>
  );
  const { rerender } = render(form(false));
  expect(document.activeElement).toBe(screen.getByLabelText('Название'));
  // The main button counts as disabled here, so this Enter must not submit.
  await userEvent.keyboard('{Enter}');

  rerender(form(true));
  // Three more Enters that must not count: a plain one in a text area starts a new line, the next
  // is already handled by its field, and the last bubbles up through the portal from a nested
  // sheet.
  await userEvent.type(screen.getByLabelText('Описание'), '{Enter}');
  await userEvent.type(screen.getByLabelText('Шаг'), '{Enter}');
  await userEvent.click(screen.getByText('Открыть выбор'));
  await userEvent.type(screen.getByLabelText('Поле выбор'), '{Enter}');
  expect(onSubmit).not.toHaveBeenCalled();

  // Enter in a single-line field and Ctrl+Enter in the text area submit once each, which makes
  // two.
  await userEvent.type(screen.getByLabelText('Название'), '{Enter}');
  await userEvent.type(screen.getByLabelText('Описание'), '{Control>}{Enter}{/Control}');
  expect(onSubmit).toHaveBeenCalledTimes(2);
});
