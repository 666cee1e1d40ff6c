import { isRecordingAction, PROPOSED_ACTIONS_MAX } from '../../../src/assistant/engine/actions/actionTypes.ts';
import { asMeant } from '../../../src/assistant/engine/actions/meant/asMeant.ts';
import { takeHints } from '../../../src/assistant/engine/actions/meant/doubt.ts';
import { recordsHeard, saysHalf } from '../../../src/assistant/engine/actions/meant/heard.ts';
import { stillToDo } from '../../../src/assistant/engine/actions/meant/stillToDo.ts';
import { tellsOwnDeed } from '../../../src/assistant/engine/actions/replyChecks.ts';
import { sanitizeAssistantReply } from '../../../src/assistant/engine/actions/sanitizeReply.ts';
import { findTool, type ModelTool, readModelAction } from '../../../src/assistant/engine/orchestrator/modelTools.ts';
import type { ProposedAction } from '../../../src/assistant/engine/orchestrator/requestTypes.ts';
import type { ModelCall } from '../../../src/assistant/engine/orchestrator/writtenCalls.ts';
import { agreement } from '../../../src/assistant/engine/parser/answers.ts';
import { USE_THE_CARD } from '../../../src/assistant/engine/parser/conversation.ts';
import { beginsTakingBack } from '../../../src/assistant/engine/parser/takesBack.ts';
import { wordsInstead } from '../../../src/assistant/engine/parser/wordsInstead.ts';
import { isQuestion } from '../../../src/assistant/engine/requests/questions.ts';
import { asksForReport } from '../../../src/assistant/engine/requests/reportRequest.ts';
import { isSmallTalk } from '../../../src/assistant/engine/requests/smallTalk.ts';
import { isSameValue } from '../../../src/core/records/sameValue.ts';
import { findAssigneeQuestion } from '../../../src/core/tasks/assignees/resolveNames.ts';
import { russian, says } from '../../../src/core/text/russianPattern.ts';
import type { ModelAnswer } from './askModel.ts';
import { holdsList, READS_LIST } from './attachedList.ts';
import { checkActions } from './checkActions.ts';
import { carriedOut, doneActions, justDone, stillOffered } from './history.ts';
import { meansOpenTask, ONLY_OPEN_TASK, type OpenTask } from './openTask.ts';
import { packEdits } from './packEdits.ts';
import { withoutUnprovenEnds } from './provenEnds.ts';
import { type SpokenRecords, withRecordIds } from './recordIds.ts';
import type { RecordNumbers } from './recordNumbers.ts';
import { assigneesOf, type WorkspaceRecords } from './records.ts';
import { type RecordText, withoutBlindEdits } from './recordTexts.ts';
import { type Conversation, type Reply, say } from './reply.ts';
import { withPresentText } from './withPresentText.ts';

export const withoutRepeats = (calls: readonly ModelCall[]): ModelCall[] =>
  calls.filter((call, place) => calls.findIndex((other) => isSameValue(other, call)) === place);

/** A shelf that the person named in one of the last messages still holds. */
const OWN_MESSAGES = 2;
/** Nobody repeats what the last messages were about. */
const MESSAGES_HEARD = 10;

/** «т4, т6» in a field for one record: a call for each. */
function oneByOne(call: ModelCall, offered: readonly ModelTool[]): ModelCall[] {
  const fields = findTool(call.type, offered)?.function.parameters.properties;
  const { id, task_id = id, ...others } = (call.given ?? {}) as Record<string, unknown>;
  const ids = String(task_id ?? '').split(/\s*,\s*/);
  return fields?.id && !fields.ids && ids.length > 1 && ids.every((one) => /^\p{L}\d{1,5}$/u.test(one))
    ? ids.map((one) => ({ ...call, given: { ...others, id: one } }))
    : [call];
}

export interface ReadAnswer {
  /** What may be done, and what may be said beside it: nothing where the model's own words are not true. */
  reply: Reply;
  /** What the person has to say first. */
  question: string | null;
  /** What the model has to mend, in its own terms. */
  problems: string[];
  /** Nothing is wrong with the actions, but something was said that is in none of them. */
  isShort?: boolean;
}

/** What one request has told the model. */
export interface Told {
  offered: readonly ModelTool[];
  records: WorkspaceRecords;
  task: OpenTask | null;
  numbers: RecordNumbers;
  texts: Map<string, RecordText>;
  /** The message with its files, as the model read it. */
  message: string;
  hasPictures: boolean;
}

