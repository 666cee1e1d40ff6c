import type { TaskStep } from '../../../src/assistant/engine/actions/meant/stepsNamed.ts';
import type { ActionPayload, ProposedAction } from '../../../src/assistant/engine/orchestrator/requestTypes.ts';
import { readMarkers, stripTaskMarkers } from '../../../src/core/tasks/description/markers.ts';
import { formatResourceLines, readTaskResourceLines } from '../../../src/core/tasks/description/resourceLines.ts';
import { formatTaskContext, readTaskContext } from '../../../src/core/tasks/description/taskContext.ts';
import type { Conversation } from './reply.ts';

/** The fields that hold something, as an edit would write them. */
interface HeldText {
  description?: string;
  checklist?: TaskStep[];
  content?: string;
}

/** What is written inside a task or a document. An edit replaces it whole, so the model has to know all of it. */
export interface RecordText {
  name: string;
  /** As the request shows it, under the line of its record. */
  lines: string[];
  held: HeldText;
  /** It could not be shown whole, and the model could not write it again. */
  isTooLong: boolean;
}

type Texts = Map<string, RecordText>;
type WrittenText = Omit<RecordText, 'name'>;

interface TaskRow {
  id: string;
  title: string;
  description: string | null;
  checklist: unknown;
}

interface DocumentRow {
  id: string;
  title: string;
  content: string | null;
}

const LONGEST = 12_000;

/** The texts of those tasks and documents, by id. */
export async function readTexts(
  { caller, access }: Conversation,
  ids: Record<'tasks' | 'documents', readonly string[]>,
): Promise<Texts> {
  const read = async <Row>(table: 'tasks' | 'documents', columns: string): Promise<Row[]> => {
    if (ids[table].length === 0) return [];
    const { data } = await caller.backend
      .from(table)
      .select<string, Row>(columns)
      .eq('workspace_id', access.workspace.id)
      .in('id', ids[table]);
    return data ?? [];
  };
  const [tasks, documents] = await Promise.all([
    read<TaskRow>('tasks', 'id, title, description, checklist'),
    read<DocumentRow>('documents', 'id, title, content'),
  ]);
  return new Map([
    ...tasks.map((task) => [task.id, { name: task.title, ...taskText(task) }] as const),
    ...documents.map((document) => [document.id, textOfDocument(document)] as const),
  ]);
}

function taskText({ description: written, checklist }: TaskRow): WrittenText {
  const description = stripTaskMarkers(written);
  const steps = (Array.isArray(checklist) ? checklist : []).map((step) => ({
    text: String(step?.text),
    done: Boolean(step?.done),
  }));
  return textOf(
    { ...(description.trim() && { description }), ...(steps.length > 0 && { checklist: steps }) },
    {
      описание: description,
      пункты: steps.map(({ text, done }) => `[${done ? 'x' : ' '}] ${text}`).join('; '),
      материалы: plannedMaterials(written),
      'где и для кого': formatTaskContext(readTaskContext(written)).replaceAll('\n', '; '),
    },
  );
}

/** Only what somebody has planned: a task's words may sound like materials too. */
const plannedMaterials = (description: string | null): string =>
  readMarkers(description, 'resources').length > 0
    ? formatResourceLines(readTaskResourceLines('', description)).replaceAll('\n', '; ')
    : '';

export function textOfDocument({ title, content }: Omit<DocumentRow, 'id'>): RecordText {
  // What a browser has written holds its spaces as names: «50&nbsp;₽».
  const text = (content ?? '').replaceAll('&nbsp;', '\u00a0');
  return {
    name: title,
    ...(text.trim() ? textOf({ content: text }, { текст: text }) : textOf({}, { текст: 'его нет' })),
  };
}

function textOf(held: HeldText, parts: Record<string, string>): WrittenText {
  const filled = Object.entries(parts).filter(([, value]) => value.trim());
  const size = filled.reduce((sum, [, value]) => sum + value.length, 0);
  return {
    held,
    isTooLong: size > LONGEST,
    lines:
      size > LONGEST
        ? ['  текст слишком длинный, менять его может только человек']
        : filled.map(([label, value]) => `  ${label}: ${value.replace(/\s*\n\s*/g, '\n  ')}`),
  };
}

/** The steps of all tasks that an answer is about, also of those that the model has not read. */
export async function stepsOf(
  conversation: Conversation,
  actions: readonly ProposedAction[],
  seen: Texts,
): Promise<Map<string, readonly TaskStep[]>> {
  const called = actions
    .filter(({ type }) => type.includes('TASK') || type === 'PROPOSE_STATUS_CHANGE')
    .map(({ payload }) => payload.id ?? payload.entity_id);
  const unread = called.filter((id): id is string => typeof id === 'string' && !seen.has(id));
  const texts = [...seen, ...(await readTexts(conversation, { tasks: unread, documents: [] }))];
  return new Map(texts.map(([id, { held }]) => [id, held.checklist ?? []]));
}

const TEXTS_OF: Record<string, 'tasks' | 'documents'> = {
  UPDATE_TASK_DRAFT: 'tasks',
  UPDATE_DOCUMENT_DRAFT: 'documents',
  UPDATE_DOCUMENTS_BATCH: 'documents',
};

/** Leaves out edits that would replace a text which the model has not seen, and tells it that text. */
export async function withoutBlindEdits(
  conversation: Conversation,
  actions: readonly ProposedAction[],
  seen: Texts,
): Promise<{ actions: ProposedAction[]; problems: string[] }> {
  const blind = actions.filter((action) => textEdits(action).some(({ id }) => !isSeen(seen, id)));
  if (blind.length === 0) return { actions: [...actions], problems: [] };
  const idsIn = (kind: 'tasks' | 'documents') =>
    blind.flatMap((action) => (TEXTS_OF[action.type] === kind ? textEdits(action).map(({ id }) => String(id)) : []));
  const texts = await readTexts(conversation, { tasks: idsIn('tasks'), documents: idsIn('documents') });
  const replaced = (action: ProposedAction) =>
    textEdits(action).flatMap((edit) => {
      const text = isSeen(seen, edit.id) ? undefined : texts.get(String(edit.id));
      // Steps are held against those that are there.
      return text && (['description', 'content'] as const).some((field) => text.held[field] && edit[field])
        ? [text]
        : [];
    });
  const problems = blind.flatMap((action) =>
    replaced(action).map(
      ({ lines }) => `${action.type}: новый текст заменит прежний целиком, а там написано:\n${lines.join('\n')}`,
    ),
  );
  const sound = actions.filter((action) => !blind.includes(action) || replaced(action).length === 0);
  for (const [id, text] of texts) seen.set(id, text);
  return { actions: sound, problems };
}

const isSeen = (seen: Texts, id: unknown): boolean => seen.get(String(id))?.isTooLong === false;

function textEdits({ type, payload }: ProposedAction): ActionPayload[] {
  if (!Object.hasOwn(TEXTS_OF, type)) return [];
  const edits = Array.isArray(payload.items) ? (payload.items as ActionPayload[]) : [payload];
  return edits.filter((edit) => edit.id && (edit.description || edit.checklist || edit.content));
}
