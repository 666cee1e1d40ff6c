/*
 * Checks what `useCardForm` makes of a draft when the stored card has changed before the form
 * opens again. Each test types into one form, unmounts it and opens another under the same draft
 * key with a newer row.
 */
import { act, renderHook } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { cardDraftKey } from './cardDraft.ts';
import { useCardForm } from './useCardForm.ts';

// All forms here share one draft key, so a draft left behind would reach the next test.
afterEach(() => sessionStorage.clear());

const CARD = { title: 'Купить молоко', steps: ['Молоко'], updated_at: '10:00' };
const open = (card: typeof CARD) =>
  renderHook(() =>
    useCardForm({
      card,
      draftKey: cardDraftKey('u', 'w', 'task', '1'),
      formOf: ({ title, steps }) => ({ title, steps }),
    }),
  );

test('a card that somebody else has changed opens with those changes and the own draft', () => {
  const first = open(CARD);
  act(() => first.result.current.change({ steps: ['Молоко', 'Хлеб'] }));
  first.unmount();

  const renamed = { ...CARD, title: 'Продукты на неделю', updated_at: '10:05' };
  const { form, baseline, wasRestored } = open(renamed).result.current;
  expect(form).toEqual({ title: 'Продукты на неделю', steps: ['Молоко', 'Хлеб'] });
  // The baseline is the newer row, so a save is guarded by 10:05 and not by the outdated 10:00.
  expect([baseline, wasRestored]).toEqual([renamed, true]);
});

test('a field that both have changed keeps what was typed, says so, and can be saved', () => {
  const first = open(CARD);
  act(() => first.result.current.change({ title: 'Молоко' }));
  first.unmount();

  const newer = { ...CARD, title: 'Продукты', updated_at: '10:05' };
  const second = open(newer);
  expect(second.result.current).toMatchObject({ form: { title: 'Молоко' }, baseline: newer, replacesOthers: true });
  second.unmount();
  // A later reload still says so.
  expect(open(newer).result.current.replacesOthers).toBe(true);
});
