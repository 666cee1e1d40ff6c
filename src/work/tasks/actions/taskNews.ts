import { tx } from '../../../core/i18n/translate.ts';
import type { Task } from '../../../core/tasks/taskTypes.ts';
import type { OutcomeProgress } from '../../../core/tasks/workItems/workflow.ts';
import type { SoundKind } from '../../../ui/sound/soundCatalogue.ts';
import type { FinishedTask } from './finishWithMaterials.ts';

/** What the acting person is shown, in their language. The backend tells everybody else. */
export interface TaskNews {
  title: string;
  message: string;
  /** Missing for a failure, which sounds and looks like one. */
  sound?: SoundKind;
  actTrouble?: FinishedTask['actTrouble'];
}

const endOf = ({ hasMovedStock }: OutcomeProgress): string =>
  tx(hasMovedStock ? 'Завершено · ресурсы обновлены' : 'Задача завершена');

export const newsOfClosing = ({ title }: Task, { actTrouble, ...progress }: FinishedTask): TaskNews =>
  progress.failed > 0
    ? { title: tx('Справились не все'), message: endOf(progress), actTrouble }
    : { title: endOf(progress), message: title, sound: 'complete', actTrouble };

export const newsOfReport = (remaining: number): TaskNews => ({
  title: tx('Ваш результат сохранён'),
  message: tx('Ждём ещё {n}', { n: remaining }),
  sound: 'save',
});

export const newsOfFailure = (reason: string, progress: OutcomeProgress): TaskNews => {
  if (progress.state === 'failed') return { title: tx('Задача не выполнена'), message: reason };
  // The others may have managed.
  return {
    title: tx('Причина сохранена'),
    message: progress.closed ? endOf(progress) : tx('Ждём ещё {n}', { n: progress.remaining }),
  };
};
