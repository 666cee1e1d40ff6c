import { tx } from '../../../core/i18n/translate.ts';
import { DescriptionText } from '../../../ui/text/DescriptionText.tsx';
import { AssignmentCueNote } from '../AssignmentCueNote.tsx';
import { AcceptDeclineButtons } from '../assignees/AcceptDeclineButtons.tsx';
import { TaskPlanEditor } from '../plan/TaskPlanEditor.tsx';
import { AssigneeOutcomeList } from '../row/AssigneeOutcomeList.tsx';
import { AssistantButton } from './AssistantButton.tsx';
import { MainActions } from './MainActions.tsx';
import { TaskDiscussion } from './TaskDiscussion.tsx';
import { TaskFacts } from './TaskFacts.tsx';
import type { TaskCard } from './useTaskCard.ts';

/** The task for people who work on it without changing it. */
export function ViewerMode({ card }: { card: TaskCard }) {
  const { task, tasks, edit, myStatus, mainAction, handshakeRows, memberNames, isBusy } = card;
  const { checklist, repeat, hours, dependencies, resLines, description } = edit.stored;
  const canTick = myStatus === 'accepted' && !isBusy;
  return (
    <>
      <AssignmentCueNote cue={card.cue} />
      <div>
        <h3 className="font-display font-semibold text-heading wrap-anywhere">{task.title}</h3>
        <DescriptionText value={description} className="mt-2" />
      </div>
      <TaskFacts card={card} />
      <AssigneeOutcomeList rows={handshakeRows} names={memberNames} />
      {checklist.length > 0 && (
        <TaskPlanEditor
          checklist={checklist}
          repeat={repeat}
          hours={hours}
          dependencies={dependencies}
          tasks={tasks}
          taskId={task.id}
          disabled
          onToggle={canTick ? card.tick : undefined}
        />
      )}
      {mainAction === 'accept' && (
        <AcceptDeclineButtons busy={isBusy} onAccept={card.accept} onDecline={card.decline} />
      )}
      {resLines.length > 0 && (mainAction === 'done' || mainAction === 'finalize') && (
        <p className="text-muted text-small">
          {tx(
            mainAction === 'finalize'
              ? 'Все отчитались. «Завершить» один раз обновит ресурсы.'
              : 'Ресурсы изменятся после отчётов всех исполнителей.',
          )}
        </p>
      )}
      <MainActions card={card} />
      <AssistantButton card={card} />
      <TaskDiscussion card={card} />
    </>
  );
}
