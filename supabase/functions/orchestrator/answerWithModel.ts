import { isRecordingAction, PROPOSED_ACTIONS_MAX } from '../../../src/assistant/engine/actions/actionTypes.ts';
import { listenTo } from '../../../src/assistant/engine/actions/meant/heard.ts';
import { amountsIn } from '../../../src/assistant/engine/actions/meant/spokenAmounts.ts';
import { ACTION_NOT_PREPARED_MESSAGE } from '../../../src/assistant/engine/actions/replyChecks.ts';
import { modelTools } from '../../../src/assistant/engine/orchestrator/modelTools.ts';
import type { ProposedAction } from '../../../src/assistant/engine/orchestrator/requestTypes.ts';
import { TEXT_TOO_LONG } from '../../../src/assistant/engine/orchestrator/withoutModel.ts';
import { asksUser } from '../../../src/assistant/engine/requests/questions.ts';
import { isOnlyTalk } from '../../../src/assistant/engine/requests/smallTalk.ts';
import { trimText } from '../../../src/core/text/normalizeText.ts';
import { russian, says } from '../../../src/core/text/russianPattern.ts';
import { type ModelService, ServiceFailure } from '../_shared/modelServices.ts';
import { answersToQuestions, booksOfRequest, isQuery } from './answersToQuestions.ts';
import { answerWithEngine } from './answerWithEngine.ts';
import { askModel, type ModelAnswer, type ModelMessage } from './askModel.ts';
import { complaint, toolAnswers } from './complaint.ts';
import { readOwnDocument } from './documentAsMeant.ts';
import { isDenied, isDrawnFrom, spentInAll } from './drawnFrom.ts';
import { readFiles } from './files.ts';
import { historyMessages, withSteadyStart } from './history.ts';
import { instructions, situation } from './instructions.ts';
import { contextLimit, modelMessages, textIn } from './modelMessages.ts';
import { isOftenCorrected, noteAnswer } from './modelRecord.ts';
import { type NeededRecords, NO_RECORDS, neededRecords } from './neededRecords.ts';
import { type OpenTask, readOpenTask } from './openTask.ts';
import { withoutUnprovenEnds } from './provenEnds.ts';
import { type ReadAnswer, readAnswer } from './readAnswer.ts';
import { recordLists } from './recordLines.ts';
import { kindsOf, RecordNumbers } from './recordNumbers.ts';
import { readRecords, type WorkspaceRecords, withAssignees } from './records.ts';
import { readTexts, textOfDocument } from './recordTexts.ts';
import { type Conversation, type Reply, say } from './reply.ts';
import { withoutRepeats } from './separateCalls.ts';

/** The client waits for two minutes, and a run that is cut off answers by itself half a minute later. */
const TIME_LIMIT = 95_000;

/** The assistant with a language model: it talks, and its tool calls become proposals that pass every check. */
export async function answerWithModel(service: ModelService, conversation: Conversation): Promise<Reply> {
  const reply = await checkedAnswer(service, conversation);
  return isOftenCorrected(service) ? { ...reply, actions: reply.actions.map(shownFirst) } : reply;
}

const shownFirst = (action: ProposedAction): ProposedAction => (isRecordingAction(action) ? toConfirm(action) : action);

