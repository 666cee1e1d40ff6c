import { dedupeById } from '../../../core/records/dedupeById.ts';
import { sameItems } from '../../../core/records/sameItems.ts';
import { isSameValue } from '../../../core/records/sameValue.ts';
import { type PendingAction, readAssistantMessage } from '../../engine/actions/chatRecords.ts';
import { unwrapAssistantText } from '../../engine/orchestrator/replyText.ts';
import { isPlaceholder, type ThreadMessage } from './assistantThread.ts';

/** A stored row as the thread shows it. Rows of `pending_actions` hold over the copies inside the message. */
export function messageOfRow(row: unknown, actions: readonly PendingAction[] = []): ThreadMessage | null {
  const message = readAssistantMessage(row);
  if (!message) return null;
  const proposals = dedupeById(actions.length > 0 ? actions : (message.proposed_actions ?? []));
  return {
    ...message,
    content: message.role === 'assistant' ? unwrapAssistantText(message.content) : message.content,
    proposed_actions: proposals.length > 0 ? proposals : null,
  };
}

/**
 * The stored messages, with what only this device knows: unsent messages, placeholders, and those for which `isAhead`
 * holds because they changed while the rows were read. What has not changed keeps its object, the list included.
 */
export function mergeFreshMessages(
  shown: readonly ThreadMessage[],
  fresh: readonly ThreadMessage[],
  isAhead: (message: ThreadMessage) => boolean,
): readonly ThreadMessage[] {
  const isOwn = (message: ThreadMessage) => Boolean(message.unsent) || isPlaceholder(message) || isAhead(message);
  const shownById = new Map(shown.map((message) => [message.id, message]));
  const stored = fresh.map((row) => {
    const local = shownById.get(row.id);
    if (!local) return row;
    return isOwn(local) ? local : refreshed(local, row);
  });
  const merged = placeAnswers(dedupeById([...stored, ...shown.filter(isOwn)]));
  return sameItems(merged, shown) ? shown : merged;
}

/** Without the turn whose order was left out as too old: what closes it would stand there alone. */
export function fromWholeTurn(messages: readonly ThreadMessage[]): ThreadMessage[] {
  return messages.slice(
    Math.max(
      0,
      messages.findIndex(({ role }) => role === 'user'),
    ),
  );
}

/** An order that waited for the network is answered after later ones. Its answer still ends its own turn. */
export function placeAnswers(messages: readonly ThreadMessage[]): ThreadMessage[] {
  const placed = [...messages];
  for (const answer of messages) {
    const order = answer.answers ? placed.findIndex(({ id }) => id === answer.answers) : -1;
    if (order < 0) continue;
    const nextOrder = placed.findIndex(({ role }, place) => place > order && role === 'user');
    const place = placed.indexOf(answer);
    if (nextOrder >= 0 && nextOrder < place) placed.splice(nextOrder, 0, ...placed.splice(place, 1));
  }
  return placed;
}

function refreshed(local: ThreadMessage, row: ThreadMessage): ThreadMessage {
  // A file whose upload failed is known to the local copy only.
  const knowsMore = (local.attachments?.length ?? 0) > (row.attachments?.length ?? 0);
  const merged = knowsMore ? { ...row, attachments: local.attachments } : row;
  return isSameValue(signature(local), signature(merged)) ? local : merged;
}

const signature = ({ content, word_not_found, attachments, proposed_actions }: ThreadMessage) => [
  content,
  word_not_found ?? null,
  attachments?.length ?? 0,
  proposed_actions ?? [],
];
