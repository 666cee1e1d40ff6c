import { RESOURCE_OPS } from '../../../../core/tasks/materials/resourceLine.ts';
import { TASK_PRIORITIES, TASK_STATUSES } from '../../../../core/tasks/taskVocabulary.ts';
import { trimText } from '../../../../core/text/normalizeText.ts';
import { ASSET_STATUSES } from '../../../../core/warehouse/stockVocabulary.ts';
import { flag, list, number, oneOf, record, text } from '../../orchestrator/fieldSchema.ts';
import type { ActionPayload } from '../../orchestrator/requestTypes.ts';
import type { ActionType } from '../actionTypes.ts';
import { firstText } from '../firstText.ts';
import { type ActionSpec, ANY_ACTION, BY_TITLE, clearable, ID, MODE, TITLE_MATCH } from './actionSpec.ts';

const TASK_FIELDS = {
  title: text(),
  description: text(),
  priority: oneOf(TASK_PRIORITIES),
  due_date: text('YYYY-MM-DD or ISO time'),
  assignee_name: text('full names, several with commas'),
  estimated_hours: number('more than 0', { minimum: 0, maximum: 168 }),
  checklist: list(record({ text: text('', { maxLength: 500 }), done: flag() }, ['text']), 100),
  repeat_rule: record({
    frequency: oneOf(['daily', 'weekly', 'monthly']),
    interval: { type: 'integer', minimum: 1, maximum: 365 },
    until: text('YYYY-MM-DD'),
  }),
  depends_on: list(text(), 100, 'ids of tasks that come first'),
};

const TASK_REF = { id: ID, title_match: TITLE_MATCH };

/** Assignees, the stored description and the proof for a finished task are read from the server. */
const changesOnlyTheRow = ({ id, ...changes }: ActionPayload): boolean =>
  Boolean(id) && !('assignee_name' in changes || 'description' in changes || changes.status === 'done');

export const TASK_ACTIONS = {
  CREATE_TASK_DRAFT: {
    tool: 'task.create',
    runs: 'create',
    changesRecords: true,
    offline: true,
    offlineInTeam: false,
    tellsItself: true,
    describe: ({ title }) => `задача «${trimText(title) || 'без названия'}»`,
    done: 'created',
    progress: ({ title }) => `Завожу задачу «${trimText(title)}»…`,
    schema: {
      description: 'Creates a task, with at most one planned stock line.',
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
    runs: 'update',
    changesRecords: true,
    offline: changesOnlyTheRow,
    offlineInTeam: false,
    isOnCard: true,
    tellsItself: true,
    describe: (payload) =>
      `задача «${firstText(payload, 'title_match', 'current_title', 'old_title', 'title') || 'указанная'}»`,
    done: 'updated',
    schema: {
      description: 'Changes fields of an existing task.',
      fields: {
        ...TASK_REF,
        ...TASK_FIELDS,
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
    runs: 'update',
    changesRecords: true,
    offline: false,
    offlineInTeam: false,
    isOnCard: true,
    tellsItself: true,
    describe: () => 'статус задачи',
    done: 'done',
    schema: {
      description: 'Sets the status of a task or a stock item.',
      fields: {
        entity_type: oneOf(['task', 'asset']),
        entity_id: text(),
        proposed_status: oneOf([...TASK_STATUSES, ...ASSET_STATUSES], `task: ${TASK_STATUSES.join(', ')}`),
      },
      needs: [['entity_type'], ['entity_id'], ['proposed_status']],
    },
  },
  UPDATE_TASK_ASSIGNEES: {
    tool: 'task.assign',
    runs: 'update',
    changesRecords: true,
    offline: false,
    offlineInTeam: false,
    isAnnounced: true,
    tellsItself: true,
    describe: ANY_ACTION,
    done: 'updated',
    schema: {
      description: 'Adds, removes or replaces the people of a task.',
      fields: {
        ...TASK_REF,
        assignee_ids: list(text(), 100),
        assignee_names: text('full names with commas'),
        mode: MODE,
      },
      needs: [BY_TITLE, ['assignee_ids', 'assignee_names']],
    },
  },
  UPDATE_TASK_RESOURCES: {
    tool: 'task.resources',
    runs: 'update',
    changesRecords: true,
    offline: false,
    offlineInTeam: false,
    isAnnounced: true,
    tellsItself: true,
    describe: ANY_ACTION,
    done: 'updated',
    schema: {
      description: 'Adds, removes or replaces the planned stock lines of a task.',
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
          50,
        ),
        mode: MODE,
      },
      needs: [BY_TITLE, ['items']],
    },
  },
  ADD_TASK_COMMENT: {
    tool: 'task.comment',
    runs: 'update',
    changesRecords: true,
    offline: false,
    offlineInTeam: false,
    isAnnounced: true,
    tellsItself: true,
    describe: ANY_ACTION,
    done: 'done',
    schema: {
      description: 'Writes a comment under a task.',
      fields: { ...TASK_REF, content: text('', { maxLength: 10_000 }) },
      needs: [BY_TITLE, ['content']],
    },
  },
  ARCHIVE_TASKS_BATCH: {
    tool: 'task.delete',
    runs: 'update',
    changesRecords: true,
    offline: false,
    offlineInTeam: false,
    describe: () => 'архивация задач',
    done: 'done',
    progress: () => 'Удаляю задачи…',
    schema: {
      description: 'Deletes the named tasks, or all of the workspace.',
      fields: { ids: list(text(), 200), all: flag() },
      needs: [['ids', 'all']],
    },
  },
} satisfies Partial<Record<ActionType, ActionSpec>>;
