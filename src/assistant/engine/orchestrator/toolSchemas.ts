/*
 * Describes, for each action type, what a language model may propose: a sentence on its purpose,
 * the fields it takes and the groups of fields it cannot do without. All of it is plain data,
 * built when the module loads. Shared fields and field sets come first and are reused or spread
 * into the entries of TOOL_SCHEMAS, so a change to one reaches each action that uses it. Statuses,
 * units, priorities and event types come from the core vocabularies, so the choices offered follow
 * those lists. The closing satisfies makes the compiler reject an action type without an entry.
 */
import { RESOURCE_OPS } from '../../../core/tasks/materials/resourceLine.ts';
import { TASK_PRIORITIES, TASK_STATUSES } from '../../../core/tasks/taskVocabulary.ts';
import { ASSET_STATUSES, UNITS, WRITABLE_EVENT_TYPES } from '../../../core/warehouse/stockVocabulary.ts';
import type { ActionType } from '../actions/actionTypes.ts';
import { QUERY_SECTIONS } from '../actions/gate.ts';
import { type FieldSchema, flag, list, number, oneOf, record, text } from './fieldSchema.ts';

/**
 * One entry of the table. The compiler does not tie needs to fields, as both work with plain
 * strings: a group may name a field that does not exist and still compile, so rename a field in
 * both places.
 */
export interface ToolSchema {
  /** For the language model: what the action is for. */
  description: string;
  /**
   * Keyed by the name under which the model must send the value. A field that no group in needs
   * mentions is optional, such as mode in UPDATE_TASK_ASSIGNEES.
   */
  fields: Record<string, FieldSchema>;
  /** Of each group at least one field must be there: a record is named by its id or by a name that fits one record. */
  needs: readonly (readonly string[])[];
}

/**
 * One object stands for the id in many entries, so it must not be altered in place for the sake of
 * a single action. Such an action needs a text() of its own.
 */
const ID = text('id of the record');
/**
 * Looks a record up by its present title, while the field title holds the new one: renaming
 * «Забор» to «Ворота» takes title_match «Забор» and title «Ворота».
 */
const TITLE_MATCH = text('title of the existing record, when its id is not known');
/**
 * The same for stock items and sections, which have a name instead of a title: name_match looks
 * up, name renames.
 */
const NAME_MATCH = text('name of the existing record, when its id is not known');
/**
 * Tells the model that an empty text is an order and not a gap: leaving due_date out says nothing
 * about the date, sending it empty asks for its removal.
 */
const CLEARS = 'an empty text clears the field';
/**
 * Shared by the assignees and resources of a task and by the tabs of a team member. No group in
 * needs asks for it, so a call that fulfils its schema may still come without a mode.
 */
const MODE = oneOf(['add', 'remove', 'replace']);
/**
 * The tabs that visible_tabs can name. The 4 written there equals the length of this list, so a
 * further section means changing both. OPEN_APP_VIEW keeps a longer list of its own.
 */
const SECTIONS = ['tasks', 'resources', 'documents', 'analytics'];

/**
 * Common to creating and changing a task. CREATE_TASK_DRAFT requires title; in UPDATE_TASK_DRAFT
 * it is optional and means the new title. Only the update adds status, so a new task is offered no
 * such field. A checklist line must have its text, but done may be left out, and interval has to
 * be a whole number from 1 to 365.
 */
const TASK_FIELDS = {
  title: text(),
  description: text(),
  priority: oneOf(TASK_PRIORITIES),
  due_date: text(`YYYY-MM-DD or ISO time; ${CLEARS}`),
  assignee_name: text(`full names, several with commas; ${CLEARS}`),
  estimated_hours: number('more than 0', { minimum: 0, maximum: 168 }),
  checklist: list(record({ text: text('', { maxLength: 500 }), done: flag() }, ['text']), 100),
  repeat_rule: record({
    frequency: oneOf(['daily', 'weekly', 'monthly']),
    interval: { type: 'integer', minimum: 1, maximum: 365 },
    until: text('YYYY-MM-DD'),
  }),
  depends_on: list(text(), 100, 'ids of tasks that come first'),
};

