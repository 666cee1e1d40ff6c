/*
 * Renders the showcase in both of its modes: without `team`, where the reader switches the
 * audience, and with `team` fixed, where that switch is absent and the button passes on the
 * prompt.
 */
import { cleanup, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, expect, test, vi } from 'vitest';
import { ExampleShowcase } from './ExampleShowcase.tsx';

afterEach(cleanup);

// Picks the second personal scenario before switching, since landing on the second team scenario,
// and not on the first, is what proves that the position is kept.
test('a reader who works in a team sees its examples, and keeps their place among them', async () => {
  render(<ExampleShowcase />);
  await userEvent.click(screen.getByRole('radio', { name: 'Вещи' }));
  await userEvent.click(screen.getByRole('button', { name: 'Для команды и бизнеса' }));
  expect(screen.getByRole('radio', { name: 'Склад', checked: true })).toBeTruthy();
  expect(screen.getByText('Материалы под контролем')).toBeTruthy();
  expect(screen.queryByRole('button', { name: 'Подготовить запрос' })).toBeNull();
});

test('an example becomes the request of a chat whose audience is known', async () => {
  const choose = vi.fn();
  render(<ExampleShowcase team={false} onChoose={choose} />);
  expect(screen.queryByRole('group', { name: 'Для кого Duroz' })).toBeNull();
  await userEvent.click(screen.getByRole('button', { name: 'Подготовить запрос' }));
  expect(choose).toHaveBeenCalledWith('Создай задачу: купить продукты завтра');
});
