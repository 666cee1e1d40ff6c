/*
 * Decides which sheet a message asks for, if any, and has it built or the last one changed.
 * reportSheet first turns away tasks and stock moves, sends wishes about the last file to
 * editSheet, and answers in words what isn't kept in files. What remains is read as an order,
 * words that nothing has understood are collected, and the matching entry of SHEETS builds the
 * file. A null result means that the message isn't answered here. The order is read with the
 * workspace's goods and shelves at hand, because their names can look like words of a request.
 */
import { inRussian } from '../../../core/i18n/language.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { isBrowserOffline } from '../../../core/offline/connectivity.ts';
import { itemStems, nameStems } from '../../../core/text/matchNames.ts';
import { capitalize, normalizeForMatch, normalizeText } from '../../../core/text/normalizeText.ts';
import { russian, says } from '../../../core/text/russianPattern.ts';
import { readWarehouse } from '../../../core/warehouse/readWarehouse.ts';
import type { Asset } from '../../../core/warehouse/warehouseTypes.ts';
import { BUDGET_AGAIN } from '../../../reports/modifiers/fromText.ts';
import { parseReportModifiers } from '../../../reports/modifiers/merge.ts';
import { defaultReportModifiers } from '../../../reports/modifiers/modifierRecord.ts';
import { namedInFull } from '../../../reports/namedInFull.ts';
import { noMovementsText } from '../../../reports/noMovements.ts';
import { partiesSaid, takenAsIssued } from '../../../reports/parties.ts';
import { parseReportPeriod } from '../../../reports/period/parsePeriod.ts';
import { formatPeriodLabel, forPeriod, pastBalanceDay } from '../../../reports/period/periodLabels.ts';
import { periodWords } from '../../../reports/period/spokenPeriods.ts';
import {
  isDocumentRequest,
  isFinanceReportRequest,
  isWarehouseDocumentRequest,
  moneyNamed,
  namesFinanceReport,
} from '../../../reports/requests/documentRequests.ts';
import {
  isPeriodReportRequest,
  isShiftHandoverRequest,
  wantsFileOutput,
} from '../../../reports/requests/fileRequests.ts';
import { parseExcludeTokens } from '../../../reports/requests/filterWords.ts';
import { reportFormatFromText } from '../../../reports/requests/reportFormat.ts';
import {
  isOtherFormatRequest,
  isReportEditRequest,
  isWishWithFormat,
} from '../../../reports/requests/sheetEditRequests.ts';
import { mentionsShelfFilter } from '../../../reports/requests/stockRequests.ts';
import { isTaskCreationRequest } from '../../../reports/requests/taskRequest.ts';
import { unreadWords } from '../../../reports/requests/unreadWords.ts';
import { withoutShelves } from '../../../reports/shelfAsPlace.ts';
import { withSizesOfGoods } from '../../../reports/sizesInNames.ts';
import { loadReportWarehouse } from '../../../reports/warehouseData.ts';
import { isSmallTalk } from '../../engine/requests/smallTalk.ts';
import { isStockMoveCommand } from '../../engine/requests/stockMove.ts';
import { reachesModel } from './connectedModel.ts';
import { buildAndDeliver } from './deliverSheet.ts';
import { currentReportSheet } from './reportSheetState.ts';
import { editSheet } from './sheetEdits.ts';
import type { LocalReply, Turn } from './turn.ts';
import { withoutUnknown } from './unknownWords.ts';

/** Whether `reportSheet` may answer, told before it has read the stock. */
export const concernsSheets = (text: string): boolean => sheetAsked(text) !== null || isReportEditRequest(text);

