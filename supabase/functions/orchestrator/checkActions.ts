import { needsConfirmation, toConfirm } from '../../../src/assistant/engine/actions/confirmation.ts';
import { checkActionAllowed } from '../../../src/assistant/engine/actions/gate.ts';
import { type NamedRecord, namedRecords } from '../../../src/assistant/engine/actions/namedRecords.ts';
import { bindNewRecords, togetherIn, withNewItems } from '../../../src/assistant/engine/actions/prepareReply.ts';
import type { RecordKind } from '../../../src/assistant/engine/actions/table/actionSpec.ts';
import { withKnownRoute } from '../../../src/assistant/engine/drafts/movementRoute.ts';
import { recordsHeard } from '../../../src/assistant/engine/orchestrator/heard.ts';
import type { Fault } from '../../../src/assistant/engine/orchestrator/readCall.ts';
import type { ActionPayload, ProposedAction } from '../../../src/assistant/engine/orchestrator/requestTypes.ts';
import { objectAndClient } from '../../../src/assistant/engine/parser/tasks/objectAndClient.ts';
import { isProblemAction, isTaskActionOnProblemText } from '../../../src/assistant/engine/requests/problems.ts';
import { UUID_PATTERN } from '../../../src/core/records/ids.ts';
import { normalizeTaskStatus } from '../../../src/core/tasks/taskVocabulary.ts';
import { trimText } from '../../../src/core/text/normalizeText.ts';
import { checkEventRoute } from '../../../src/core/warehouse/eventRoute.ts';
import { isCancelledInventoryEvent } from '../../../src/core/warehouse/stockVocabulary.ts';
import { keyOf, missingRecords } from './missingRecords.ts';
import { type KnownRecords, withRecordNames } from './recordNames.ts';
import type { TaskRow } from './records.ts';
import type { Conversation } from './reply.ts';

export interface CheckedActions {
  actions: ProposedAction[];
  /** What the person is told about actions that were dropped: a question, or the reason. */
  question: string | null;
  /** What a language model can mend in a second answer. */
  faults: Fault[];
}

/**
 * What of a proposal may reach the person, whoever made it. Nothing here protects the data: the person's application
 * writes with the person's own rights. But a proposal that must fail, or that means another record than the person
 * does, is not shown at all.
 */
export async function checkActions(
  conversation: Conversation,
  proposed: readonly ProposedAction[],
  stock: KnownRecords,
): Promise<CheckedActions> {
  const { access, asked } = conversation;
  const bound = bindNewRecords(proposed);
  const newTasks = bound.filter(({ payload }) => payload.task_id).map(({ payload }) => asTaskRow(payload));
  const known = { ...withNewItems(stock, bound), tasks: [...(stock.tasks ?? []), ...newTasks] };
  const wanted = bound
    .filter((action) => !isProblemAction(action))
    // A task may follow from what is broken, once the person agrees.
    .map((action) => (isTaskActionOnProblemText(asked.text, action) ? toConfirm(action) : action))
    .map((action) => inPlainForm(proposed.length === 1 ? withPlace(action, asked.text) : action, known));
  const named = wanted.flatMap(namedRecords).filter(({ id }) => !newTasks.some((task) => task.id === id));
  const missing = await missingRecords(conversation, named, known);

  const checked: CheckedActions = { actions: [], question: null, faults: [] };
  const fit: ProposedAction[] = [];
  for (const action of wanted) {
    const refusal = checkActionAllowed(action, access.gate);
    const unknown = namedRecords(action).filter((record) => missing.has(keyOf(record)));
    const route = isMovement(action) ? checkEventRoute(action.payload) : null;
    if (refusal) checked.question ??= refusal.user_message ?? null;
    else if (unknown.length > 0) {
      checked.faults.push(
        ...unknown.map(({ id, kind }) => ({
          check: 'id',
          told: [
            `${action.type}: записи «${id}» нет`,
            ...likely(kind, asked.text, stock).map((one) => `есть ${one.id} «${one.name}»`),
          ].join(', '),
        })),
      );
      checked.question ??= whichRecord(unknown[0], asked.text, stock);
    } else if (route) checked.question ??= route;
    else fit.push(action);
  }
  // A new item that only a refused movement needs would stand there empty.
  checked.actions = togetherIn(wanted)
    .filter((group) => group.every((action) => fit.includes(action)))
    .flat();
  return checked;
}

