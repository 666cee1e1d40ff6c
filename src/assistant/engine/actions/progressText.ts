import { trimText } from '../../../core/text/normalizeText.ts';
import type { ActionPayload } from '../orchestrator/requestTypes.ts';

const countOf = (items: unknown): number => (Array.isArray(items) ? items.length : 0);

const PROGRESS: Record<string, (payload: ActionPayload) => string> = {
  CREATE_ASSET_SECTION_DRAFT: (payload) => {
    const name = trimText(payload.name) || 'раздел';
    return /^сч[её]т(?![а-яёa-z])/i.test(name) ? `Выделяю счёт «${name}»…` : `Создаю раздел «${name}»`;
  },
  UPDATE_ASSETS_BATCH: ({ move_zero_stock, items }) => {
    if (move_zero_stock) return 'Переношу все нулевые остатки…';
    return countOf(items) > 0 ? `Переношу ${countOf(items)} позиц.` : 'Обновляю позиции…';
  },
  DELETE_INVENTORY_EVENT_DRAFT: () => 'Отменяю операцию…',
  ARCHIVE_TASKS_BATCH: () => 'Удаляю задачи…',
  UPDATE_ASSET_SECTION_DRAFT: ({ name }) => `Переименовываю раздел${trimText(name) && ` → «${trimText(name)}»`}…`,
  UPDATE_DOCUMENTS_BATCH: ({ items }) =>
    countOf(items) > 0 ? `Подписываю ${countOf(items)} файл(ов)…` : 'Обновляю документы…',
  CREATE_TASK_DRAFT: ({ title }) => `Завожу задачу «${trimText(title)}»…`,
  CREATE_ASSET_DRAFT: ({ name }) => `Добавляю «${trimText(name) || 'ресурс'}»…`,
  GENERATE_DOCUMENT: ({ title }) => {
    if (/пересменк/i.test(trimText(title))) return 'Пишу пересменку.';
    return /выписк|сводк|аналитик/i.test(trimText(title)) ? 'Пишу выписку.' : 'Собираю остатки.';
  },
  GENERATE_IMAGE: () => 'Рисую.',
};

/** What the chat shows while one action runs. */
export function actionProgressText(type: string, payload: ActionPayload = {}): string {
  return Object.hasOwn(PROGRESS, type) ? PROGRESS[type](payload) : 'Делаю.';
}

/** The same for one step of several: «2/5. Рисую.» */
export function stepProgressText(index: number, count: number, type: string, payload: ActionPayload = {}): string {
  const text = actionProgressText(type, payload);
  return count > 1 ? `${index}/${count}. ${text}` : text;
}

export const executingActionsText = (actions: readonly unknown[]): string =>
  actions.length > 1 ? `Выполняю ${actions.length} действия по порядку…` : 'Выполняю действие…';

/** Without a network the device answers from what it has cached. */
export const offlineLimitText = (): string => 'Без сети вижу только кэш: склад, выдачу, накладную. Это — в онлайне.';