/** The actions of an answer that pass every check, and the text that may stand beside them. */
export async function readAnswer(
  conversation: Conversation,
  { text: written, calls }: ModelAnswer,
  told: Told,
): Promise<ReadAnswer> {
  const { offered, records, task, numbers, texts } = told;
  const text = numbers.withoutNumbers(written);
  const once = withoutRepeats(calls);
  const { access, asked } = conversation;
  const { text: said, history, timeZone } = asked;
  const spoken = spokenRecords(conversation, once, told);
  const withIds = (action: ProposedAction) => withRecordIds(action, numbers, spoken);
  const read = once
    .flatMap((call) => oneByOne(call, offered))
    .map(({ type, given }) => readModelAction(type, given, offered, { timeZone, said, withIds }));
  const sound = takeHints(read.flatMap(({ action, problems }) => (action && problems.length === 0 ? [action] : [])));
  const meant = task ? sound.actions.filter((action) => meansOpenTask(action, task)) : sound.actions;
  const settled = task
    ? { actions: meant, question: null, hints: [], isShort: false }
    : asMeant(meant, heardBy(conversation, spoken));
  const informed = await withoutBlindEdits(conversation, settled.actions, texts);
  const whole = takeHints(informed.actions.map((action) => withPresentText(action, texts, said)));
  const unwritten = whole.actions.filter((action) => lacksText(action, said));
  const complete = whole.actions.filter((action) => !unwritten.includes(action));
  const checked = await checkActions(conversation, complete, records);
  const proven = await withoutUnprovenEnds(conversation, checked.actions, records.tasks);
  // «Да» to a card: its buttons also say what of it is meant.
  const isConsent = agreement(said, false) !== null && stillOffered(history).length > 0;
  const toDo = isConsent
    ? proven.actions.filter((action) => !isRecordingAction(action))
    : stillToDo(proven.actions, said, doneActions(history), justDone(history));
  const actions = correctsOffer(conversation, toDo) ? toDo.map(replacing) : toDo;
  const stranger = access.gate.isTeam && findAssigneeQuestion(actions, assigneesOf(records.people, access));
  const problems = [
    ...read.flatMap((call) => call.problems),
    ...sound.hints,
    ...settled.hints,
    ...informed.problems,
    ...whole.hints,
    ...checked.problems,
    ...proven.problems,
    ...(unwritten.length > 0 ? [WRITE_TEXT] : []),
    ...(stranger ? [stranger] : []),
    ...(once.length < calls.length ? [WRITTEN_TWICE] : []),
  ];
  const question =
    (meant.length < sound.actions.length && ONLY_OPEN_TASK) ||
    settled.question ||
    checked.question ||
    proven.question ||
    (unwritten.length > 0 && WHAT_TO_WRITE) ||
    (toDo.length < proven.actions.length && (isConsent ? USE_THE_CARD : ALREADY_DONE)) ||
    read.find((call) => call.question)?.question ||
    null;

  const honest = sanitizeAssistantReply(text, actions, 'auto', said);
  const isTrue = honest === text && !(actions.length === 0 && tellsOwnDeed(text, said));
  if (actions.length === 0 && (!text || !isTrue) && holdsList(conversation)) {
    return { reply: say(READS_LIST), question: null, problems };
  }
  if (once.length === 0 && offered.length > 0) problems.push(...leftUndone(said, text, isTrue, records));
  // Beside a file or a picture the client says itself what happens.
  const isOnlyMade = actions.length > 0 && !actions.some(isRecordingAction);
  // What stood beside calls that can't be carried out would promise them.
  const isPromise = actions.length === 0 && once.length > 0 && !text.includes('?');
  const shown = (isTrue && !isPromise) || (!isTrue && actions.length > 0 && !isOnlyMade) ? honest : '';
  const isShort = settled.isShort && problems.length === 1;
  return { reply: firstActions(shown, actions), question, problems, isShort };
}

/** A text may be long, and what was said last tells most. */
const LENGTH_HEARD = 20_000;

function spokenRecords(
  { asked, caller }: Conversation,
  calls: readonly ModelCall[],
  { records, numbers, message, hasPictures }: Told,
): SpokenRecords {
  const messages = asked.history.slice(-MESSAGES_HEARD).map(({ content }) => content.replace(RESULTS, ''));
  return {
    ...records,
    said: asked.text,
    heard: [...messages, message].join(' ').slice(-LENGTH_HEARD),
    hasPictures,
    speakerId: caller.user.id,
    called: recordsCalled(calls, numbers),
  };
}