/**
 * Common to creating an item and to editing one or many. Goods, money accounts and debts are all
 * assets here, told apart by category. The quantity is the balance itself, not a change of it:
 * when 3 of 10 pieces leave the shelf, that is a movement with quantity_change 3, not an edit with
 * quantity 7.
 */
const ASSET_FIELDS = {
  name: text(),
  category: text('"Касса" for a money account, "Обязательство" for a debt'),
  quantity: number('money: the amount as the user said it, its currency in unit', { minimum: 0 }),
  unit: text(`${UNITS.join(', ')}; a currency for money`),
  status: oneOf(ASSET_STATUSES),
  description: text(),
  serial_number: text(),
  serial_numbers: list(text(), 10),
  section_id: text(CLEARS),
  section_name: text('name of an existing section'),
};
/**
 * Offered where an item is created or a movement is recorded. ASSET_EDIT leaves it out, so an edit
 * has no field for the kind.
 */
const ASSET_KIND = oneOf(['cash', 'debt'], 'money only');
/**
 * Serves as the fields of UPDATE_ASSET_DRAFT and as the shape of one line in UPDATE_ASSETS_BATCH.
 * In the batch, needs speaks only of items or move_zero_stock as a whole, not of what a single
 * line must hold. The flag create_if_missing exists there twice, in each line and once for the
 * whole batch.
 */
const ASSET_EDIT = {
  id: ID,
  name_match: NAME_MATCH,
  ...ASSET_FIELDS,
  create_if_missing: flag(),
};

/**
 * Common to recording a movement and correcting one. The number carries no sign, as event_type
 * gives the direction: 5 pieces handed out are issued with quantity_change 5, not -5. The type
 * also decides which places matter: received has only a target, written_off only a source,
 * transferred both. Recording requires the type, the quantity and an item; a correction requires
 * only the id of the movement.
 */
const MOVEMENT_FIELDS = {
  event_type: oneOf(WRITABLE_EVENT_TYPES),
  quantity_change: number('always positive', { minimum: 0 }),
  asset_id: text(),
  asset_name: text(),
  source_location: text('where the goods leave; for issued, consumed, transferred and written_off'),
  target_location: text('where they go; for received, issued, consumed and transferred'),
  note: text('for written_off the reason; for money "[Статья: …] [Контрагент: …] …", never "[Перевод]"'),
};

/**
 * Shape of one document change, alone or as a line of UPDATE_DOCUMENTS_BATCH. Only the batch adds
 * archive, so even a single document goes to the trash as a batch of one.
 */
const DOCUMENT_EDIT = {
  id: ID,
  title_match: TITLE_MATCH,
  title: text(),
  subtitle: text(),
  content: text(),
  format: text(),
  parent_id: text('folder; an empty text is the top'),
  parent_title: text('name of the folder'),
};

/**
 * A single group of needs, so either field is enough; written as two groups, both would be
 * required. In ADD_TASK_COMMENT a second group stands beside it, so a call there needs id or
 * title_match, and content as well.
 */
const BY_TITLE = ['id', 'title_match'];
/**
 * The counterpart for stock items and sections, whose lookup field is name_match.
 */
const BY_NAME = ['id', 'name_match'];
/**
 * Spread into the four actions that change or comment on one task, each with BY_TITLE in its
 * needs. PROPOSE_STATUS_CHANGE takes entity_id instead and has no title to fall back on, so the id
 * must be known there.
 */
const TASK_REF = { id: ID, title_match: TITLE_MATCH };

