/*
 * Picks the component for a card block by parsing its text: an operation, a task, or the general
 * card for the rest.
 */
import { parseEntityCard, parseOperationCard } from '../../../core/records/cardText.ts';
import type { WorkspacePeople } from '../../../core/workspace/useWorkspacePeople.ts';
import { WorkMagicCard } from '../../../ui/cards/WorkMagicCard.tsx';
import { OperationCard } from './OperationCard.tsx';
import { TaskResultCard } from './TaskResultCard.tsx';

interface InlineCardProps {
  text: string;
  workspaceId?: string;
  people?: WorkspacePeople;
}

/** One card block of a reply, with the present state of its record. */
export function InlineCard({ text, workspaceId, people }: InlineCardProps) {
  // Operations are tried first, and the card gets the raw text, which it reads again for itself.
  if (parseOperationCard(text)) return <OperationCard text={text} workspaceId={workspaceId} />;
  // A text that gives no record, or one of another kind, falls through to the general card.
  const record = parseEntityCard(text);
  return record?.kind === 'task' ? (
    <TaskResultCard card={record} workspaceId={workspaceId} people={people} />
  ) : (
    <WorkMagicCard text={text} />
  );
}
