import { isRecordingAction, PROPOSED_ACTIONS_MAX } from '../../../src/assistant/engine/actions/actionTypes.ts';
import { asMeant } from '../../../src/assistant/engine/actions/meant/asMeant.ts';
import { stillToDo } from '../../../src/assistant/engine/actions/meant/stillToDo.ts';
import { ACTION_NOT_PREPARED_MESSAGE } from '../../../src/assistant/engine/actions/replyChecks.ts';
import { sanitizeAssistantReply } from '../../../src/assistant/engine/actions/sanitizeReply.ts';
import { type ModelTool, readModelAction } from '../../../src/assistant/engine/orchestrator/modelTools.ts';
import type { ProposedAction } from '../../../src/assistant/engine/orchestrator/requestTypes.ts';
import type { ModelCall } from '../../../src/assistant/engine/orchestrator/writtenCalls.ts';
import { asksForReport } from '../../../src/assistant/engine/requests/reportRequest.ts';
import { isSameValue } from '../../../src/core/records/sameValue.ts';
import { findAssigneeQuestion } from '../../../src/core/tasks/assignees/resolveNames.ts';
import type { ModelAnswer } from './askModel.ts';
import { holdsList, READS_LIST } from './attachedList.ts';
import { checkActions } from './checkActions.ts';
import { doneActions, doneWhileAsking } from './history.ts';
import { meansOpenTask, ONLY_OPEN_TASK, type OpenTask } from './openTask.ts';
import { packEdits } from './packEdits.ts';
import { type RecordNumbers, withRecordIds } from './recordNumbers.ts';
import { assigneesOf, type WorkspaceRecords } from './records.ts';
import { type RecordText, withoutBlindEdits } from './recordTexts.ts';
import { type Conversation, type Reply, say } from './reply.ts';
import { withPresentText } from './withPresentText.ts';

export const withoutRepeats = (calls: readonly ModelCall[]): ModelCall[] =>
  calls.filter((call, place) => calls.findIndex((other) => isSameValue(other, call)) === place);

/** A shelf that the person named in one of the last messages still holds. */
const OWN_MESSAGES = 2;

export interface ReadAnswer {
  reply: Reply;
  /** What the model has to mend, in its own terms. */
  problems: string[];
}

/** What one request has told the model. */
export interface Told {
  offered: readonly ModelTool[];
  records: WorkspaceRecords;
  task: OpenTask | null;
  numbers: RecordNumbers;
  texts: Map<string, RecordText>;
}

/** The actions of an answer that pass every check, and the text that may stand beside them. */
export async function readAnswer(
  conversation: Conversation,
  { text, calls }: ModelAnswer,
  { offered, records, task, numbers, texts }: Told,
): Promise<ReadAnswer> {
  const once = withoutRepeats(calls);
  const { access, asked } = conversation;
  const { text: said, history, timeZone } = asked;
  const ownWords = history.filter(({ role }) => role === 'user').slice(-OWN_MESSAGES);
  const earlier = ownWords.map(({ content }) => content).join(' ');
  const spoken = { ...records, said, earlier, speakerId: conversation.caller.user.id, isOnlyCall: once.length === 1 };
  const withIds = (action: ProposedAction) => withRecordIds(action, numbers, spoken);
  const read = once.map(({ type, given }) => readModelAction(type, given, offered, { timeZone, said, withIds }));
  const sound = read.flatMap(({ action, problems }) => (action && problems.length === 0 ? [action] : []));
  const meant = task ? sound.filter((action) => meansOpenTask(action, task)) : sound;
  const names = records.people.map(({ full_name }) => full_name);
  const settled = task
    ? { actions: meant, question: null }
    : asMeant(meant, { ...records, people: names, text: said, earlier, currency: access.workspace.currency });
  const informed = await withoutBlindEdits(conversation, settled.actions, texts);
  const whole = informed.actions.map((action) => withPresentText(action, texts, said));
  const unwritten = whole.filter((action) => lacksText(action, said));
  const complete = whole.filter((action) => !unwritten.includes(action));
  const checked = await checkActions(conversation, complete, records);
  checked.actions = stillToDo(checked.actions, said, doneActions(history), doneWhileAsking(history));
  const problems = [...read.flatMap((call) => call.problems), ...informed.problems, ...checked.problems];
  // «Дима» is nobody in the list, but a model knows who that is.
  const stranger = access.gate.isTeam && findAssigneeQuestion(checked.actions, assigneesOf(records.people, access));
  if (stranger) problems.push(stranger);
  if (once.length < calls.length) problems.push(WRITTEN_TWICE);
  const question = meant.length < sound.length ? ONLY_OPEN_TASK : (settled.question ?? checked.question);
  if (question) return { reply: firstActions(question, checked.actions), problems: [] };
  if (unwritten.length > 0) return { reply: firstActions(WHAT_TO_WRITE, checked.actions), problems: [WRITE_TEXT] };

  const honest = sanitizeAssistantReply(text, checked.actions, 'auto', said);
  const isRead = checked.actions.length === 0 && (!text || honest !== text) && holdsList(conversation);
  if (isRead) return { reply: say(READS_LIST), problems };
  if (honest !== text && checked.actions.length === 0) problems.push(CLAIMS_WORK);
  // Beside a file or a picture the client says itself what happens.
  const isOnlyMade = checked.actions.length > 0 && !checked.actions.some(isRecordingAction);
  const shown = honest !== text && isOnlyMade ? '' : honest;
  const open = read.find((call) => call.question)?.question;
  return { reply: firstActions([shown, open].filter(Boolean).join('\n\n'), checked.actions), problems };
}

const lacksText = ({ type, payload }: ProposedAction, asked: string): boolean =>
  type === 'GENERATE_DOCUMENT' &&
  !payload.content &&
  !payload.handover &&
  !asksForReport(`${asked} ${payload.title ?? ''}`);
const WHAT_TO_WRITE = 'О чём написать? Пришлите главное своими словами, и я составлю текст.';
const WRITE_TEXT =
  'GENERATE_DOCUMENT: отчёты приложение собирает само, а этому документу нужен готовый текст в content.';

/** Most movements run without a question, and goods would leave twice. */
const WRITTEN_TWICE = 'Один вызов повторён дважды. Напиши его один раз, с общим количеством, если имелись в виду оба.';
const CLAIMS_WORK = 'В тексте сказано, что что-то изменено, но инструмент не вызван. Вызови его.';

function firstActions(text: string, proposed: readonly ProposedAction[]): Reply {
  const actions = packEdits(proposed);
  if (actions.length <= PROPOSED_ACTIONS_MAX) {
    return { text: text || (actions.length > 0 ? '' : ACTION_NOT_PREPARED_MESSAGE), actions };
  }
  const rest = `Это первые ${PROPOSED_ACTIONS_MAX} действия из ${actions.length}. Напишите «дальше», и я подготовлю остальные.`;
  return { text: [text, rest].filter(Boolean).join('\n\n'), actions: actions.slice(0, PROPOSED_ACTIONS_MAX) };
}
