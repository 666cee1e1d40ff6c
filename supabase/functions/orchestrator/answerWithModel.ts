import { isRecordingAction } from '../../../src/assistant/engine/actions/actionTypes.ts';
import { toConfirm } from '../../../src/assistant/engine/actions/confirmation.ts';
import { ACTION_NOT_PREPARED_MESSAGE } from '../../../src/assistant/engine/actions/replyChecks.ts';
import { stepsOf } from '../../../src/assistant/engine/actions/steps.ts';
import { modelTools } from '../../../src/assistant/engine/orchestrator/modelTools.ts';
import type { Fault } from '../../../src/assistant/engine/orchestrator/readCall.ts';
import { TEXT_TOO_LONG } from '../../../src/assistant/engine/orchestrator/withoutModel.ts';
import { isOnlyTalk } from '../../../src/assistant/engine/requests/smallTalk.ts';
import { type ModelService, ServiceFailure } from '../_shared/modelServices.ts';
import { answersToQuestions, booksOfRequest, isQuery } from './answersToQuestions.ts';
import { askModel, type ModelAnswer, type ModelMessage } from './askModel.ts';
import { complaint, toolAnswers } from './complaint.ts';
import { isDrawnFrom } from './drawnFrom.ts';
import { readFiles } from './files.ts';
import { historyMessages, withSteadyStart } from './history.ts';
import { instructions, situation } from './instructions.ts';
import { contextLimit, modelMessages, textIn } from './modelMessages.ts';
import { type NeededRecords, NO_RECORDS, neededRecords } from './neededRecords.ts';
import { readWaiting } from './nextActions.ts';
import { type OpenTask, readOpenTask } from './openTask.ts';
import { readOwnDocument } from './ownDocument.ts';
import { type ReadAnswer, readAnswer } from './readAnswer.ts';
import { recordLists } from './recordLines.ts';
import { kindsOf, RecordNumbers } from './recordNumbers.ts';
import { readRecords, type WorkspaceRecords, withAssignees } from './records.ts';
import { readTextsSaid, textOfDocument } from './recordTexts.ts';
import { type Conversation, type Reply, say } from './reply.ts';

/** The client waits for two minutes, and a run that is cut off answers by itself half a minute later. */
const TIME_LIMIT = 95_000;

/**
 * The assistant with a language model. Its tool calls are carried out as they are, sent back to it once, or shown to the
 * person before anything is stored: never rewritten.
 */
export async function answerWithModel(service: ModelService, conversation: Conversation): Promise<Reply> {
  const signal = AbortSignal.timeout(TIME_LIMIT);
  const { asked, access } = conversation;
  const [records, task, files, own, next] = await Promise.all([
    readRecords(conversation),
    readOpenTask(conversation),
    readFiles(conversation),
    readOwnDocument(conversation),
    readWaiting(conversation),
  ]);
  if (own) records.documents.unshift(own);
  const isCard = asked.purpose === 'card';
  const numbers = new RecordNumbers();
  const history = historyMessages(withSteadyStart(asked.history), numbers, kindsOf(records));
  const offer = {
    capabilities: asked.capabilities,
    contextType: isCard ? 'card' : 'main',
    actionMode: asked.discuss ? 'discuss' : 'create',
  } as const;
  const offered = isCard && !task ? [] : modelTools(access.gate, offer);
  const message = [asked.message, ...files.notes].filter(Boolean).join('\n\n');
  const earlier = asked.history.slice(-EARLIER_TURNS).map(({ content }) => content.slice(0, EARLIER_LENGTH));
  const needed = isCard
    ? onlyTask(records, task)
    : neededRecords(records, message, earlier.join(' '), conversation.caller.user.id);
  const [texts, tasks] = await Promise.all([
    readTextsSaid(conversation, needed, message),
    withAssignees(conversation, needed.tasks, records.people),
  ]);
  const lists = recordLists({ ...needed, tasks }, texts, numbers, {
    books: booksOfRequest(conversation),
    timeZone: asked.timeZone,
  });
  const input = {
    instructions: instructions(new Set(offered.map((tool) => tool.function.name))),
    toolsSize: JSON.stringify(offered).length,
    situation: [situation(conversation, records, numbers), task && OPEN_CARD].filter(Boolean).join('\n'),
    lists,
    history,
    message,
  };
  const ask = (messages: ModelMessage[]) => askModel(service, messages, offered, signal);
  const known = { ...records, tasks: records.tasks.map((one) => tasks.find(({ id }) => id === one.id) ?? one) };
  const hasPictures = files.pictures.length > 0;

  let messages = modelMessages({ ...input, pictures: files.pictures });
  // A text that found no room is one that the model has not read.
  const sent = messages.map(textIn).join('\n');
  for (const [id, { lines }] of texts) if (!lines.every((line) => sent.includes(line))) texts.delete(id);
  // The model has written it itself.
  if (own) texts.set(own.id, textOfDocument(own));
  const told = {
    offered,
    records: known,
    task,
    numbers,
    texts,
    own,
    message,
    hasPictures,
    sent,
    next: next.flatMap(stepsOf).map((action) => ({ ...action, hasFailed: false })),
  };
  const read = (answer: ModelAnswer) => readAnswer(conversation, answer, told);
  const answer = await ask(messages).catch((failure) => {
    if (isRefusal(failure) && message.length > contextLimit()) return null;
    if (!hasPictures || !isRefusal(failure)) throw failure;
    messages = modelMessages({ ...input, message: `${message}\n\n${UNSEEN}`, pictures: [] });
    return ask(messages);
  });
  if (!answer) return say(TEXT_TOO_LONG);
  const first = await read(answer);
  if (first.faults.length === 0) {
    const found = await answersToQuestions(conversation, first.reply.actions, answer.calls.length);
    const concluded = found && (await ask([...messages, ...toolAnswers(answer, found)]).catch(() => null));
    if (!concluded) return replyOf(first);
    const last = await read(concluded);
    // «Спасибо» asked for no list.
    return isOnlyTalk(asked.text) && last.reply.text ? replyOf(last) : withConclusion(first, found, last, sent);
  }

  logFaults('sent back', first.faults);
  const wrong = complaint(answer, first.faults, asked.text, numbers, records);
  const again = await ask([...messages, ...wrong]).catch(() => null);
  // Whoever stays with a doubted answer may be right: the person decides.
  return settled(first, again && (await read(again)));
}