/** The same for the rules that hold actions against the words. */
function heardBy({ asked, access }: Conversation, spoken: SpokenRecords): Parameters<typeof asMeant>[1] {
  const ownWords = asked.history.filter(({ role }) => role === 'user').slice(-OWN_MESSAGES);
  return {
    ...spoken,
    text: spoken.said,
    earlier: ownWords.map(({ content }) => content).join(' '),
    people: spoken.people.map(({ full_name }) => full_name),
    speaker: spoken.people.find(({ id }) => id === spoken.speakerId)?.full_name,
    currency: access.workspace.currency,
    carriedOut: carriedOut(asked.history).map(({ type, payload = {} }) => ({ type, payload })),
  };
}

const RESULTS = /\n?Результаты действий: \[.*$/s;

/** The records that the calls name by their numbers, wherever they do. */
function recordsCalled(calls: readonly ModelCall[], numbers: RecordNumbers): ReadonlySet<string> {
  const called = new Set<string>();
  JSON.stringify(calls, (_key, value) => {
    const id = typeof value === 'string' && (numbers.idOf(value) ?? value);
    if (id) called.add(id);
    return value;
  });
  return called;
}

/** «Нет, лучше семь»: what is offered anew takes the place of the card that still waits. */
function correctsOffer({ asked }: Conversation, actions: readonly ProposedAction[]): boolean {
  const offered = stillOffered(asked.history);
  const before = asked.history.findLast(({ role }) => role === 'user')?.content ?? '';
  const isOffered = ({ type }: { type: string }) => actions.some((action) => action.type === type);
  return offered.length > 0 && offered.every(isOffered) && wordsInstead(asked.text, before) !== null;
}

const replacing = (action: ProposedAction): ProposedAction => ({
  ...action,
  payload: { ...action.payload, _replaces: true },
});

const SENT = russian`\<(?:написала|отправила|сообщила|передала|позвонила|предупредила|напишу|отправлю|сообщу|передам|позвоню|предупрежу)\>`;
const CANNOT_SEND = 'Написать или позвонить людям ты не можешь. Скажи об этом и предложи текст или задачу.';

const SHOWN = 3;
/** A text to send, or an explanation. */
const WANTS_WORDS = russian`^(?:напиши|набросай|сочини|придумай|посоветуй|объясни|расскажи|подскажи)(?:те)?\>|\<с(?:кольк|кок)[оа]\>`;

/** The answer claims work without a call, or only talks where somebody has told of a record or ordered something. */
function leftUndone(said: string, answer: string, isTrue: boolean, { tasks, assets }: WorkspaceRecords): string[] {
  const isTalk = [isQuestion, isSmallTalk, beginsTakingBack].some((is) => is(said)) || says(said, WANTS_WORDS);
  const isOrder = said && !isTalk && !answer.includes('?');
  const all = [...tasks.map(({ id, title }) => ({ id, name: title })), ...assets];
  const named = isOrder ? recordsHeard(all, said).filter(({ name }) => saysHalf(said, name)) : [];
  if (isTrue && named.length === 0) return [];
  const listed = named
    .slice(0, SHOWN)
    .map(({ id, name }) => `${id} «${name}»`)
    .join(', ');
  if (says(answer, SENT)) return [CANNOT_SEND];
  return [listed ? `${NOTHING_CALLED} Может быть, речь о записях: ${listed}` : NOTHING_CALLED];
}

const lacksText = ({ type, payload }: ProposedAction, asked: string): boolean =>
  type === 'GENERATE_DOCUMENT' &&
  !payload.content &&
  !payload.handover &&
  !asksForReport(`${asked} ${payload.title ?? ''}`);
const ALREADY_DONE = 'Это уже записано. Что-нибудь ещё?';
const WHAT_TO_WRITE = 'О чём написать? Пришлите главное своими словами, и я составлю текст.';
const WRITE_TEXT =
  'GENERATE_DOCUMENT: отчёты приложение собирает само, а этому документу нужен готовый текст в content.';

/** Most movements run without a question, and goods would leave twice. */
const WRITTEN_TWICE = 'Один вызов повторён дважды. Напиши его один раз, с общим количеством, если имелись в виду оба.';
const NOTHING_CALLED =
  'Инструмент не вызван, поэтому ничего не изменилось. Если человек что-то поручил или рассказал, что сделано, вызови инструмент. Если нет, ответь ещё раз.';

function firstActions(text: string, proposed: readonly ProposedAction[]): Reply {
  const actions = packEdits(proposed);
  if (actions.length <= PROPOSED_ACTIONS_MAX) return { text, actions };
  const rest = `Это первые ${PROPOSED_ACTIONS_MAX} действия из ${actions.length}. Напишите «дальше», и я подготовлю остальные.`;
  return { text: [text, rest].filter(Boolean).join('\n\n'), actions: actions.slice(0, PROPOSED_ACTIONS_MAX) };
}
