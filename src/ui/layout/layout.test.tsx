/*
 * Renders parts of the layout, and the avatar, in a DOM and compares the text or attributes that
 * result. The interface language is set to Russian before each test, because the expected strings
 * are Russian. The list and workspace cases are tables that pair an input with the exact text
 * expected.
 */
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { type Workspace, WorkspaceContext } from '../../core/workspace/workspaceContext.ts';
import { Avatar } from '../avatar/Avatar.tsx';
import { ListState } from './ListState.tsx';
import { TabPane } from './TabPane.tsx';
import { WorkspaceKindLine } from './WorkspaceKindLine.tsx';

beforeEach(() => localStorage.setItem('app_language', 'ru'));
afterEach(cleanup);

test('a hidden view keeps what was typed and cannot be reached', async () => {
  // The input has no `value` prop, so its text lives in the DOM element alone: it survives if
  // `TabPane` hides the element instead of unmounting it.
  const view = (active: boolean) => (
    <TabPane active={active}>
      <input aria-label="Черновик" />
    </TabPane>
  );
  const { container, rerender } = render(view(true));
  await userEvent.type(screen.getByLabelText('Черновик'), 'позвонить');
  rerender(view(false));
  expect(container.firstElementChild?.hasAttribute('inert')).toBe(true);
  rerender(view(true));
  expect(container.firstElementChild?.hasAttribute('inert')).toBe(false);
  expect(screen.getByLabelText('Черновик')).toHaveProperty('value', 'позвонить');
});

test('a picture that fails gives way to initials until there is another one', () => {
  const { container, rerender } = render(<Avatar name="Анна Крылова" url="old.jpg" />);
  fireEvent.error(container.querySelector('img')!);
  // The last word gives the first letter: «Анна Крылова» becomes «КА».
  expect(container.textContent).toBe('КА');
  // A new address has to end the earlier failure, or the initials would stay.
  rerender(<Avatar name="Анна Крылова" url="new.jpg" />);
  expect(container.querySelector('img')?.getAttribute('src')).toBe('new.jpg');
  // An address of nothing but spaces counts as none.
  rerender(<Avatar name="Анна Крылова" url="  " />);
  expect(container.textContent).toBe('КА');
});

test.each([
  [
    'rows that were never read are not called missing',
    { isEmpty: true, isKnown: false },
    'Нет интернета, а на устройстве ничего не сохранено.Повторить загрузку',
  ],
  ['a list that was saved empty is called empty', { isEmpty: true, isKnown: true }, 'Пусто'],
  ['old rows stand there under the one strip of the frame', { isEmpty: false, isKnown: true }, 'Цемент'],
])('without a network %s', (_, { isEmpty, isKnown }, shown) => {
  const list = { isLoading: false, isKnown, trouble: 'offline', reload: async () => {} } as const;
  const { container } = render(
    <ListState list={list} isEmpty={isEmpty} empty="Пусто">
      Цемент
    </ListState>,
  );
  expect(container.textContent).toBe(shown);
});

/**
 * Its type is `team`, yet the line must say «Семья»: the purpose decides.
 */
const family = { id: 'f', type: 'team', purpose: 'family', name: 'Крыловы' } as Workspace;
const own = { id: 'o', type: 'personal', name: 'Анна' } as Workspace;

test.each([
  ['f', 'Семья · Крыловы'],
  ['o', 'Личное · Анна'],
  ['gone', 'Пространство · Пространство карточки'],
])('the space %s of a card reads %s', (id, text) => {
  // `own` is the current space, so `f` is found through the list, and `gone` in neither place.
  const value = { workspaces: [own, family], currentWorkspace: own } as never;
  const { container } = render(
    <WorkspaceContext value={value}>
      <WorkspaceKindLine workspaceId={id} />
    </WorkspaceContext>,
  );
  expect(container.textContent).toBe(text);
});
