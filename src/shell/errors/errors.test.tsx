/*
 * Renders the root boundary around a component that throws, and checks when the page reloads by
 * itself and when it leaves that to a button. The page's reload is replaced by a mock, so the
 * tests count calls instead of leaving the page.
 */
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { RootErrorBoundary } from './RootErrorBoundary.tsx';

const reload = vi.fn();
const MODULE_FAILURE = 'Failed to fetch dynamically imported module: /assets/old.js';

beforeEach(() => {
  vi.spyOn(console, 'error').mockReturnValue();
  vi.spyOn(location, 'reload').mockImplementation(reload);
  // The mock is shared by the tests, so the calls of one must not count in the next.
  reload.mockReset();
  sessionStorage.clear();
  // The assertions look for the Russian texts.
  localStorage.setItem('app_language', 'ru');
});
afterEach(() => {
  cleanup();
  vi.restoreAllMocks();
});

function Broken({ message }: { message: string }): never {
  throw new Error(message);
}

test('files of an older version reload the page once, not for ever', () => {
  // The second round mounts a new boundary over the same session storage, as a real reload would,
  // and must not add a call.
  for (const _ of ['the first time', 'right after the reload']) {
    render(
      <RootErrorBoundary>
        <Broken message={MODULE_FAILURE} />
      </RootErrorBoundary>,
    );
    screen.getByText('Что-то пошло не так');
    cleanup();
  }
  expect(reload).toHaveBeenCalledTimes(1);
});

test('any other failure waits for the user, and says what to tell the support', () => {
  render(
    <RootErrorBoundary>
      <Broken message="useWorkspace must be used within WorkspaceProvider" />
    </RootErrorBoundary>,
  );
  screen.getByText('Не удалось открыть пространство');
  screen.getByText(/ERR_WORKSPACE/);
  expect(reload).not.toHaveBeenCalled();
  fireEvent.click(screen.getByText('Обновить страницу'));
  expect(reload).toHaveBeenCalledTimes(1);
});
