/*
 * Picks one of two fixed sets of texts by looking for workspace wording in the message of whatever
 * was thrown.
 */
import { messageOf } from '../../core/errors/moduleLoadFailure.ts';

/**
 * Matches in any letter case: "useWorkspace must be used within WorkspaceProvider" leads to
 * ERR_WORKSPACE, a message without these words to ERR_PAGE.
 */
const NO_WORKSPACE = /WorkspaceProvider|контекст личного контура|личный контур/i;

/** What the error screen says; the texts are Russian, translated where they are shown. */
export function describeErrorScreen(error: unknown): { title: string; subtitle: string; code: string } {
  return NO_WORKSPACE.test(messageOf(error)) ? ERROR_SCREENS.workspace : ERROR_SCREENS.page;
}

const ERROR_SCREENS = {
  workspace: {
    title: 'Не удалось открыть пространство',
    subtitle: 'Рабочее пространство не найдено или сессия сброшена. Обновите страницу.',
    code: 'ERR_WORKSPACE',
  },
  page: {
    title: 'Что-то пошло не так',
    subtitle: 'Страница сломалась. Обновите её или очистите кэш, если ошибка повторяется.',
    code: 'ERR_PAGE',
  },
};