/** Sheets, and wishes about the last one. */
export async function reportSheet(turn: Turn): Promise<LocalReply | null> {
  const { text, workspaceId } = turn;
  // «Создай задачу: купить кофе без сахара» has the words of a wish about a sheet.
  if (isTaskCreationRequest(text) || isStockMoveCommand(text)) return null;
  // The names of goods and shelves are needed by nearly every step below, so the stock is read
  // once and passed along.
  const { assets: goods, sections } = await readWarehouse(workspaceId);
  // «Остатки полки Касса 2» ask for no money.
  const kindOf = (said: string) => sheetAsked(withoutShelves(said, sections).text);
  const asked = kindOf(text);
  // A message that asks for no sheet of its own, or that means the last file, is treated as a wish
  // about that file.
  if (!asked || meansLastFile(turn)) return withoutUnknown(turn, editSheet, isReportEditRequest);
  const toldInChat = onlyInChat(text);
  if (toldInChat) return toldInChat;
  // From here on the reworded order is used in place of the text, also in the turn that the
  // builders get.
  const order = withSizesOfGoods(takenAsIssued(text), goods);
  const words = unreadWords(order, (said, now) => whatIsRead(said, now, goods, sections));
  const shelf = mentionsShelfFilter(order)
    ? undefined
    : (shelfInFull(order, sections) ?? shelfAmong(words, order, sections));
  // A shelf named without the word for it gets «полки» put in front, and the message is read from
  // the start: «пересменка кухни» is then read as «пересменка полки кухни». Once
  // mentionsShelfFilter recognises the new text, no shelf is looked for again, which ends the
  // recursion.
  if (shelf) return reportSheet({ ...turn, text: order.replace(russian`\<${shelf}\>`, ` полки ${shelf}`) });
  // The movements are loaded just when some word is left over, as they can explain nothing but
  // leftover numbers.
  const unread = words.length > 0 ? await withoutPartyNumbers(words, order, workspaceId) : [];
  // Balances can also be meant as a plain question, so they need words of a file or document; the
  // other sheets count as files by themselves.
  const asksForFile = asked !== 'stockBalances' || wantsFileOutput(order) || isDocumentRequest(order);
  // Tells whether the order survives without the words left out: it must still ask for the same
  // sheet. Balances without any word of a file also require that each such word looks like an
  // adjective, as «подробные» does, since another word may change what is being asked.
  const isStill = (rest: string, leftOut: readonly string[]) =>
    kindOf(rest) === asked && (asksForFile || leftOut.every((word) => DESCRIBES_SHEET.test(word)));
  // With words left over, a reachable model gets the message instead. Without one, the sheet is
  // still made if the order holds, and the words travel on in unread.
  if (unread.length > 0 && (reachesModel() || !isStill(order, unread))) return null;
  const names = { ...turn.names, sections };
  return withoutUnknown({ ...turn, text: order, names, unread }, SHEETS[asked], isStill);
}

/** «Подробная ведомость» asks for one, «накладная 125 оплачена» and «сдавать накладные» don't. */
const DESCRIBES_SHEET = /(?:[ая]я|[ую]ю|[ыио]й|[ыи]е)$/i;

/** Where «Товары на продажу» begin, in «выгрузи Товары на продажу» */
const shelfInFull = (order: string, shelves: readonly { name: string }[]): string | undefined => {
  // The first word is cut from the order itself and not from the shelf's name, so it has the form
  // that the replacement in reportSheet searches for.
  const [place] = namedInFull(order, shelves).places;
  return place && order.slice(place.from).match(/^[\p{L}\p{N}]+/u)?.[0];
};

/** «Пересменка кухни», where that is a shelf, or «остатки, только молоко»: the whole stock isn't meant. */
const shelfAmong = (words: readonly string[], order: string, shelves: readonly { name: string }[]) =>
  words.find((word, at) => {
    // The comparison starts at this word and runs on, so names of several words are found. The
    // closing space makes it end at a whole word: a shelf with the number 1 isn't found in 12.
    const said = `${nameStems(words.slice(at).join(' '))} `;
    const isShelf = shelves.some((shelf) => said.startsWith(`${itemStems(shelf)} `));
    // After «только», a Russian word is taken for a shelf even if none has that name.
    return isShelf || (/^[а-яё]/i.test(word) && says(order, russian`\<только ${word}\>`));
  });

/** «Скинь в pdf» asks for the stock, but behind a letter or another sheet for that one, as does «без муки, в pdf». */
const meansLastFile = (turn: Turn): boolean =>
  (isOtherFormatRequest(turn.text) && followsFile(turn)) ||
  (isWishWithFormat(turn.text) && Boolean(currentReportSheet(turn.session.memory, turn.earlier)?.kind));

