/*
 * Describes how the assistant makes files and pictures and how it edits documents: what the
 * language model may fill in, which catalogue row applies and what the chat shows meanwhile. The
 * two makers have no `id` field and `changesRecords` off, while the two edits share one set of
 * fields and find a document by its id or title. `actions.ts` spreads the table into `ACTIONS`,
 * where `specOf` looks a row up by its type.
 */
import type { ActionType } from '../../../../core/records/actionTypes.ts';
import { trimText } from '../../../../core/text/normalizeText.ts';
import { flag, list, oneOf, record, text } from '../../orchestrator/fieldSchema.ts';
import type { ActionPayload } from '../../orchestrator/requestTypes.ts';
import { type ActionSpec, ANY_ACTION, BY_TITLE, clearable, countOf, ID, PASSAGES, TITLE_MATCH } from './actionSpec.ts';

/**
 * The batch spreads the same fields into each entry and adds `archive` there, so a field added
 * here reaches both actions. `content` is added to the text, `replace` changes quoted passages,
 * and only the two fields named in `clear` can be emptied.
 */
const DOCUMENT_EDIT = {
  id: ID,
  title_match: TITLE_MATCH,
  title: text(),
  subtitle: text(),
  content: text('что дописать'),
  replace: PASSAGES,
  format: text(),
  parent_id: text('папка'),
  parent_title: text('название папки'),
  clear: clearable('parent_id', 'content'),
};

/** The reports that are built from the records. */
const REPORTS = ['stock', 'movements', 'money', 'shift'] as const;
/**
 * Derived from the `as const` tuple, so a name added to `REPORTS` joins both this type and the
 * choice that the model is offered.
 */
export type ReportName = (typeof REPORTS)[number];

/** An edit of a document that only throws it away. */
export const goesToTrash = ({ archive, is_archived }: ActionPayload): boolean =>
  archive === true || is_archived === true;

/**
 * Goes by the title alone and not by `report`; a title that matches neither pattern gets the line
 * about stock.
 */
function documentProgress({ title }: ActionPayload): string {
  // Tested first, so a title like «Сводка для пересменки» counts as a handover although it also
  // holds «сводк».
  if (/пересменк/i.test(trimText(title))) return 'Пишу пересменку.';
  // The stems lack their endings to fit any case or number: «выписк» matches «Выписка» and
  // «выписки» alike.
  return /выписк|сводк|аналитик/i.test(trimText(title)) ? 'Пишу выписку.' : 'Собираю остатки.';
}

/**
 * `satisfies` checks each row but keeps the exact keys. `actions.ts` relies on that when it checks
 * that the tables together cover every `ActionType`; with a `Partial` annotation here the keys
 * would become optional and that check would fail.
 */
export const DOCUMENT_ACTIONS = {
  GENERATE_DOCUMENT: {
    tool: 'report.generate',
    idOf: null,
    runs: 'create',
    changesRecords: false,
    makesFile: true,
    offline: false,
    offlineInTeam: true,
    describe: ANY_ACTION,
    done: 'done',
    progress: documentProgress,
    schema: {
      purpose:
        'Сделать файл. Отчёты приложение собирает само: назови report и оставь content пустым. Письму или акту напиши весь текст. Готовый файл в другом формате: тот же title, без content.',
      fields: {
        title: text(),
        report: oneOf(
          REPORTS,
          'stock — остатки, movements — приходы и расходы склада, money — деньги, shift — пересменка',
        ),
        from: text('первый день отчёта, ГГГГ-ММ-ДД'),
        to: text('последний день, ГГГГ-ММ-ДД'),
        only: text('полка или товар, если отчёт не обо всём'),
        format: oneOf(['pdf', 'xlsx', 'xls', 'doc', 'docx', 'html', 'txt', 'csv']),
        content: text('весь текст или HTML'),
        extra_columns: list(text()),
        handover: flag('пересменка'),
        deliver_say: text('что сказать вместе с файлом'),
      },
      needs: [],
    },
  },
  GENERATE_IMAGE: {
    tool: null,
    idOf: null,
    runs: 'create',
    changesRecords: false,
    makesFile: true,
    offline: false,
    offlineInTeam: false,
    describe: ANY_ACTION,
    done: 'done',
    progress: () => 'Рисую.',
    schema: {
      purpose: 'Нарисовать картинку.',
      fields: {
        query: text('что нарисовать'),
        subject: oneOf(['self', 'other'], 'self: тебя саму'),
        mood: text(),
        deliver_say: text(),
      },
      needs: [['query']],
    },
  },
  UPDATE_DOCUMENT_DRAFT: {
    tool: 'document.create',
    idOf: 'documents',
    runs: 'update',
    changesRecords: true,
    asks: goesToTrash,
    offline: false,
    offlineInTeam: false,
    describe: () => 'документ',
    done: 'updated',
    schema: {
      purpose: 'Изменить документ.',
      fields: DOCUMENT_EDIT,
      needs: [BY_TITLE],
    },
  },
  UPDATE_DOCUMENTS_BATCH: {
    tool: 'document.create',
    idOf: 'documents',
    runs: 'update',
    changesRecords: true,
    // A batch is asked about whatever it holds, while a single edit adds a question of its own
    // only when `goesToTrash` is true.
    asks: () => true,
    offline: false,
    offlineInTeam: false,
    describe: () => 'документы',
    done: 'updated',
    // `countOf` gives 0 for anything but an array, so a malformed `items` falls back to the
    // general phrase. Three entries give «Подписываю 3 файл(ов)…».
    progress: ({ items }) => (countOf(items) > 0 ? `Подписываю ${countOf(items)} файл(ов)…` : 'Обновляю документы…'),
    schema: {
      purpose: 'Изменить несколько документов или убрать их в корзину.',
      fields: { items: list(record({ ...DOCUMENT_EDIT, archive: flag('в корзину') })) },
      needs: [['items']],
    },
  },
} satisfies Partial<Record<ActionType, ActionSpec>>;