async function checkedAnswer(service: ModelService, conversation: Conversation): Promise<Reply> {
  const signal = AbortSignal.timeout(TIME_LIMIT);
  const { asked, access } = conversation;
  const [records, task, files, own] = await Promise.all([
    readRecords(conversation),
    readOpenTask(conversation),
    readFiles(conversation),
    readOwnDocument(conversation),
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
  const needed = isCard ? onlyTask(records, task) : neededRecords(records, message, earlier.join(' '));
  const [texts, tasks] = await Promise.all([
    readTexts(conversation, needed.named),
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
  const told = { offered, records: known, task, numbers, texts, own, message, hasPictures };
  const read = (answer: ModelAnswer) => readAnswer(conversation, answer, told);

  let messages = modelMessages({ ...input, pictures: files.pictures });
  // A text that found no room is one that the model has not read.
  const sent = messages.map(textIn).join('\n');
  for (const [id, { lines }] of texts) if (!lines.every((line) => sent.includes(line))) texts.delete(id);
  // The model has written it itself.
  if (own) texts.set(own.id, textOfDocument(own));
  const answer = await ask(messages).catch((failure) => {
    if (isRefusal(failure) && message.length > contextLimit()) return null;
    if (!hasPictures || !isRefusal(failure)) throw failure;
    messages = modelMessages({ ...input, message: `${message}\n\n${UNSEEN}`, pictures: [] });
    return ask(messages);
  });
  if (!answer) return say(TEXT_TOO_LONG);
  const first = await read(answer);
  noteAnswer(service, first.isCorrected);
  const once = { ...answer, calls: withoutRepeats(answer.calls, asked.text) };
  if (first.problems.length === 0) {
    const found = await answersToQuestions(conversation, first.reply.actions, once.calls.length);
    const concluded = found && (await ask([...messages, ...toolAnswers(once, found)]).catch(() => null));
    if (!concluded) return replyOf(first);
    const last = await read(concluded);
    // «Спасибо» asked for no list.
    return isOnlyTalk(asked.text) && last.reply.text ? replyOf(last) : withConclusion(first, found, last, sent);
  }

  const wrong = complaint(once, first.problems, asked.text, numbers, records);
  const second = await ask([...messages, ...wrong]).catch(() => null);
  return settled(conversation, first, second && (await read(second)), once.calls.length > 0, records);
}

/** Without the model's own words, what has to be asked or said. */
const replyOf = ({ reply, question }: ReadAnswer): Reply => {
  const text = question ?? reply.text;
  return text || reply.actions.length > 0 ? { ...reply, text } : say(ACTION_NOT_PREPARED_MESSAGE);
};

/**
 * What comes of two answers. The second one replaces the first; without one, what was right in the first still holds.
 * Where neither can be carried out, the rules for direct orders may know this one.
 */
async function settled(
  conversation: Conversation,
  first: ReadAnswer,
  second: ReadAnswer | null,
  hasCalled: boolean,
  records: WorkspaceRecords,
): Promise<Reply> {
  const answers = second ? [second, first] : [first];
  // Whoever answers a complaint in words has thought better of the calls, or asks what is missing.
  const isSaid =
    second?.reply.text &&
    (hasCalled || isTalk(second) || asksUser(second.reply.text) || says(second.reply.text, CANNOT));
  const acting = answers.find(({ reply }) => reply.actions.length > 0);
  // What was left out both times may be what was meant.
  if (acting && acting === second && second.problems.join() === first.problems.join()) {
    return replyOf({ ...acting, reply: { ...acting.reply, actions: acting.reply.actions.map(shownFirst) } });
  }
  if (acting && acting === second && first.isShort) return replyOf(completed(second, first, conversation.asked.text));
  if (acting && !(isSaid && acting === first)) return replyOf(acting);
  if (isSaid) return second.reply;
  const { actions: known } = await answerWithEngine(conversation);
  const { actions } = await withoutUnprovenEnds(conversation, known, records.tasks);
  // Any words could be a new task: there a question of the model's own order says more.
  const isKnown = actions.length > 0 && (!answers.some(({ question }) => question) || !actions.every(isNewTask));
  if (isKnown) return { text: '', actions: actions.map(toConfirm) };
  const spoken = [isTalk, ({ question }: ReadAnswer) => question, ({ reply }: ReadAnswer) => reply.text];
  return replyOf(spoken.map((fits) => answers.find(fits)).find(Boolean) ?? first);
}

const CANNOT = russian`\<не (?:могу|умею)\>`;

/** Whoever is told what is missing may send only that. */
function completed(second: ReadAnswer, { reply: { actions } }: ReadAnswer, text: string): ReadAnswer {
  const subjectOf = ({ payload }: ProposedAction) => payload.asset_id ?? payload.id ?? payload.title ?? payload.name;
  // What the model has said by itself needs no guess in its place.
  const isSaid = (guess: ProposedAction) =>
    guess.payload._to_confirm === true &&
    actions.some((action) => !action.payload._to_confirm && subjectOf(action) === subjectOf(guess));
  const added = second.reply.actions.filter((action) => !isSaid(action));
  const told = added.map(subjectOf);
  const amountOf = ({ payload }: ProposedAction) => payload.quantity_change ?? payload.quantity;
  // «30 древков» as a new item, and then as a receipt: that number was said once.
  const isReplaced = (action: ProposedAction) => {
    const amount = amountOf(action);
    const same = added.filter((other) => amountOf(other) === amount);
    if (amount !== undefined) return same.length >= Math.max(1, amountsIn(text).filter((one) => one === amount).length);
    const heard = listenTo(trimText(action.payload.title));
    return same.some(({ type, payload }) => type === action.type && heard(trimText(payload.title)).length > 0);
  };
  const kept = actions.filter((action) => !told.includes(subjectOf(action)) && !isReplaced(action));
  return { ...second, reply: { ...second.reply, actions: [...kept, ...added].slice(0, PROPOSED_ACTIONS_MAX) } };
}

const isTalk = ({ reply, problems }: ReadAnswer): boolean => reply.text !== '' && problems.length === 0;
const isNewTask = ({ type }: ProposedAction): boolean => type === 'CREATE_TASK_DRAFT';

function toConfirm(action: ProposedAction): ProposedAction {
  const payload = { ...action.payload, _to_confirm: true };
  return { ...action, payload, requires_human_confirmation: true };
}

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
 * What the model makes of the records that it asked for. Where its words say anything else, the person gets the whole
 * result beside them.
 */
function withConclusion(first: ReadAnswer, found: readonly string[], concluded: ReadAnswer, request: string): Reply {
  const { reply, problems } = concluded;
  const all = found.join('\n');
  const asksAgain = reply.actions.length > 0 && reply.actions.every(isQuery);
  if ((!reply.text && (problems.length > 0 || asksAgain)) || isDenied(reply.text, all)) {
    return { ...replyOf(first), text: spentInAll(all) || first.reply.text };
  }
  if (reply.actions.length > 0 || !reply.text || isDrawnFrom(reply.text, all, request)) return replyOf(concluded);
  return { ...first.reply, text: reply.text };
}
