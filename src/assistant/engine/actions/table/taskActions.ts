/*
 * Describes what the assistant can do with tasks: create, edit, assign, plan materials, comment,
 * change the status and delete. Creating and editing share one set of fields, and editing
 * redefines those that add to what is there. Offline work is offered only for creating a task and
 * for edits that `changesOnlyTheRow` accepts, and no row allows it in a team. Most rows let the
 * executor report the outcome itself, so their phrases here can stay general.
 */
import type { ActionType } from '../../../../core/records/actionTypes.ts';
import { RESOURCE_OPS } from '../../../../core/tasks/materials/resourceLine.ts';
import { TASK_PRIORITIES, TASK_STATUSES } from '../../../../core/tasks/taskVocabulary.ts';
import { trimText } from '../../../../core/text/normalizeText.ts';
import { ASSET_STATUSES } from '../../../../core/warehouse/stockVocabulary.ts';
import { flag, list, number, oneOf, record, text } from '../../orchestrator/fieldSchema.ts';
import type { ActionPayload } from '../../orchestrator/requestTypes.ts';
import { firstText } from '../firstText.ts';
import { type ActionSpec, ANY_ACTION, BY_TITLE, clearable, ID, MODE, PASSAGES, TITLE_MATCH } from './actionSpec.ts';

/**
 * Only `text` is required, so a new step can come without `done`. In an edit, an entry can also
 * stand for an existing step whose `done` changes.
 */
const STEP = record({ text: text(), done: flag() }, ['text']);

/**
 * The meaning here is that of a new task, where each value is complete. `UPDATE_TASK_DRAFT`
 * spreads these fields and then overrides `due_date`, `description`, `depends_on` and `checklist`,
 * so a field added here is offered for edits too, with the same hint unless it is overridden
 * there. `status` is absent on purpose of the schema: only an edit offers it.
 */
const TASK_FIELDS = {
  title: text(),
  description: text(),
  priority: oneOf(TASK_PRIORITIES),
  due_date: text('ГГГГ-ММ-ДД или ГГГГ-ММ-ДДTчч:мм'),
  assignee_name: text('имя и фамилия, несколько через запятую'),
  estimated_hours: number('от 0 до 168', { minimum: 0 }),
  checklist: list(STEP),
  repeat_rule: record({
    frequency: oneOf(['daily', 'weekly', 'monthly']),
    interval: { type: 'integer', minimum: 1 },
    until: text('ГГГГ-ММ-ДД'),
  }),
  depends_on: list(text(), 'номера задач, которые идут раньше'),
  object_context: text('объект или адрес'),
  client_context: text('клиент или контакт'),
};

/**
 * For the actions on one existing task. They pair it with `BY_TITLE` in `needs`, so either of the
 * two fields is enough.
 */
const TASK_REF = { id: ID, title_match: TITLE_MATCH };

/**
 * The test is whether the key is there, not what it holds: even an empty `description` sends the
 * edit to the server. An edit with an `id` and `due_date` can be done offline; adding
 * `assignee_name`, setting `status` to `done` or naming the task only by `title_match` rules that
 * out. The two fields with an underscore aren't offered to the model in this table.
 */
const NEEDS_SERVER = [
  ...['assignee_name', 'description', 'replace', '_adds_steps', '_adds_to_list'],
  ...['object_context', 'client_context'],
];

/** Assignees, the texts that are there and the proof for a finished task are read from the server. */
const changesOnlyTheRow = ({ id, ...changes }: ActionPayload): boolean =>
  Boolean(id) && !(NEEDS_SERVER.some((field) => field in changes) || changes.status === 'done');

/**
 * `idOf` is null in three rows for different reasons: a new task has no id yet, a status change
 * names its record by `entity_type` and `entity_id`, and deletion takes a list in `ids`. The key
 * `CREATE_TASK_DRAFT` is also compared by name in `sanitizeAssistantReply`, which then speaks of a
 * task instead of the records in general.
 */
