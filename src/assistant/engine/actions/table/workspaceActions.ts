import { trimText } from '../../../../core/text/normalizeText.ts';
import { flag, list, oneOf, text } from '../../orchestrator/fieldSchema.ts';
import type { ActionType } from '../actionTypes.ts';
import { QUERY_SECTIONS } from '../querySections.ts';
import { type ActionSpec, ANY_ACTION, ID, MODE } from './actionSpec.ts';

const SECTIONS = ['tasks', 'resources', 'documents', 'analytics'];

/** Questions, notes, the application's own screens, the profile and the team. */
export const WORKSPACE_ACTIONS = {
  QUERY_WORKSPACE: {
    tool: 'workspace.query',
    runs: 'query',
    changesRecords: false,
    offline: false,
    offlineInTeam: true,
    isAnnounced: true,
    tellsItself: true,
    describe: ANY_ACTION,
    done: 'done',
    schema: {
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
        asset_name: text('movements'),
        domain: oneOf(['money', 'stock', 'debt'], 'assets and movements'),
        id: text('comments: the task'),
        search: text(),
      },
      needs: [['entity']],
    },
  },
  REMEMBER_FACT: {
    tool: 'memory.remember',
    runs: 'create',
    changesRecords: true,
    offline: false,
    offlineInTeam: false,
    describe: ({ title }) => `заметка «${trimText(title)}»`,
    done: 'kept',
    schema: {
      description: 'Keeps a personal note for later conversations. Never passwords, keys or tokens.',
      fields: { title: text('', { maxLength: 1000 }) },
      needs: [['title']],
    },
  },
  FORGET_FACT: {
    tool: 'memory.forget',
    runs: 'update',
    changesRecords: true,
    offline: false,
    offlineInTeam: false,
    describe: () => 'удаление заметки из памяти',
    done: 'done',
    schema: { description: 'Deletes a personal note.', fields: { id: ID }, needs: [['id']] },
  },
  OPEN_APP_VIEW: {
    tool: 'app.open',
    runs: 'create',
    changesRecords: false,
    offline: true,
    offlineInTeam: true,
    describe: () => 'открытие раздела',
    done: 'done',
    schema: {
      description: 'Opens a screen of the application.',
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
    runs: 'update',
    changesRecords: true,
    offline: (payload) => Object.keys(payload).every((key) => key === 'language'),
    offlineInTeam: true,
    describe: () => 'профиль',
    done: 'updated',
    schema: {
      description: "Changes the user's name or the language.",
      fields: {
        full_name: text(),
        nickname: text('', { maxLength: 80 }),
        use_nickname: flag(),
        language: oneOf(['ru', 'en']),
      },
      needs: [['full_name', 'nickname', 'use_nickname', 'language']],
    },
  },
  CREATE_TEAM_INVITE: {
    tool: 'team.invite',
    runs: 'create',
    changesRecords: true,
    offline: false,
    offlineInTeam: false,
    describe: () => 'приглашение в команду',
    done: 'done',
    schema: {
      description: 'Invites a colleague into this team.',
      fields: { invite_code: text("the colleague's personal code") },
      needs: [['invite_code']],
    },
  },
  UPDATE_TEAM_ACCESS: {
    tool: 'team.access_update',
    runs: 'update',
    changesRecords: true,
    offline: false,
    offlineInTeam: false,
    isAnnounced: true,
    tellsItself: true,
    describe: ANY_ACTION,
    done: 'updated',
    schema: {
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
  },
} satisfies Partial<Record<ActionType, ActionSpec>>;
