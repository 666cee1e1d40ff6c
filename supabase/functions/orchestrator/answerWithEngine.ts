/*
 * Answers a message by parsing it as an order, without asking a language model. Chat first settles
 * attached lists, bare files and discussion, and only then reads stock, tasks and people to parse
 * against; beside a card the text is parsed against the one open task. An order that was
 * understood goes through checkedReply, which shows the proposed actions only if all of them pass
 * checkActions. Otherwise the person gets a question, a reason or a ready-made text, and in chat
 * possibly examples of orders.
 */
import { CARD_ACTION_TYPES, PROPOSED_ACTIONS_MAX } from '../../../src/assistant/engine/actions/actionTypes.ts';
import { checkActionAllowed } from '../../../src/assistant/engine/actions/gate.ts';
import { joinSteps } from '../../../src/assistant/engine/actions/prepareReply.ts';
import { orderExamples } from '../../../src/assistant/engine/advice/orderExamples.ts';
import type { ProposedAction } from '../../../src/assistant/engine/orchestrator/requestTypes.ts';
import { WITHOUT_MODEL } from '../../../src/assistant/engine/orchestrator/withoutModel.ts';
import { readInConversation } from '../../../src/assistant/engine/parser/conversation.ts';
import type { IntentResult } from '../../../src/assistant/engine/parser/intentTypes.ts';
import { parseLocalIntent } from '../../../src/assistant/engine/parser/parseLocalIntent.ts';
import { replyToTalk } from '../../../src/assistant/engine/requests/smallTalk.ts';
import { inRussian } from '../../../src/core/i18n/language.ts';
import { parseBookCurrency } from '../../../src/core/money/currencies.ts';
import { workFor } from '../_shared/backend.ts';
import { emptyListReport, holdsList, READS_LIST } from './attachedList.ts';
import { parseCardEdit } from './cardEdit.ts';
import { checkActions } from './checkActions.ts';
import { meansOpenTask, ONLY_OPEN_TASK, readOpenTask } from './openTask.ts';
import { assigneesOf, readPeople, readStock, readTasks, type Stock } from './records.ts';
import { type Conversation, type Reply, say } from './reply.ts';

/** The assistant without a language model: direct orders in Russian, read as on a device without a network. */
export function answerWithEngine(conversation: Conversation): Promise<Reply> {
  return conversation.asked.purpose === 'card' ? answerBesideTask(conversation) : answerInChat(conversation);
}

async function answerInChat(conversation: Conversation): Promise<Reply> {
  const { caller, asked, access } = conversation;
  const courtesy = replyToTalk(asked.text);
  if (holdsList(conversation)) return say(READS_LIST);
  // False without attachments. Lists that gave no items get their own report; beside other files
  // emptyListReport is null and the general text about files stands in. With a text to parse, the
  // value waits for help below.
  const files = asked.attachments.length > 0 && say(emptyListReport(conversation) ?? WITHOUT_MODEL.files);
  if (files && !asked.text) return files;
  if (asked.discuss || !asked.text) return say(courtesy ?? WITHOUT_MODEL.talk);
  const [stock, tasks, people] = await Promise.all([
    readStock(conversation),
    readTasks(conversation),
    readPeople(conversation),
  ]);
  const known = {
    ...stock,
    tasks,
    people: people.map(({ full_name }) => full_name),
    assignees: assigneesOf(people, access),
    workspaceId: access.workspace.id,
    // Null stands for an allowed action, but also for a refusal that has no text. checkActions
    // asks the same gate again, so a refused action is dropped there in either case.
    refusalOf: (action: Pick<ProposedAction, 'type' | 'payload'>) =>
      checkActionAllowed(action, access.gate)?.user_message ?? null,
    speakerId: conversation.caller.user.id,
    now: asked.saidAt,
    timeZone: asked.timeZone,
    currency: parseBookCurrency(access.workspace.currency),
  };
  // What the conversation supplies is spread last, so it wins over a field of the same name in
  // known.
  const readOrder = (order: string, before: object) => parseLocalIntent(order, { ...known, ...before });
  const read = await workFor(caller, () => inRussian(() => readInConversation(asked.text, asked.history, readOrder)));
  // Runs when nothing was read, or when actions were dropped without a question to ask. The reply
  // about files comes first, then courtesy, then examples, and the general text only when there
  // are none.
  const help = async () => {
    if (files) return files;
    const examples = await workFor(caller, () =>
      orderExamples(asked.text, known, (action) => checkActionAllowed(action, access.gate) === null),
    );
    // No word joins them: the sentence before them is shown in the user's language.
    const named = examples.map((example) => `\n• «${example}»`).join('');
    return say(courtesy ?? (named ? WITHOUT_MODEL.chat + named : WITHOUT_MODEL.talk));
  };
  return read ? checkedReply(conversation, read, stock, help) : help();
}

async function answerBesideTask(conversation: Conversation): Promise<Reply> {
  const { caller, asked, access } = conversation;
  // Without the right to edit, the task stays null, so nothing is parsed and the reply is talk.
  const task = access.gate.canEdit ? await readOpenTask(conversation) : null;
  const courtesy = replyToTalk(asked.text) ?? (task ? WITHOUT_MODEL.card : WITHOUT_MODEL.talk);
  const talk = say(asked.attachments.length > 0 ? WITHOUT_MODEL.files : courtesy);
  const known = {
    now: asked.saidAt,
    timeZone: asked.timeZone,
    assignees: task ? assigneesOf(await readPeople(conversation), access) : [],
  };
  const read =
    task &&
    (await workFor(caller, () =>
      readInConversation(asked.text, asked.history, (order, before) =>
        parseCardEdit(order, task, access.workspace.id, { ...known, ...before }),
      ),
    ));
  // A null read makes the optional chain undefined, which also ends here. A read with an empty
  // list of actions passes both tests, and checkedReply then says its text.
  if (!task || !read?.actions.every(({ type }) => CARD_ACTION_TYPES.has(type))) return talk;
  if (!read.actions.every((action) => meansOpenTask(action, task))) return say(ONLY_OPEN_TASK);
  // With no stock and no tasks to search, a question about an unknown record cannot suggest
  // similar names.
  return checkedReply(conversation, read, { assets: [], sections: [], events: [] }, () => talk);
}

/** What is left of a parse. Its text speaks of its actions, so it goes when one of them does. */
async function checkedReply(
  conversation: Conversation,
  { say: text, actions }: IntentResult,
  stock: Stock,
  help: () => Reply | Promise<Reply>,
): Promise<Reply> {
  if (actions.length === 0) return say(text);
  if (actions.length > PROPOSED_ACTIONS_MAX) {
    return say(
      `За один ответ я могу подготовить не больше 4 действий, а здесь их ${actions.length}. Пришлите поручение частями.`,
    );
  }
  const checked = await checkActions(conversation, actions, stock);
  // Equal counts mean that nothing was dropped. If one of three actions is refused, 2 differs from
  // 3, and the remaining two are withheld together with the text.
  if (checked.actions.length === actions.length) return { text, actions: joinSteps(checked.actions) };
  return checked.question ? say(checked.question) : help();
}
