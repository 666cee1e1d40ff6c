import type { ActionPayload } from '../orchestrator/requestTypes.ts';
import { specOf } from './table/actions.ts';

/** What the chat shows while one action runs. */
export function actionProgressText(type: string, payload: ActionPayload = {}): string {
  return specOf(type)?.progress?.(payload) ?? 'Делаю.';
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