/** Where the last message stands that was neither «спасибо» nor a wish about a file. */
export function lastRequestAt(earlier: Turn['earlier']): number {
  const isAboutFile = (said: string) => isSmallTalk(said) || isReportEditRequest(said);
  // Gives -1 if there is no such message, and followsFile then looks through the whole thread,
  // since it starts one further. For a request, a file and «спасибо» it gives 0, and the file lies
  // behind it.
  return earlier.findLastIndex(({ role, content }) => role === 'user' && !isAboutFile(content));
}

/** Whether a file with such a text was the last that was spoken of, apart from «спасибо» and wishes about it. */
export const followsFile = ({ earlier }: Turn, text = /\S/): boolean =>
  earlier
    .slice(lastRequestAt(earlier) + 1)
    .some(({ role, attachments }) => role === 'assistant' && attachments?.some((file) => text.test(file.text ?? '')));

/** «Выдачи в 12 номер»: the sheet finds whom the movements name by a number. */
async function withoutPartyNumbers(words: readonly string[], order: string, workspaceId: string): Promise<string[]> {
  // If no warehouse comes back, no party is known and the words stay unread.
  const warehouse = await loadReportWarehouse(workspaceId, null);
  const parties = warehouse
    ? partiesSaid(order, warehouse).names.map((name) => normalizeForMatch(name).split(' '))
    : [];
  // A number is explained when each party found has it among the words of its name: 12 in «выдачи
  // в 12 номер» if all of them contain 12. On an empty list every() is true, so the case without
  // parties is checked separately below.
  const isTheirs = (word: string) => /^\d+$/.test(word) && parties.every((name) => name.includes(word));
  return words.filter((word) => parties.length === 0 || !isTheirs(word));
}

/** What people want as a file, and where they find it. */
const NOT_IN_FILES = [
  { words: /^долг(?:и|ов|ам|ах)$/, say: 'Отдельного файла с долгами нет. Спросите здесь: «сколько у нас долгов».' },
  {
    words: /^(?:дел(?:а|ам|ах)?|задач(?:ам|ах)?)$/,
    say: 'Дела в файл не собираю. Список открою здесь: «покажи задачи».',
  },
];

function onlyInChat(text: string): LocalReply | null {
  const excluded = parseExcludeTokens(text);
  // The first word that matches decides the answer. One that the message excludes is skipped,
  // because leaving debts out isn't asking for them.
  for (const word of normalizeText(text).split(/[^а-яё]+/)) {
    const reply = NOT_IN_FILES.find(({ words }) => words.test(word) && !excluded.includes(word));
    if (reply) return { text: reply.say, wordNotFound: word };
  }
  return null;
}

/**
 * The keys are the values that sheetAsked returns, so a new kind of sheet needs an entry here as
 * well as a test there. Function declarations are hoisted, which lets the table stand above them.
 */
const SHEETS = { handover, statement, financialReport, stockBalances };

function sheetAsked(text: string): keyof typeof SHEETS | null {
  // The order of the tests decides, as one text can pass several. A handover goes first, and the
  // balances get what no other kind has claimed.
  if (isShiftHandoverRequest(text)) return 'handover';
  // «Финансовый отчёт за март в pdf» has the words of a statement of the stock too.
  if (isPeriodReportRequest(text) && !namesFinanceReport(text)) return 'statement';
  if (isFinanceReportRequest(text)) return 'financialReport';
  return isWarehouseDocumentRequest(text) ? 'stockBalances' : null;
}

type Named = Pick<Asset, 'id' | 'name'>;

/**
 * Gathers what a sheet would take from a text, for unreadWords to work with. The given moment is
 * passed to the period's parser, so relative days are counted from it and not from the time of the
 * call.
 */
function whatIsRead(text: string, now: Date, goods: readonly Named[], shelves: readonly Named[]) {
  const asked = sheetAsked(withoutShelves(text, shelves).text);
  // The financial report looks for names of money; any other text, even one that asks for no
  // sheet, is searched for goods and shelves.
  const narrowed = asked === 'financialReport' ? moneyNamed(text) : stockNamed(text, goods, shelves);
  return [asked, parseReportPeriod(text, now), narrowed, reportFormatFromText(text)];
}