/** A task that the reply makes, as its other actions speak of it. */
const asTaskRow = ({ task_id, title, assignee_name = null }: ActionPayload) =>
  ({ id: task_id, title, assignee_name }) as TaskRow;

/** Where and for whom a new task is done, if the words speak of nothing else: the card shows it. */
const withPlace = (action: ProposedAction, text: string): ProposedAction =>
  action.type === 'CREATE_TASK_DRAFT'
    ? { ...action, payload: { ...objectAndClient(text), ...action.payload } }
    : action;

const SHOWN = 4;

/** The records that the words may mean. */
function likely(kind: RecordKind, text: string, { tasks = [], assets }: KnownRecords): { id: string; name: string }[] {
  const titled = tasks.map(({ id, title }) => ({ id, name: title }));
  return recordsHeard(kind === 'tasks' ? titled : kind === 'assets' ? assets : [], text).slice(0, SHOWN);
}

/** The question which record is meant. One that the model calls by a name is missing under that name. */
function whichRecord({ kind, id }: NamedRecord, text: string, stock: KnownRecords): string {
  const isName = /\p{L}{3}/u.test(id) && !UUID_PATTERN.test(id);
  const names = likely(kind, isName ? id : text, stock).map(({ name }) => `«${name}»`);
  const question =
    names.length > 0
      ? `${kind === 'tasks' ? 'Какая задача' : 'Какая позиция'}: ${names.join(', ')}?`
      : 'О какой записи речь? Назовите её.';
  return isName ? `«${id}» я не нашла. ${question}` : question;
}

const isMovement = ({ type }: ProposedAction): boolean => type === 'CREATE_INVENTORY_EVENT_DRAFT';

function inPlainForm(action: ProposedAction, stock: KnownRecords): ProposedAction {
  let { type, payload } = action;
  if (type === 'UPDATE_INVENTORY_EVENT_DRAFT' && isCancelledInventoryEvent(payload)) {
    type = 'DELETE_INVENTORY_EVENT_DRAFT';
    payload = { id: payload.id };
  } else if (type === 'CREATE_INVENTORY_EVENT_DRAFT') {
    payload = withKnownRoute(payload, stock);
  } else if (type === 'CREATE_TASK_DRAFT' && payload.asset_id && payload.quantity) {
    payload = routeOfMaterial(payload, trimText(payload.assignee_name ?? payload.title), stock);
  } else if (type === 'UPDATE_TASK_RESOURCES' && Array.isArray(payload.items)) {
    const task = stock.tasks?.find(({ id }) => id === payload.id);
    const receiver = task?.assignee_name ?? task?.title;
    payload = { ...payload, items: payload.items.map((material) => withItsPlaces(material, receiver, stock)) };
  } else if (type === 'PROPOSE_STATUS_CHANGE') {
    const status = trimText(payload.proposed_status);
    payload = { ...payload, id: payload.entity_id, proposed_status: normalizeTaskStatus(status) ?? status };
  }
  payload = withRecordNames({ type, payload }, stock);
  const { confidence, shown_first } = action;
  const requires_human_confirmation = needsConfirmation({ type, payload, shown_first });
  return { type, payload, shown_first, confidence, requires_human_confirmation };
}

/**
 * What a task needs leaves its shelf for whoever does it, unless its action says otherwise. Without places, or without the
 * reason of a write-off, the task could never close.
 */
function routeOfMaterial(movement: ActionPayload, receiver: string | undefined, stock: KnownRecords): ActionPayload {
  const routed = withKnownRoute({ event_type: 'issued', ...movement }, stock);
  if (routed.event_type === 'written_off') return { reason: 'Расход', ...routed };
  return { ...routed, target_location: trimText(routed.target_location) || receiver };
}

/** The same for a line of a list of materials. */
function withItsPlaces(material: ActionPayload, receiver: string | undefined, stock: KnownRecords): ActionPayload {
  const { asset_id, op = 'issued', source, target } = material;
  const movement = { asset_id, event_type: op, source_location: source, target_location: target };
  const { source_location, target_location, reason } = routeOfMaterial(movement, receiver, stock);
  return { ...material, source: source_location, target: target_location, ...(reason ? { reason } : {}) };
}
