import { trimText } from '../../../../core/text/normalizeText.ts';
import { flag, list, oneOf, record, text } from '../../orchestrator/fieldSchema.ts';
import type { ActionPayload } from '../../orchestrator/requestTypes.ts';
import type { ActionType } from '../actionTypes.ts';
import { type ActionSpec, ANY_ACTION, BY_TITLE, clearable, countOf, ID, TITLE_MATCH } from './actionSpec.ts';

const DOCUMENT_EDIT = {
  id: ID,
  title_match: TITLE_MATCH,
  title: text(),
  subtitle: text(),
  content: text(),
  format: text(),
  parent_id: text('folder'),
  parent_title: text('name of the folder'),
  clear: clearable('parent_id'),
};

/** An edit of a document that only throws it away. */
export const goesToTrash = ({ archive, is_archived }: ActionPayload): boolean =>
  archive === true || is_archived === true;

function documentProgress({ title }: ActionPayload): string {
  if (/пересменк/i.test(trimText(title))) return 'Пишу пересменку.';
  return /выписк|сводк|аналитик/i.test(trimText(title)) ? 'Пишу выписку.' : 'Собираю остатки.';
}

export const DOCUMENT_ACTIONS = {
  GENERATE_DOCUMENT: {
    tool: 'report.generate',
    runs: 'create',
    changesRecords: false,
    offline: false,
    offlineInTeam: true,
    describe: ANY_ACTION,
    done: 'done',
    progress: documentProgress,
    schema: {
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
  },
  GENERATE_IMAGE: {
    tool: null,
    runs: 'create',
    changesRecords: false,
    offline: false,
    offlineInTeam: false,
    describe: ANY_ACTION,
    done: 'done',
    progress: () => 'Рисую.',
    schema: {
      description: 'Draws a picture.',
      fields: {
        query: text('what to draw'),
        subject: oneOf(['self', 'other'], 'self: the assistant herself'),
        mood: text(),
        deliver_say: text(),
      },
      needs: [['query']],
    },
  },
  UPDATE_DOCUMENT_DRAFT: {
    tool: 'document.create',
    runs: 'update',
    changesRecords: true,
    asks: goesToTrash,
    offline: false,
    offlineInTeam: false,
    describe: () => 'документ',
    done: 'updated',
    schema: {
      description: 'Changes one document.',
      fields: DOCUMENT_EDIT,
      needs: [BY_TITLE],
    },
  },
  UPDATE_DOCUMENTS_BATCH: {
    tool: 'document.create',
    runs: 'update',
    changesRecords: true,
    asks: () => true,
    offline: false,
    offlineInTeam: false,
    describe: () => 'документы',
    done: 'updated',
    progress: ({ items }) => (countOf(items) > 0 ? `Подписываю ${countOf(items)} файл(ов)…` : 'Обновляю документы…'),
    schema: {
      description: 'Changes several documents, or moves them to the trash.',
      fields: { items: list(record({ ...DOCUMENT_EDIT, archive: flag('to the trash') }), 200) },
      needs: [['items']],
    },
  },
} satisfies Partial<Record<ActionType, ActionSpec>>;
