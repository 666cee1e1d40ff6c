import { isRecordingAction, PROPOSED_ACTIONS_MAX } from '../../../src/assistant/engine/actions/actionTypes.ts';
import { asMeant } from '../../../src/assistant/engine/actions/meant/asMeant.ts';
import { shownFirst, takeHints } from '../../../src/assistant/engine/actions/meant/doubt.ts';
import { withAmountSaid } from '../../../src/assistant/engine/actions/meant/withoutNumber.ts';
import { tellsOwnDeed } from '../../../src/assistant/engine/actions/replyChecks.ts';
import { sanitizeAssistantReply } from '../../../src/assistant/engine/actions/sanitizeReply.ts';
import { type ModelTool, readModelAction } from '../../../src/assistant/engine/orchestrator/modelTools.ts';
import type { ProposedAction } from '../../../src/assistant/engine/orchestrator/requestTypes.ts';
import { findAssigneeQuestion } from '../../../src/core/tasks/assignees/resolveNames.ts';
import type { ModelAnswer } from './askModel.ts';
import { holdsList, READS_LIST } from './attachedList.ts';
import { type CheckedActions, checkActions } from './checkActions.ts';
import {
  editsAsFiles,
  filesAsEdits,
  filesAsEnds,
  lacksText,
  type OwnDocument,
  withTextBeside,
} from './documentAsMeant.ts';
import { leftToDo } from './leftToDo.ts';
import { leftUndone } from './leftUndone.ts';
import { messageToPeople } from './messageToPeople.ts';
import { wasCorrected } from './modelRecord.ts';
import { meansOpenTask, ONLY_OPEN_TASK, type OpenTask } from './openTask.ts';
import { documentsAsSuch, offerCorrected, shelvesAsSuch } from './otherCalls.ts';
import { packEdits } from './packEdits.ts';
import { withoutUnprovenEnds } from './provenEnds.ts';
import { asPeopleRead, type SpokenRecords, withRecordIds } from './recordIds.ts';
import type { RecordNumbers } from './recordNumbers.ts';
import { assigneesOf, type WorkspaceRecords } from './records.ts';
import { type RecordText, stepsOf, withoutBlindEdits } from './recordTexts.ts';
import { type Conversation, type Reply, say } from './reply.ts';
import { askedApart, commentApart, oneByOne, withoutRepeats } from './separateCalls.ts';
import { heardBy, spokenRecords } from './spokenRecords.ts';
import { type PresentText, textLost, withPresentText } from './withPresentText.ts';

export interface ReadAnswer {
  /** What may be done, and what may be said beside it: nothing where the model's own words are not true. */
  reply: Reply;
  /** What the person has to say first. */
  question: string | null;
  /** What the model has to mend, in its own terms. */
  problems: string[];
  /** Nothing is wrong with the actions, but something was said that is in none of them. */
  isShort?: boolean;
  /** The model has sent something else than what became of it. */
  isCorrected: boolean;
}

/** What one request has told the model. */
export interface Told {
  offered: readonly ModelTool[];
  records: WorkspaceRecords;
  task: OpenTask | null;
  numbers: RecordNumbers;
  texts: Map<string, RecordText>;
  /** The file that the chat has made last, where the space doesn't hold it. */
  own: OwnDocument | null;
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
  const { offered, records, numbers } = told;
  const { text: said, timeZone } = conversation.asked;
  const once = withoutRepeats(calls, said);
  const spoken = spokenRecords(conversation, once, told);
  const withIds = (action: ProposedAction) =>
    withAmountSaid(withRecordIds(action, numbers, spoken), spoken.said, records.assets);
  const read = once
    .flatMap((call) => oneByOne(call, offered))
    .flatMap((call) => commentApart(call, offered))
    .flatMap((call) => askedApart(call, records))
    .map((call) => shelvesAsSuch(documentsAsSuch(call, numbers, records), numbers, records))
    .map((call) => offerCorrected(call, conversation.asked.history))
    .map(({ type, given }) => readModelAction(type, given, offered, { timeZone, said, withIds }));
  const sound = takeHints(read.flatMap(({ action, problems }) => (action && problems.length === 0 ? [action] : [])));
  const { text, ...filled } = withTextBeside(sound.actions, asPeopleRead(written, numbers, spoken), said);

  const problems = [...read.flatMap((call) => call.problems), ...sound.hints];
  const questions: (string | null)[] = [];
  let { actions } = filled;
  let isShort = false;
  let isCorrected = false;
  for (const check of CHECKS) {
    const checked = await check(actions, conversation, told, spoken);
    actions = checked.actions;
    questions.push(checked.question);
    problems.push(...checked.problems);
    isShort ||= checked.isShort ?? false;
    isCorrected ||= checked.isCorrected ?? false;
  }
  if (once.length < calls.length) problems.push(WRITTEN_TWICE);

