import { isRecordingAction, PROPOSED_ACTIONS_MAX } from '../../../src/assistant/engine/actions/actionTypes.ts';
import { asMeant } from '../../../src/assistant/engine/actions/meant/asMeant.ts';
import { ACTION_NOT_PREPARED_MESSAGE } from '../../../src/assistant/engine/actions/replyChecks.ts';
import { sanitizeAssistantReply } from '../../../src/assistant/engine/actions/sanitizeReply.ts';
import { type ModelTool, modelTools, readModelAction } from '../../../src/assistant/engine/orchestrator/modelTools.ts';
import type { ProposedAction } from '../../../src/assistant/engine/orchestrator/requestTypes.ts';
import { isSameValue } from '../../../src/core/records/sameValue.ts';
import { type ModelService, ServiceFailure } from '../_shared/modelServices.ts';
import { askModel, type ModelAnswer, type ModelMessage } from './askModel.ts';
import { holdsList, READS_LIST } from './attachedList.ts';
import { checkActions } from './checkActions.ts';
import { readFiles } from './files.ts';
import { callMessages, historyMessages } from './history.ts';
import { instructions, situation } from './instructions.ts';
import { modelMessages } from './modelMessages.ts';
import { meansOpenTask, ONLY_OPEN_TASK, type OpenTask, readOpenTask } from './openTask.ts';
import { packEdits } from './packEdits.ts';
import { type NeededRecords, NO_RECORDS, neededRecords, recordLists } from './recordLines.ts';
import { RecordNumbers, withRecordIds } from './recordNumbers.ts';
import { readRecords, type WorkspaceRecords } from './records.ts';
import { type RecordText, readTexts, withoutBlindEdits } from './recordTexts.ts';
import { type Conversation, type Reply, say } from './reply.ts';

/** The client waits for two minutes, and a run that is cut off answers by itself half a minute later. */
const TIME_LIMIT = 95_000;

/** The assistant with a language model: it talks, and its tool calls become proposals that pass every check. */
export async function answerWithModel(service: ModelService, conversation: Conversation): Promise<Reply> {
  const signal = AbortSignal.timeout(TIME_LIMIT);
  const { asked, access } = conversation;
  const [records, task, files] = await Promise.all([
    readRecords(conversation),
    readOpenTask(conversation),
    readFiles(conversation),
  ]);
  const isCard = asked.purpose === 'card';
  const numbers = new RecordNumbers();
  const offer = {
    capabilities: asked.capabilities,
    contextType: isCard ? 'card' : 'main',
    actionMode: asked.discuss ? 'discuss' : 'create',
  } as const;
  const offered = isCard && !task ? [] : modelTools(access.gate, offer);
  const message = [asked.message, ...files.notes].filter(Boolean).join('\n\n');
  const earlier = asked.history.slice(-EARLIER_TURNS).map(({ content }) => content.slice(0, EARLIER_LENGTH));
  const needed = isCard ? onlyTask(records, task) : neededRecords(records, message, earlier.join(' '));
  const texts = await readTexts(conversation, needed.named);
  const lists = recordLists(needed, texts, numbers, access.workspace.currency);
  const input = {
    instructions: instructions(new Set(offered.map((tool) => tool.function.name))),
    toolsSize: JSON.stringify(offered).length,
    situation: [situation(conversation, records, numbers), task && OPEN_CARD].filter(Boolean).join('\n'),
    lists,
    history: historyMessages(asked.history, numbers),
    message,
  };
  const ask = (messages: ModelMessage[]) => askModel(service, messages, offered, signal);
  const read = (answer: ModelAnswer) => readAnswer(conversation, answer, { offered, records, task, numbers, texts });

  let messages = modelMessages({ ...input, pictures: files.pictures });
  const answer = await ask(messages).catch((failure) => {
    if (files.pictures.length === 0 || !isRefusal(failure)) throw failure;
    messages = modelMessages({ ...input, message: `${message}\n\n${UNSEEN}`, pictures: [] });
    return ask(messages);
  });
  const first = await read(answer);
  if (first.problems.length === 0) return first.reply;

  // The second answer replaces the first. Without one, what was right in the first still holds.
  const second = await ask([...messages, ...complaint(answer, first.problems)]).catch(() => null);
  return second ? (await read(second)).reply : first.reply;
}

const UNSEEN = '[К сообщению приложены картинки, но эта модель их не видит. Скажи об этом.]';

const OPEN_CARD = 'Открыта карточка задачи из списка. Менять можно только её.';

