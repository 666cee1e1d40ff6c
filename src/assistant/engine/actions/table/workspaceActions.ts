/*
 * Declares, as plain data, what the assistant may do with questions, notes, screens, the profile
 * and the team. Each entry joins a tool name, a set of flags, the wording of the action and a
 * schema with its purpose, fields and needs. The `satisfies` clause checks the entries against
 * `ActionSpec` yet keeps their exact shape, so other code can reach a field list directly.
 * `readWorkspaceQuery` does so: it builds its accepted keys from the fields of `QUERY_WORKSPACE`.
 * The tool names must match rows of the tool catalogue, because `toolSpecForAction` finds a tool
 * by that name and gives null when there is none.
 */
import type { ActionType } from '../../../../core/records/actionTypes.ts';
import { TASK_STATUS_LABELS } from '../../../../core/tasks/taskVocabulary.ts';
import { trimText } from '../../../../core/text/normalizeText.ts';
import { WRITABLE_EVENT_TYPES } from '../../../../core/warehouse/stockVocabulary.ts';
import { flag, list, oneOf, text } from '../../orchestrator/fieldSchema.ts';
import { QUERY_SECTIONS } from '../querySections.ts';
import { type ActionSpec, ANY_ACTION, ID, MODE } from './actionSpec.ts';

/**
 * Taken from the same labels that `readWorkspaceQuery` checks against, so a status offered in the
 * schema is also one that the query accepts.
 */
const STATUSES = Object.keys(TASK_STATUS_LABELS);
/**
 * The same four names as the `AreaSection` type of the tool catalogue, but nothing ties the two
 * together: a new section has to be added in both places.
 */
const SECTIONS = ['tasks', 'resources', 'documents', 'analytics'];

/** Questions, notes, the application's own screens, the profile and the team. */
export const WORKSPACE_ACTIONS = {
  QUERY_WORKSPACE: {
    tool: 'workspace.query',
    idOf: 'tasks',
    runs: 'query',
    changesRecords: false,
    offline: false,
    offlineInTeam: true,
    isAnnounced: true,
    tellsItself: true,
    describe: ANY_ACTION,
    done: 'done',
    schema: {
      purpose: 'Посчитать записи, перечислить их или сложить.',
      fields: {
        entity: oneOf(
          Object.keys(QUERY_SECTIONS),
          'assets — товары, счета и долги; inventory_events — приходы и расходы',
        ),
        operation: oneOf(['count', 'list', 'sum'], 'sum — для assets без периода и для inventory_events'),
        date_field: oneOf(['created_at', 'due_date', 'updated_at'], 'due_date и updated_at — для tasks'),
        from: text('первый день, ГГГГ-ММ-ДД'),
        to: text('день после последнего, ГГГГ-ММ-ДД'),
        status: oneOf(STATUSES, 'для tasks'),
        exclude_statuses: list(oneOf(STATUSES), 'для tasks'),
        assignee_id: text('для tasks'),
        assignee_name: text('для tasks'),
        event_type: oneOf(WRITABLE_EVENT_TYPES, 'для inventory_events'),
        event_types: list(oneOf(WRITABLE_EVENT_TYPES), 'для inventory_events'),
        asset_id: text('для inventory_events'),
        asset_name: text('для inventory_events'),
        domain: oneOf(['money', 'stock', 'debt'], 'деньги, товары или долги'),
        id: text('для comments: задача'),
        search: text(),
      },
      needs: [['entity']],
    },
  },
  REMEMBER_FACT: {
    tool: 'memory.remember',
    idOf: null,
    runs: 'create',
    changesRecords: true,
    offline: false,
    offlineInTeam: false,
    // The note itself goes into the description, after `trimText`, so that one can read what is
    // about to be kept.
    describe: ({ title }) => `заметка «${trimText(title)}»`,
    done: 'kept',
    schema: {
      purpose: 'Запомнить для следующих разговоров. Пароли и ключи не запоминай.',
      fields: { title: text() },
      needs: [['title']],
    },
  },
  FORGET_FACT: {
    tool: 'memory.forget',
    idOf: 'memory_events',
    runs: 'update',
    changesRecords: true,
    offline: false,
    offlineInTeam: false,
    // The payload has only the id of the note, not its words, so the description can't quote it.
    describe: () => 'удаление заметки из памяти',
    done: 'done',
    schema: { purpose: 'Забыть то, что просили помнить.', fields: { id: ID }, needs: [['id']] },
  },
  OPEN_APP_VIEW: {
    tool: 'app.open',
    idOf: null,
    runs: 'create',
    changesRecords: false,
    offline: true,
    offlineInTeam: true,
    // The payload names the screen by a key such as `direct_chat`, and the fixed wording keeps
    // that key out of the text.
    describe: () => 'открытие раздела',
    done: 'done',
    schema: {
      purpose: 'Открыть экран приложения.',
      fields: {
        view: oneOf(
          'chat direct_chat team_chat tasks resources documents analytics profile learning work finance'.split(' '),
        ),
      },
      needs: [['view']],
    },
  },
  UPDATE_PROFILE_DRAFT: {
    tool: 'profile.update',
    idOf: null,
    runs: 'update',
    changesRecords: true,
    // Decided by the keys that are present, not by their values: `{ language: 'en' }` gives true,
    // `{ language: 'en', nickname: 'Аня' }` gives false, and so does a nickname that is null. An
    // empty payload gives true, because `every` holds for an empty list.
    offline: (payload) => Object.keys(payload).every((key) => key === 'language'),
    offlineInTeam: true,
    // One wording serves all four fields, so it doesn't tell which of them changes.
    describe: () => 'профиль',
    done: 'updated',
    schema: {
      purpose: 'Изменить имя человека или язык приложения.',
      fields: {
        full_name: text(),
        nickname: text(),
        use_nickname: flag(),
        language: oneOf(['ru', 'en']),
      },
      needs: [['full_name', 'nickname', 'use_nickname', 'language']],
    },
  },
  CREATE_TEAM_INVITE: {
    tool: 'team.invite',
    idOf: null,
    runs: 'create',
    changesRecords: true,
    offline: false,
    offlineInTeam: false,
    // The personal code in the payload is left out of the description.
    describe: () => 'приглашение в команду',
    done: 'done',
    schema: {
      purpose: 'Пригласить коллегу в эту команду.',
      fields: { invite_code: text('личный код коллеги') },
      needs: [['invite_code']],
    },
  },
  UPDATE_TEAM_ACCESS: {
    tool: 'team.access_update',
    idOf: null,
    runs: 'update',
    changesRecords: true,
    offline: false,
    offlineInTeam: false,
    isAnnounced: true,
    tellsItself: true,
    describe: ANY_ACTION,
    done: 'updated',
    schema: {
      purpose:
        'Изменить права участника: can_edit — может ли менять записи, visible_tabs — какие разделы видит. За раз одно из двух.',
      fields: {
        member_id: text(),
        member_name: text(),
        can_edit: flag(),
        visible_tabs: list(oneOf(SECTIONS), 'resources — склад и деньги, analytics — отчёты'),
        mode: MODE,
      },
      needs: [
        ['member_id', 'member_name'],
        ['can_edit', 'visible_tabs'],
      ],
    },
  },
} satisfies Partial<Record<ActionType, ActionSpec>>;
