import type { ProposedAction } from '../../../src/assistant/engine/orchestrator/requestTypes.ts';
import { pageAfter } from '../../../src/core/text/editText.ts';
import { normalizeNameKey, trimText } from '../../../src/core/text/normalizeText.ts';
import { doneActions } from './history.ts';
import type { DocumentRow } from './records.ts';
import type { Conversation } from './reply.ts';

const FILE = 'GENERATE_DOCUMENT';

export interface OwnDocument extends DocumentRow {
  content: string;
}

/** The files that the chat has made, the newest last. */
export const titlesMade = ({ asked }: Conversation): string[] =>
  doneActions(asked.history)
    .flatMap(({ type, payload }) => (type === FILE ? trimText(payload.title) : []))
    .concat(asked.deliveredFile || []);

/** What the chat has made last lies in the person's own library, and a team's list of documents lacks it. */
export async function readOwnDocument(conversation: Conversation): Promise<OwnDocument | null> {
  const title = titlesMade(conversation).at(-1);
  return title && conversation.access.gate.isTeam ? readFromLibrary(conversation, title) : null;
}

/** The text of a file that the chat has made, whatever it has made since: «оба письма в pdf». */
export async function textMade(conversation: Conversation, title: unknown): Promise<string | undefined> {
  const made = titlesMade(conversation).findLast((one) => normalizeNameKey(one) === normalizeNameKey(title));
  return made && (await readFromLibrary(conversation, made))?.content;
}

async function readFromLibrary({ caller }: Conversation, title: string): Promise<OwnDocument | null> {
  const { backend, user } = caller;
  const own = await backend
    .from('workspaces')
    .select('id')
    .match({ owner_id: user.id, type: 'personal' })
    .maybeSingle();
  const { data } = await backend
    .from('documents')
    .select('id, title, format, parent_id, is_folder, content')
    .match({ workspace_id: own.data?.id, title, is_archived: false })
    .order('created_at', { ascending: false })
    .limit(1)
    .maybeSingle<OwnDocument>();
  return data;
}

/** An edit of what only the chat has gives the file anew. */
export function asFileAnew(action: ProposedAction, own: OwnDocument | null): ProposedAction {
  const { id, title_match: _, content, replace, _adds_text, ...edit } = action.payload;
  if (action.type !== 'UPDATE_DOCUMENT_DRAFT' || !own || id !== own.id) return action;
  const { title, format } = own;
  return {
    ...action,
    type: FILE,
    payload: { title, format, ...edit, content: pageAfter(own.content, action.payload).text },
  };
}