/** What was said just before may name the record that «он» means now. */
const EARLIER_TURNS = 4;
const EARLIER_LENGTH = 1000;
/** The calls of a corrected answer need ids that the history has not used. */
const CORRECTED = 999;

const onlyTask = ({ people }: WorkspaceRecords, task: OpenTask | null): NeededRecords => ({
  ...NO_RECORDS,
  people,
  tasks: task ? [task] : [],
  named: { tasks: task ? [task.id] : [], documents: [] },
});

const isRefusal = (failure: unknown): boolean =>
  failure instanceof ServiceFailure && failure.status >= 400 && failure.status < 500;

function complaint({ text, calls }: ModelAnswer, problems: readonly string[]): ModelMessage[] {
  const told = `Не принято, ничего не выполнено:\n${problems.join('\n')}\nИсправь и повтори все нужные вызовы.`;
  if (calls.length > 0)
    return callMessages(text, calls, [told, ...calls.slice(1).map(() => 'Не выполнено.')], CORRECTED);
  return [
    { role: 'assistant', content: text },
    { role: 'user', content: told },
  ];
}

interface ReadAnswer {
  reply: Reply;
  /** What the model has to mend, in its own terms. */
  problems: string[];
}

/** What one request has told the model. */
interface Told {
  offered: readonly ModelTool[];
  records: WorkspaceRecords;
  task: OpenTask | null;
  numbers: RecordNumbers;
  texts: Map<string, RecordText>;
}

async function readAnswer(
  conversation: Conversation,
  { text, calls }: ModelAnswer,
  { offered, records, task, numbers, texts }: Told,
): Promise<ReadAnswer> {
  const once = calls.filter((call, place) => calls.findIndex((other) => isSameValue(other, call)) === place);
  const read = once.map(({ type, given }) =>
    readModelAction(type, given, offered, { timeZone: conversation.asked.timeZone }),
  );
  const sound = read.flatMap(({ action, problems }) =>
    action && problems.length === 0 ? [withRecordIds(action, numbers, records)] : [],
  );
  const meant = task ? sound.filter((action) => meansOpenTask(action, task)) : sound;
  const { text: said, history } = conversation.asked;
  const ownWords = history.filter(({ role }) => role === 'user').slice(-EARLIER_TURNS / 2);
  const earlier = ownWords.map(({ content }) => content).join(' ');
  const settled = task ? { actions: meant, question: null } : asMeant(meant, { ...records, text: said, earlier });
  const informed = await withoutBlindEdits(conversation, settled.actions, texts);
  const checked = await checkActions(conversation, informed.actions, records);
  const problems = [...read.flatMap((call) => call.problems), ...informed.problems, ...checked.problems];
  if (once.length < calls.length) problems.push(WRITTEN_TWICE);
  const question = meant.length < sound.length ? ONLY_OPEN_TASK : (settled.question ?? checked.question);
  if (question) return { reply: firstActions(question, checked.actions), problems: [] };

  const honest = sanitizeAssistantReply(text, checked.actions);
  const isRead = checked.actions.length === 0 && (!text || honest !== text) && holdsList(conversation);
  if (isRead) return { reply: say(READS_LIST), problems };
  if (honest !== text && checked.actions.length === 0) problems.push(CLAIMS_WORK);
  // Beside a file or a picture the client says itself what happens.
  const isOnlyMade = checked.actions.length > 0 && !checked.actions.some(isRecordingAction);
  const shown = honest !== text && isOnlyMade ? '' : honest;
  return { reply: firstActions(shown, checked.actions), problems };
}

/** Most movements run without a question, and goods would leave twice. */
const WRITTEN_TWICE = 'The same call stands there twice. Write it once, with the total if both were meant.';
const CLAIMS_WORK = 'The text says that something was changed, but no tool was called for it.';

function firstActions(text: string, proposed: readonly ProposedAction[]): Reply {
  const actions = packEdits(proposed);
  if (actions.length <= PROPOSED_ACTIONS_MAX) {
    return { text: text || (actions.length > 0 ? '' : ACTION_NOT_PREPARED_MESSAGE), actions };
  }
  const rest = `Это первые ${PROPOSED_ACTIONS_MAX} действия из ${actions.length}. Напишите «дальше», и я подготовлю остальные.`;
  return { text: [text, rest].filter(Boolean).join('\n\n'), actions: actions.slice(0, PROPOSED_ACTIONS_MAX) };
}
