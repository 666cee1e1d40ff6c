import { tx } from '../../../core/i18n/translate.ts';
import type { Task } from '../../../core/tasks/taskTypes.ts';
import type { SoundKind } from '../../../ui/sound/soundCatalogue.ts';
import type { FinishedTask } from './finishWithMaterials.ts';

/** What the acting person is shown, in their language. The backend tells everybody else. */
export interface TaskNews {
  title: string;
  message: string;
  sound: SoundKind;
  /** The act of the closed task could not be made. */
  actWarning?: string;
}

export const newsOfClosing = ({ title }: Task, { hasMovedStock, actWarning }: FinishedTask): TaskNews => ({
  title: tx(hasMovedStock ? 'Завершено · ресурсы обновлены' : 'Задача завершена'),
  message: title,
  sound: 'complete',
  actWarning,
});

export const newsOfReport = (remaining: number): TaskNews => ({
  title: tx('Ваш результат сохранён'),
  message: tx('Ждём ещё {n}', { n: remaining }),
  sound: 'save',
});

export const newsOfFailure = (
  reason: string,
  { closed, remaining }: { closed: boolean; remaining: number },
): TaskNews =>
  closed || remaining === 0
    ? { title: tx('Все отчитались'), message: reason, sound: 'save' }
    : { title: tx('Причина сохранена'), message: tx('Ждём ещё {n}', { n: remaining }), sound: 'save' };