/** «Пересменка шкафа 1» would hold the whole stock: names only narrow what is narrowed at all. */
function stockNamed(text: string, goods: readonly Named[], shelves: readonly Named[]) {
  const modifiers = parseReportModifiers(text, {}, null, shelves);
  // With neither a shelf nor included names the third value is false, so a name that happens to be
  // recognised isn't reported as read while the sheet would ignore it.
  const isNarrowed = modifiers.shelfFilter !== null || modifiers.includeTokens.length > 0;
  return [
    modifiers,
    says(text, BUDGET_AGAIN),
    isNarrowed && namedInFull(text, [...goods, ...shelves]).items.map(({ id }) => id),
  ];
}

function readWishes({ text, names }: Turn) {
  const period = parseReportPeriod(text);
  // The label goes into Russian titles and sentences, so it is formatted in Russian whatever
  // language the page has.
  return {
    label: inRussian(() => formatPeriodLabel(period)),
    wishes: { message: text, period, modifiers: parseReportModifiers(text, {}, null, names.sections) },
  };
}

function handover(turn: Turn): Promise<LocalReply> {
  const { label, wishes } = readWishes(turn);
  // Both answers are prepared here: empty is for a period without content, and ready is given the
  // summary of the finished sheet.
  return buildAndDeliver(turn, {
    request: { ...wishes, kind: 'shift', title: `Пересменка ${label}`, handover: true },
    empty: `${capitalize(forPeriod(label))} пусто. Пересменку собрать не из чего.`,
    ready: ({ summary }) => `Пересменка ${forPeriod(label)}: ${summary}.`,
  });
}

function statement(turn: Turn): Promise<LocalReply> {
  const { label, wishes } = readWishes(turn);
  // It shares the kind 'shift' with the handover. The title and the missing handover flag are what
  // set it apart in the request.
  return buildAndDeliver(turn, {
    request: { ...wishes, kind: 'shift', title: 'Сводка склада' },
    empty: noMovementsText(label),
    ready: ({ summary }) => `Сводка ${forPeriod(label)}: ${summary}.`,
  });
}

function financialReport(turn: Turn): Promise<LocalReply> {
  const { label, wishes } = readWishes(turn);
  // The modifiers stand after the spread on purpose of order: they replace those read from the
  // text, so words about goods or shelves don't narrow this report.
  return buildAndDeliver(turn, {
    request: {
      ...wishes,
      kind: 'financial',
      title: `Финансовый отчёт · ${label}`,
      modifiers: defaultReportModifiers(),
    },
    empty: `${capitalize(forPeriod(label))} финансовых операций не найдено.`,
    ready: () => `Финансовый отчёт ${forPeriod(label)} готов.`,
  });
}

function stockBalances(turn: Turn): Promise<LocalReply> {
  const { wishes } = readWishes(turn);
  const { from, to } = wishes.period;
  // Gives the day whose closing balance is meant, if the period points to a past one. Otherwise
  // the answer speaks of the balances without a date.
  const day = inRussian(() => pastBalanceDay(wishes.period));
  // Balances are those of one day: nothing of a week stands in them.
  const span = day || from === to ? undefined : periodWords(turn.text);
  // A copy is made, so the turn that the caller holds keeps its own list of unread words.
  const asked = span ? { ...turn, unread: [...(turn.unread ?? []), span] } : turn;
  // An empty stock has two explanations: offline the cache may simply not have been filled yet,
  // while online there really are no items.
  return buildAndDeliver(asked, {
    request: { ...wishes, kind: 'catalog', title: 'Остатки склада' },
    empty: isBrowserOffline()
      ? 'Склад в кэше пуст. Открой ресурсы онлайн один раз — потом выкачаю накладную без сети.'
      : 'На складе нет позиций — пустой лист не кладу.',
    // An empty summary is replaced by the sheet's title, so the sentence doesn't end at its colon.
    ready: ({ summary, title }) =>
      day
        ? `Остатки склада на конец дня ${day}: ${summary || title}. Файл в чате.`
        : tx('Остатки склада: {summary}. Файл в чате.', { summary: summary || title }),
  });
}
