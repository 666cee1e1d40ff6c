import { isRecordingAction, PROPOSED_ACTIONS_MAX } from '../../../src/assistant/engine/actions/actionTypes.ts';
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
import { instructions } from './instructions.ts';
import { modelMessages } from './modelMessages.ts';
import { meansOpenTask, ONLY_OPEN_TASK, type OpenTask, readOpenTask } from './openTask.ts';
import { packEdits } from './packEdits.ts';
import type { KnownRecords } from './recordNames.ts';
import { readRecords } from './records.ts';
import { type Conversation, type Reply, say } from './reply.ts';
import { summarize } from './summary.ts';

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
  const offer = {
    capabilities: asked.capabilities,
    contextType: isCard ? 'card' : 'main',
    actionMode: asked.discuss ? 'discuss' : 'create',
  } as const;
  const offered = isCard && !task ? [] : modelTools(access.gate, offer);
  const message = [asked.message, ...files.notes].filter(Boolean).join('\n\n');
  const input = {
    instructions: instructions(conversation, task),
    summary: summarize(records, message),
    history: asked.history,
    message,
  };
  const ask = (messages: ModelMessage[]) => askModel(service, messages, offered, signal);
  const read = (answer: ModelAnswer) => readAnswer(conversation, answer, offered, records, task);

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

const isRefusal = (failure: unknown): boolean =>
  failure instanceof ServiceFailure && failure.status >= 400 && failure.status < 500;

function complaint({ text, calls }: ModelAnswer, problems: readonly string[]): ModelMessage[] {
  return [
    { role: 'assistant', content: [text, calls.length > 0 && JSON.stringify(calls)].filter(Boolean).join('\n') },
    {
      role: 'user',
      content: `Ответ не принят приложением:\n${problems.join('\n')}\nИсправь и повтори все нужные вызовы целиком.`,
    },
  ];
}

interface ReadAnswer {
  reply: Reply;
  /** What the model has to mend, in its own terms. */
  problems: string[];
}

async function readAnswer(
  conversation: Conversation,
  { text, calls }: ModelAnswer,
  offered: readonly ModelTool[],
  records: KnownRecords,
  task: OpenTask | null,
): Promise<ReadAnswer> {
  const once = calls.filter((call, place) => calls.findIndex((other) => isSameValue(other, call)) === place);
  const read = once.map(({ type, given }) =>
    readModelAction(type, given, offered, { timeZone: conversation.asked.timeZone }),
  );
  const sound = read.flatMap(({ action, problems }) => (action && problems.length === 0 ? [action] : []));
  const meant = task ? sound.filter((action) => meansOpenTask(action, task)) : sound;
  const checked = await checkActions(conversation, meant, records);
  const problems = [...read.flatMap((call) => call.problems), ...checked.problems];
  if (once.length < calls.length) problems.push(WRITTEN_TWICE);
  const question = meant.length < sound.length ? ONLY_OPEN_TASK : checked.question;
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
