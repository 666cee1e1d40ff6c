/*
 * Lays out a task for reading, with ticking its steps as the one change the layout itself offers.
 * Title, place and people come first, then the steps, the discussion and the plan. Texts and plan
 * facts are taken from `edit.stored`, so this view shows what is saved and not a form in progress.
 */
import { ListSurface } from '../../../ui/layout/ListSurface.tsx';
import { ReadOnlyTeamBanner } from '../../../ui/layout/ReadOnlyTeamBanner.tsx';
import { DescriptionText } from '../../../ui/text/DescriptionText.tsx';
import { AssignmentCueNote } from '../AssignmentCueNote.tsx';
import { ChecklistEditor } from '../plan/ChecklistEditor.tsx';
import { TaskPlanFacts } from '../plan/TaskPlanFacts.tsx';
import { AssigneeOutcomeList } from '../row/AssigneeOutcomeList.tsx';
import { AssistantButton } from './AssistantButton.tsx';
import { StepsInView } from './StepsInView.tsx';
import { TaskDiscussion } from './TaskDiscussion.tsx';
import { TaskFacts } from './TaskFacts.tsx';
import type { TaskCard } from './useTaskCard.ts';

/** The task for people who work on it without changing it. */
export function ViewerMode({ card }: { card: TaskCard }) {
  const { task, tasks, edit, checklist, myStatus, handshakeRows, memberNames, isActing } = card;
  // Only somebody who has accepted the task may tick, and not while another action is running.
  // Otherwise `onToggle` is undefined and the checklist gets no handler at all.
  const canTick = myStatus === 'accepted' && !isActing;
  // `StepsInView` sits directly above the checklist because it scrolls to its own position, and it
  // is mounted only when there are steps to scroll to.
  return (
    <>
      <div>
        <h3 className="font-bold text-heading tracking-tight wrap-anywhere">{task.title}</h3>
        <DescriptionText value={edit.stored.description} className="mt-1" />
      </div>
      <AssignmentCueNote cue={card.cue} />
      <ListSurface className="*:p-3">
        <TaskFacts card={card} />
        <AssigneeOutcomeList rows={handshakeRows} names={memberNames} avatars={card.memberAvatars} />
      </ListSurface>
      {checklist.length > 0 && (
        <div>
          <StepsInView calls={card.stepsCalls} />
          <ChecklistEditor items={checklist} onToggle={canTick ? card.tick : undefined} />
        </div>
      )}
      <ListSurface>
        <AssistantButton card={card} />
        <TaskDiscussion card={card} />
      </ListSurface>
      <TaskPlanFacts {...edit.stored} tasks={tasks} />
      <ReadOnlyTeamBanner />
    </>
  );
}
