/*
 * Turns `actions.question` into the matching dialog and sends the user's answer back to `actions`.
 * A question carries its kind and its task, so at most one dialog is open at a time and its
 * handlers act on that same task. Every dialog stays mounted, and each one closes through
 * `closeQuestion`.
 */
import { useLanguage } from '../../../core/i18n/useLanguage.ts';
import { ConfirmDialog } from '../../../ui/dialogs/ConfirmDialog.tsx';
import { FailReasonDialog } from './FailReasonDialog.tsx';
import { ProofDialog } from './ProofDialog.tsx';
import type { TaskActions } from './useTaskActions.ts';

/** The dialogs that the actions on a task open. */
export function TaskQuestions({ actions }: { actions: TaskActions }) {
  const { tx } = useLanguage();
  // `question` is null while nothing is asked, though the handlers below exist all the same; that
  // is why each checks it before reading the task. For a proof without a question the answer is
  // false, meaning the file was not stored.
  const { question, closeQuestion, busyTaskIds } = actions;
  // Without a question `question?.about` is undefined, which equals none of the names, so all the
  // dialogs are closed.
  const isAbout = (about: string) => question?.about === about;
  return (
    <>
      <ConfirmDialog
        open={isAbout('trash')}
        onClose={closeQuestion}
        onConfirm={() => question && actions.moveToTrash(question.task)}
        title={tx('Переместить в корзину?')}
        description={tx('Запись можно будет восстановить из корзины.')}
        confirmLabel={tx('В корзину')}
        danger
      />
      <ConfirmDialog
        open={isAbout('refusal')}
        onClose={closeQuestion}
        onConfirm={() => question && actions.takeBack(question.task)}
        title={tx('Убрать неотправленное?')}
        description={tx('Сервер этого не принял. С устройства оно удалится насовсем.')}
        confirmLabel={tx('Убрать')}
        danger
      />
      <FailReasonDialog
        open={isAbout('failure')}
        busy={question !== null && busyTaskIds.has(question.task.id)}
        onClose={closeQuestion}
        onSubmit={(reason) => question && void actions.fail(question.task, reason)}
      />
      <ProofDialog
        open={isAbout('proof')}
        title={tx('Добавьте доказательство')}
        description={tx(
          'Для важной задачи нужен комментарий «Решение» или вложение от текущего исполнителя. Здесь можно сразу приложить фото или голос.',
        )}
        onClose={closeQuestion}
        onFile={async (file) => question !== null && actions.attachProof(question.task, file)}
      />
    </>
  );
}