/** Names the checks, and nothing that anybody has said. */
const logFaults = (what: string, faults: readonly Fault[]): void =>
  console.info(`assistant: ${what} by ${[...new Set(faults.map(({ check }) => check))].join(', ')}`);

/** Without the model's own words, what has to be asked or said. */
const replyOf = ({ reply, question }: ReadAnswer): Reply => {
  const text = question ?? reply.text;
  return text || reply.actions.length > 0 ? { ...reply, text } : say(ACTION_NOT_PREPARED_MESSAGE);
};

/** The second answer replaces the first. What is still doubtful is shown as the model sent it. */
function settled(first: ReadAnswer, second: ReadAnswer | null): Reply {
  // Whoever falls silent, or only claims to have done it, has taken nothing back.
  const last = second && (second.reply.actions.length > 0 || second.reply.text) ? second : first;
  if (last.faults.length === 0) return replyOf(last);
  if (last.reply.actions.length > 0) logFaults('shown first', last.faults);
  return shownFirst(replyOf(last));
}

const shownFirst = (reply: Reply): Reply => ({
  ...reply,
  actions: reply.actions.map((action) =>
    isRecordingAction(action) || action.type === 'GENERATE_DOCUMENT' ? toConfirm(action) : action,
  ),
});

const UNSEEN = '[К сообщению приложены картинки, но эта модель их не видит. Скажи об этом.]';

const OPEN_CARD = 'Открыта карточка задачи из списка. Менять можно только её.';

/** What was said just before may name the record that «он» means now. */
const EARLIER_TURNS = 4;
const EARLIER_LENGTH = 1000;

const onlyTask = ({ people }: WorkspaceRecords, task: OpenTask | null): NeededRecords => ({
  ...NO_RECORDS,
  people,
  tasks: task ? [task] : [],
  named: { tasks: task ? [task.id] : [], documents: [] },
});

const isRefusal = (failure: unknown): boolean =>
  failure instanceof ServiceFailure && failure.status >= 400 && failure.status < 500;

/**
 * What the model makes of the records that it asked for. Where its words may say anything else, the person gets the whole
 * result beside them, and without words the result alone.
 */
function withConclusion(first: ReadAnswer, found: readonly string[], concluded: ReadAnswer, request: string): Reply {
  const { text, actions } = concluded.reply;
  if (!text && actions.every(isQuery)) return replyOf(first);
  if (actions.length > 0 || isDrawnFrom(text, found.join('\n'), request)) return settled(concluded, null);
  return { ...first.reply, text };
}