export const TASK_ACTIONS = {
  CREATE_TASK_DRAFT: {
    tool: 'task.create',
    idOf: null,
    runs: 'create',
    changesRecords: true,
    leavesRecord: true,
    offline: true,
    offlineInTeam: false,
    tellsItself: true,
    // A missing title still gives a complete phrase, «задача «без названия»».
    describe: ({ title }) => `задача «${trimText(title) || 'без названия'}»`,
    done: 'created',
    progress: ({ title }) => `Завожу задачу «${trimText(title)}»…`,
    schema: {
      purpose: 'Поставить новую задачу. К ней можно сразу назначить один материал.',
      fields: {
        ...TASK_FIELDS,
        asset_name: text(),
        asset_id: text(),
        quantity: number(),
        event_type: oneOf(RESOURCE_OPS),
        source_location: text(),
        target_location: text(),
        reason: text(),
      },
      needs: [['title']],
    },
  },
  UPDATE_TASK_DRAFT: {
    tool: 'task.update',
    idOf: 'tasks',
    runs: 'update',
    changesRecords: true,
    offline: changesOnlyTheRow,
    offlineInTeam: false,
    isOnCard: true,
    tellsItself: true,
    // `title` stands last because in an edit it is the new title; the others name the task as it
    // was. `current_title` and `old_title` aren't in the schema below, so the model isn't offered
    // them.
    describe: (payload) =>
      `задача «${firstText(payload, 'title_match', 'current_title', 'old_title', 'title') || 'указанная'}»`,
    done: 'updated',
    schema: {
      purpose: 'Изменить задачу.',
      fields: {
        ...TASK_REF,
        ...TASK_FIELDS,
        due_date: text('новый день ГГГГ-ММ-ДД, новое время чч:мм или ГГГГ-ММ-ДДTчч:мм: чего нет, то останется'),
        description: text('что дописать к описанию'),
        depends_on: list(text(), 'номера задач, которые тоже идут раньше'),
        checklist: list(STEP, 'новые пункты, и те, у которых меняется done; остальные останутся'),
        replace: PASSAGES,
        status: oneOf(TASK_STATUSES),
        clear: clearable(
          ...['due_date', 'assignee_name', 'description', 'checklist', 'repeat_rule', 'depends_on', 'estimated_hours'],
        ),
      },
      needs: [BY_TITLE],
    },
  },
  PROPOSE_STATUS_CHANGE: {
    tool: 'task.status',
    idOf: null,
    runs: 'update',
    changesRecords: true,
    offline: false,
    offlineInTeam: false,
    isOnCard: true,
    tellsItself: true,
    // Says «задачи» for either `entity_type`, and the payload has only an id, so no name can be
    // shown.
    describe: () => 'статус задачи',
    done: 'done',
    schema: {
      purpose: 'Сменить состояние задачи или позиции склада.',
      fields: {
        entity_type: oneOf(['task', 'asset']),
        entity_id: text(),
        proposed_status: oneOf([...TASK_STATUSES, ...ASSET_STATUSES], `для задачи ${TASK_STATUSES.join(', ')}`),
      },
      needs: [['entity_type'], ['entity_id'], ['proposed_status']],
    },
  },
  UPDATE_TASK_ASSIGNEES: {
    tool: 'task.assign',
    idOf: 'tasks',
    runs: 'update',
    changesRecords: true,
    offline: false,
    offlineInTeam: false,
    isAnnounced: true,
    tellsItself: true,
    describe: ANY_ACTION,
    done: 'updated',
    schema: {
      purpose: 'Добавить к задаче людей, убрать их или заменить.',
      fields: {
        ...TASK_REF,
        assignee_ids: list(text()),
        assignee_names: text('имена и фамилии через запятую'),
        mode: MODE,
      },
      needs: [BY_TITLE, ['assignee_ids', 'assignee_names']],
    },
  },
  UPDATE_TASK_RESOURCES: {
    tool: 'task.resources',
    idOf: 'tasks',
    runs: 'update',
    changesRecords: true,
    offline: false,
    offlineInTeam: false,
    isAnnounced: true,
    tellsItself: true,
    describe: ANY_ACTION,
    done: 'updated',
    schema: {
      purpose: 'Добавить материалы задачи, убрать их или заменить.',
      fields: {
        ...TASK_REF,
        items: list(
          record({
            asset_id: text(),
            asset_name: text(),
            quantity: number(),
            op: oneOf(RESOURCE_OPS),
            source: text(),
            target: text(),
          }),
        ),
        mode: oneOf(['add', 'remove', 'replace'], 'replace — items вместо всех прежних'),
      },
      needs: [BY_TITLE, ['items']],
    },
  },
  ADD_TASK_COMMENT: {
    tool: 'task.comment',
    idOf: 'tasks',
    runs: 'update',
    changesRecords: true,
    offline: false,
    offlineInTeam: false,
    isAnnounced: true,
    tellsItself: true,
    describe: ANY_ACTION,
    done: 'done',
    schema: {
      purpose: 'Написать под задачей: комментарий, итог, решение.',
      fields: { ...TASK_REF, content: text() },
      needs: [BY_TITLE, ['content']],
    },
  },
  ARCHIVE_TASKS_BATCH: {
    tool: 'task.delete',
    idOf: null,
    runs: 'update',
    changesRecords: true,
    offline: false,
    offlineInTeam: false,
    // The payload carries ids or `all` but no titles, so the phrase can't name the tasks. Both
    // fields stand in one group of `needs`: a list of ids is enough without `all`, and `all`
    // without a list.
    describe: () => 'архивация задач',
    done: 'done',
    progress: () => 'Удаляю задачи…',
    schema: {
      purpose: 'Удалить названные задачи. all — только если человек просит удалить все до одной.',
      fields: { ids: list(text()), all: flag() },
      needs: [['ids', 'all']],
    },
  },
} satisfies Partial<Record<ActionType, ActionSpec>>;