/** What the language model may propose, by action type. */
export const TOOL_SCHEMAS: Readonly<Record<string, ToolSchema>> = {
  QUERY_WORKSPACE: {
    description: 'Counts, lists or sums records. Ask this for every number: never answer one from memory.',
    fields: {
      entity: oneOf(Object.keys(QUERY_SECTIONS)),
      operation: oneOf(['count', 'list', 'sum'], 'sum: assets without a period, or inventory_events'),
      date_field: oneOf(['created_at', 'due_date', 'updated_at'], 'due_date and updated_at: tasks only'),
      from: text('ISO time with zone; days begin in Moscow'),
      to: text('ISO time with zone, not included'),
      status: text(),
      exclude_statuses: list(text(), 10),
      assignee_id: text('tasks'),
      assignee_name: text('tasks'),
      event_type: text('movements'),
      event_types: list(text(), 10, 'movements'),
      asset_id: text('movements'),
      domain: oneOf(['money', 'stock', 'debt'], 'assets and movements'),
      id: text('comments: the task'),
      search: text(),
    },
    needs: [['entity']],
  },
  CREATE_TASK_DRAFT: {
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
  UPDATE_TASK_DRAFT: {
    description: 'Changes fields of an existing task.',
    fields: { ...TASK_REF, ...TASK_FIELDS, status: oneOf(TASK_STATUSES) },
    needs: [BY_TITLE],
  },
  PROPOSE_STATUS_CHANGE: {
    description: 'Sets the status of a task or a stock item.',
    fields: {
      entity_type: oneOf(['task', 'asset']),
      entity_id: text(),
      proposed_status: oneOf([...TASK_STATUSES, ...ASSET_STATUSES], `task: ${TASK_STATUSES.join(', ')}`),
    },
    needs: [['entity_type'], ['entity_id'], ['proposed_status']],
  },
  UPDATE_TASK_ASSIGNEES: {
    description: 'Adds, removes or replaces the people of a task.',
    fields: {
      ...TASK_REF,
      assignee_ids: list(text(), 100),
      assignee_names: text('full names with commas'),
      mode: MODE,
    },
    needs: [BY_TITLE, ['assignee_ids', 'assignee_names']],
  },
  UPDATE_TASK_RESOURCES: {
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
  ADD_TASK_COMMENT: {
    description: 'Writes a comment under a task.',
    fields: { ...TASK_REF, content: text('', { maxLength: 10_000 }) },
    needs: [BY_TITLE, ['content']],
  },
  ARCHIVE_TASKS_BATCH: {
    description: 'Deletes the named tasks, or all of the workspace.',
    fields: { ids: list(text(), 200), all: flag() },
    needs: [['ids', 'all']],
  },
  CREATE_ASSET_DRAFT: {
    description: 'Creates a stock item, a money account or a debt.',
    fields: {
      ...ASSET_FIELDS,
      asset_kind: ASSET_KIND,
      min_quantity: number('warn below this'),
      client_ref: text('a name by which movements of the same reply refer to the item as asset_ref'),
    },
    needs: [['name']],
  },
  UPDATE_ASSET_DRAFT: {
    description: 'Changes fields of one existing item. Goods that come or go are movements.',
    fields: ASSET_EDIT,
    needs: [BY_NAME],
  },
  UPDATE_ASSETS_BATCH: {
    description: 'Changes several items at once.',
    fields: {
      items: list(record(ASSET_EDIT), 500),
      move_zero_stock: flag('all items without stock'),
      section_name: text('the section for all of them'),
      create_if_missing: flag(),
    },
    needs: [['items', 'move_zero_stock']],
  },
  CREATE_ASSET_SECTION_DRAFT: {
    description: 'Creates a section (a shelf) of the stock.',
    fields: { name: text() },
    needs: [['name']],
  },
  UPDATE_ASSET_SECTION_DRAFT: {
    description: 'Renames or moves a section.',
    fields: { id: ID, name_match: NAME_MATCH, name: text(), sort_order: number() },
    needs: [BY_NAME],
  },
  CREATE_INVENTORY_EVENT_DRAFT: {
    description: 'Records a movement: receipt, issue, transfer or write-off of goods, income or expense of an account.',
    fields: {
      ...MOVEMENT_FIELDS,
      asset_ref: text('client_ref of an item created in the same reply'),
      asset_kind: ASSET_KIND,
      unit: text('money: the currency the user named'),
    },
    needs: [['event_type'], ['quantity_change'], ['asset_id', 'asset_name', 'asset_ref']],
  },
  UPDATE_INVENTORY_EVENT_DRAFT: {
    description: 'Corrects a recorded movement.',
    fields: { id: ID, ...MOVEMENT_FIELDS },
    needs: [['id']],
  },
  DELETE_INVENTORY_EVENT_DRAFT: {
    description: 'Cancels a recorded movement.',
    fields: { id: ID },
    needs: [['id']],
  },
  TRANSFER_MONEY: {
    description: 'Moves money between two accounts of one currency.',
    fields: {
      from_asset_id: text(),
      to_asset_id: text(),
      quantity_change: number(),
      unit: text('the currency'),
      source_location: text('name of the account that pays'),
      target_location: text('name of the account that receives'),
    },
    needs: [['from_asset_id'], ['to_asset_id'], ['quantity_change']],
  },
  PAY_DEBT: {
    description: 'Pays a debt from an account.',
    fields: {
      quantity_change: number('in roubles; for another currency ask for the roubles'),
      debt_asset_id: text(),
      debt_name: text(),
      cash_asset_id: text(),
      cash_name: text(),
      note: text(),
    },
    needs: [['quantity_change'], ['debt_asset_id', 'debt_name'], ['cash_asset_id', 'cash_name']],
  },
  REMEMBER_FACT: {
    description: 'Keeps a personal note for later conversations. Never passwords, keys or tokens.',
    fields: { title: text('', { maxLength: 1000 }) },
    needs: [['title']],
  },
  FORGET_FACT: { description: 'Deletes a personal note.', fields: { id: ID }, needs: [['id']] },
  GENERATE_DOCUMENT: {
    description: 'Makes a file. Leave content empty for stock, shift and money reports: the application builds them.',
    fields: {
      title: text(),
      format: oneOf(['pdf', 'xlsx', 'xls', 'doc', 'docx', 'html', 'txt', 'csv']),
      content: text('text or HTML'),
      filename: text(),
      extra_columns: list(text(), 20),
      handover: flag('a shift handover'),
      deliver_say: text('what to say with the file'),
    },
    needs: [],
  },
  GENERATE_IMAGE: {
    description: 'Draws a picture.',
    fields: {
      query: text('what to draw'),
      subject: oneOf(['self', 'other'], 'self: the assistant herself'),
      mood: text(),
      deliver_say: text(),
    },
    needs: [['query']],
  },
  UPDATE_DOCUMENT_DRAFT: {
    description: 'Changes one document.',
    fields: DOCUMENT_EDIT,
    needs: [BY_TITLE],
  },
  UPDATE_DOCUMENTS_BATCH: {
    description: 'Changes several documents, or moves them to the trash.',
    fields: { items: list(record({ ...DOCUMENT_EDIT, archive: flag('to the trash') }), 200) },
    needs: [['items']],
  },
  OPEN_APP_VIEW: {
    description: 'Opens a screen of the application.',
    fields: {
      view: oneOf(
        'chat direct_chat team_chat tasks resources documents analytics profile learning work finance'.split(' '),
      ),
    },
    needs: [['view']],
  },
  UPDATE_PROFILE_DRAFT: {
    description: "Changes the user's name or the language.",
    fields: {
      full_name: text(),
      nickname: text('', { maxLength: 80 }),
      use_nickname: flag(),
      language: oneOf(['ru', 'en']),
    },
    needs: [['full_name', 'nickname', 'use_nickname', 'language']],
  },
  CREATE_TEAM_INVITE: {
    description: 'Invites a colleague into this team.',
    fields: { invite_code: text("the colleague's personal code") },
    needs: [['invite_code']],
  },
  UPDATE_TEAM_ACCESS: {
    description: "Changes a member's rights: either can_edit or visible_tabs.",
    fields: {
      member_id: text(),
      member_name: text(),
      can_edit: flag(),
      visible_tabs: list(oneOf(SECTIONS), 4),
      mode: MODE,
    },
    needs: [
      ['member_id', 'member_name'],
      ['can_edit', 'visible_tabs'],
    ],
  },
} satisfies Record<ActionType, ToolSchema>;