  const honest = sanitizeAssistantReply(text, actions, 'auto', said);
  const isTrue = honest === text && !(actions.length === 0 && tellsOwnDeed(text, said));
  const message = actions.length === 0 ? messageToPeople({ text, calls: once }, isTrue, offered) : null;
  if (message) problems.push(message.problem);
  const question = [message?.question, ...questions, ...read.map((call) => call.question)].find(Boolean) ?? null;
  if (actions.length === 0 && (!text || !isTrue) && holdsList(conversation)) {
    return { reply: say(READS_LIST), question: null, problems, isCorrected };
  }
  if (once.length === 0 && offered.length > 0 && !message) problems.push(...leftUndone(said, text, isTrue, records));
  // Beside a file or a picture the client says itself what happens.
  const isOnlyMade = actions.length > 0 && !actions.some(isRecordingAction);
  // What stood beside calls that can't be carried out would promise them.
  const isPromise = actions.length === 0 && once.length > 0 && !text.includes('?');
  const shown = (isTrue && !isPromise) || (!isTrue && actions.length > 0 && !isOnlyMade) ? honest : '';
  return {
    reply: firstActions(shown, actions),
    question,
    problems,
    isShort: isShort && problems.length === 1,
    isCorrected,
  };
}

type Check = (
  actions: readonly ProposedAction[],
  conversation: Conversation,
  told: Told,
  spoken: SpokenRecords,
) => Promise<Checked> | Checked;

interface Checked extends CheckedActions {
  isShort?: boolean;
  isCorrected?: boolean;
}

/** What an answer goes through, each with what the one before has left. */
const CHECKS: readonly Check[] = [
  // Before anything is asked about what has been done.
  (actions, conversation) => leftToDo(conversation, actions),
  async (actions, conversation, { task, texts }, spoken) => {
    if (!task) {
      const steps = await stepsOf(conversation, actions, texts);
      const { hints: problems, ...meant } = asMeant(actions, heardBy(conversation, spoken, steps));
      const isCorrected = wasCorrected(actions, meant.actions);
      // One of the two is wrong, and it may be the check.
      return { ...meant, actions: isCorrected ? meant.actions.map(shownFirst) : meant.actions, problems, isCorrected };
    }
    const own = actions.filter((action) => meansOpenTask(action, task));
    return { actions: own, question: own.length < actions.length ? ONLY_OPEN_TASK : null, problems: [] };
  },
  (actions, { asked }, { records }) => filesAsEnds(actions, asked.text, records.tasks),
  async (actions, conversation, told) => {
    const { text } = conversation.asked;
    const { records, texts } = told;
    const edits = await filesAsEdits(actions, conversation, told);
    const informed = await withoutBlindEdits(conversation, edits, texts);
    const textOf = (id: string): PresentText | undefined => {
      const item = records.assets.find((asset) => asset.id === id);
      return texts.get(id) ?? (item && { name: item.name, held: { description: item.description } });
    };
    const whole = takeHints(informed.actions.map((action) => withPresentText(action, textOf, text)));
    const { actions: written, question } = editsAsFiles(whole.actions, told);
    return {
      actions: written,
      question: question ?? textLost(whole.actions, textOf),
      problems: [...informed.problems, ...whole.hints],
    };
  },
  (actions, { asked }) => {
    const written = actions.filter((action) => !lacksText(action, asked.text));
    const isWritten = written.length === actions.length;
    return { actions: written, question: isWritten ? null : WHAT_TO_WRITE, problems: isWritten ? [] : [WRITE_TEXT] };
  },
  (actions, conversation, { records }) => checkActions(conversation, actions, records),
  (actions, conversation, { records }) => withoutUnprovenEnds(conversation, actions, records.tasks),
  (actions, conversation) => leftToDo(conversation, actions),
  (actions, { access }, { records }) => {
    const stranger = access.gate.isTeam && findAssigneeQuestion(actions, assigneesOf(records.people, access));
    return { actions: [...actions], question: null, problems: stranger ? [stranger] : [] };
  },
];

const WHAT_TO_WRITE = 'О чём написать? Пришлите главное своими словами, и я составлю текст.';
const WRITE_TEXT =
  'GENERATE_DOCUMENT: отчёты приложение собирает само, а этому документу нужен готовый текст в content.';

/** Most movements run without a question, and goods would leave twice. */
const WRITTEN_TWICE = 'Один вызов повторён дважды. Напиши его один раз, с общим количеством, если имелись в виду оба.';

function firstActions(text: string, proposed: readonly ProposedAction[]): Reply {
  const actions = packEdits(proposed);
  if (actions.length <= PROPOSED_ACTIONS_MAX) return { text, actions };
  const rest = `Это первые ${PROPOSED_ACTIONS_MAX} действия из ${actions.length}. Напишите «дальше», и я подготовлю остальные.`;
  return { text: [text, rest].filter(Boolean).join('\n\n'), actions: actions.slice(0, PROPOSED_ACTIONS_MAX) };
}
