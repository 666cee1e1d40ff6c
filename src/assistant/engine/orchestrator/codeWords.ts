/*
 * Maps a free word, such as a model writes for a field, to one of the codes which that field
 * allows. The caller passes the allowed codes, and `codeOf` tries four readings from strict to
 * loose: the code itself, its label, its other words, and its singular. The first reading that
 * finds something decides, and it must find exactly one code. The tables are prepared once, when
 * the module is loaded, and are shared by all calls.
 */
import { normalizeTaskStatus, TASK_PRIORITY_LABELS, TASK_STATUS_LABELS } from '../../../core/tasks/taskVocabulary.ts';
import { nameStems } from '../../../core/text/matchNames.ts';
import { normalizeText } from '../../../core/text/normalizeText.ts';
import { ASSET_STATUS_LABELS, INVENTORY_EVENT_LABELS } from '../../../core/warehouse/stockVocabulary.ts';

/**
 * The labels are merged into one flat table by code, so if two vocabularies hold the same code,
 * the one spread later wins.
 */
const LABELS: Record<string, string> = {
  ...ASSET_STATUS_LABELS,
  ...INVENTORY_EVENT_LABELS,
  ...TASK_PRIORITY_LABELS,
  ...TASK_STATUS_LABELS,
};

/** What else models call a value, in either language. A word that could mean two values of one field stands nowhere. */
const OTHER_WORDS: Record<string, string> = {
  section: 'shelf, rack, полка, раздел, стеллаж, секция',
  deleted: 'delete, remove, removed, archive, archived, удалить, удалена, в архив, в архиве',
  todo: 'new, open, pending, planned, not started, backlog, новая, открыта, запланировано',
  in_progress: 'started, doing, active, ongoing, working, начата, в процессе, выполняется, делается',
  review: 'in review, testing, on check, на проверке, проверка',
  done: 'completed, complete, finished, closed, resolved, ready, закрыта, закрыть, сделано, завершить, решено',
  blocked: 'on hold, hold, paused, postponed, deferred, suspended, отложить, приостановлено, на паузе, пауза',
  critical: 'критический, критичный, highest, blocker, emergency, very high, очень высокий, наивысший, экстренный',
  high: 'urgent, important, major, asap, срочно, срочный, важно, важный',
  normal: 'medium, middle, moderate, regular, standard, default, средний, нормальный',
  low: 'lowest, minor, not urgent, неважно, несрочно, несрочный, не горит, не к спеху',
  available: 'in stock, working, ok, fixed, в наличии, исправен, работает',
  unavailable: 'out of stock, missing, отсутствует, закончился',
  in_use: 'used, busy, taken, занят, используется, выдан',
  maintenance: 'broken, repair, in repair, under repair, out of order, сломано, в ремонте, ремонт, неисправен',
  written_off:
    'write off, writeoff, discarded, discard, damaged, damage, loss, lost, waste, spoiled, списать, брак, потеря',
  received:
    'receive, receipt, income, incoming, in, inbound, arrival, arrived, delivery, purchase, purchased, bought, deposit, add, поступление, получение, приёмка, закупка, покупка, доход, пополнение, привезли, пришло, получили, return, returned, возврат, вернули',
  issued:
    'issue, out, outgoing, outbound, expense, spend, spent, give, given, sale, sold, withdrawal, withdraw, payment, выдать, выдали, отгрузка, продажа, трата, оплата, отдали, rent, rental, rented, lend, lent, аренда, прокат',
  consumed: 'consume, consumption, use, usage, потребление, израсходовано',
  transferred: 'transfer, move, moved, relocation, перенос, перевод, перенести, перевезли',
  daily: 'day, every day, each day, ежедневно, каждый день, день',
  weekly: 'week, every week, each week, еженедельно, каждую неделю, неделя',
  monthly: 'month, every month, each month, ежемесячно, каждый месяц, месяц',
  add: 'append, plus, добавить',
  remove: 'delete, minus, убрать, удалить',
  replace: 'set, assign, overwrite, reassign, update, заменить, назначить',
  cash: 'account, money, счёт, касса, деньги',
  debt: 'debts, loan, liability, credit, долг, обязательство, заём',
  count: 'number, how many, количество, посчитать, число',
  list: 'show, find, get, search, select, read, список, перечислить, показать, найти',
  sum: 'total, amount, сумма, сложить, итого',
  task: 'задача, дело',
  tasks: 'todo, todos, задачи, дела',
  asset: 'item, good, product, позиция, товар',
  assets: 'item, items, product, good, goods, products, позиции, остатки',
  inventory_events: 'events, movements, movement, operations, journal, operation, операции, движения, журнал',
  documents: 'docs, files, файлы, документы',
  comments: 'notes, комментарии',
  resources: 'stock, warehouse, inventory, склад, остатки, товары',
  finance: 'finances, money, cash, accounts, финансы, деньги, касса',
  analytics: 'reports, report, statistics, отчёты, аналитика',
  profile: 'settings, account, профиль, настройки',
  learning: 'help, обучение, помощь, справка',
  money: 'cash, finance, accounts, деньги, касса, счета',
  stock: 'goods, items, inventory, warehouse, товары, склад',
  xlsx: 'excel, эксель, таблица',
  docx: 'word, ворд',
  due_date: 'due, deadline, срок',
  created_at: 'created, date, дата',
  updated_at: 'updated, changed',
  ru: 'russian, русский',
  en: 'english, английский',
};

/**
 * Underscores and hyphens become spaces before normalizing, so `in_progress`, `in-progress` and
 * "in progress" are compared as the same words.
 */
const wordsOf = (text: string): string => normalizeText(text.replace(/[_-]+/g, ' '));

/**
 * A list is cut at a comma followed by a space, and a phrase stays whole. "not urgent" is
 * therefore one entry under `low`, apart from "urgent" under `high`. An entry added without the
 * space after its comma would merge with its neighbour and match nothing said singly.
 */
const MEANINGS: ReadonlyMap<string, readonly string[]> = new Map(
  Object.entries(OTHER_WORDS).map(([code, words]) => [code, words.split(', ').map(nameStems)]),
);

/** «Высокий» → «high», "completed" → «done»; undefined for a text that names none of the codes, or several. */
export function codeOf(text: string, codes: readonly string[]): string | undefined {
  const words = wordsOf(text);
  // The text goes through the same `nameStems` as the labels and the other words. Both sides have
  // to be prepared alike, because they are compared for full equality and not for a part.
  const stems = nameStems(words);
  // One final "s" is dropped from both sides, so "document" finds `documents`. This reading stands
  // last: where `task` and `tasks` are both allowed, the exact reading has already told them
  // apart.
  const singular = (word: string) => word.replace(/s$/, '');
  // The order is the order of trust. With `cash` and `money` allowed, "cash" equals the first code
  // exactly and is settled there, although it is also listed among the other words of `money`.
  const readings = [
    (code: string) => wordsOf(code) === words,
    (code: string) => nameStems(LABELS[code] ?? '') === stems,
    (code: string) => MEANINGS.get(code)?.includes(stems) || normalizeTaskStatus(words) === code,
    (code: string) => singular(wordsOf(code)) === singular(words),
  ];
  // The readings are not added up: once one has hits, looser ones cannot add a rival or resolve a
  // tie.
  const hits = readings.map((means) => codes.filter(means)).find((found) => found.length > 0);
  // Two hits give undefined, not the first of them: with both `deleted` and `remove` allowed,
  // "delete" is listed under each. An empty list of codes gives undefined too.
  return hits?.length === 1 ? hits[0] : undefined;
}
