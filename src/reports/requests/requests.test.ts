/*
 * Checks the request classifiers and the word parsers against real phrasings. The first table runs
 * each phrase through all the classifiers in TESTS at once, so a row fixes what a phrase is and
 * also what it is not. The later tables look closer at single functions: edits of a sheet, named
 * days, filter words, the subject of a report and the text of a task. Many phrases come in near
 * pairs that differ by a word or two and must get different answers, so loosening one pattern
 * tends to show up in another row.
 */
import { describe, expect, test } from 'vitest';
import { isBareDateFollowUp, mentionsSpecificDay } from './dayRequests.ts';
import {
  isDocumentRequest,
  isFinanceReportRequest,
  isFullStockSheetRequest,
  isStockBalancesRequest,
  isWarehouseDocumentRequest,
} from './documentRequests.ts';
import { isPeriodReportRequest, isShiftHandoverRequest, wantsFileOutput } from './fileRequests.ts';
import { parseExcludeTokens, parseIncludeTokens, parseSubjectFilter, saidAsWithout } from './filterWords.ts';
import { isAddColumnRequest, isPdfRequest, isReportEditRequest } from './sheetEditRequests.ts';
import {
  isOperationsReportRequest,
  isStockListRequest,
  isStockQuestion,
  mentionsShelfFilter,
} from './stockRequests.ts';
import { extractTaskRequestText, isTaskCreationRequest } from './taskRequest.ts';

/**
 * The order of the keys matters. Object.entries walks them as written here, and the expected
 * strings in the table list the kinds in that same order. It is alphabetical, so a new kind goes
 * to its place in the alphabet, and each row where it holds must then name it at that place.
 */
const TESTS = {
  bareDate: isBareDateFollowUp,
  column: isAddColumnRequest,
  day: mentionsSpecificDay,
  document: isDocumentRequest,
  edit: isReportEditRequest,
  file: wantsFileOutput,
  finance: isFinanceReportRequest,
  fullSheet: isFullStockSheetRequest,
  handover: isShiftHandoverRequest,
  operations: isOperationsReportRequest,
  pdf: isPdfRequest,
  period: isPeriodReportRequest,
  shelf: mentionsShelfFilter,
  stockFile: isStockBalancesRequest,
  stockList: isStockListRequest,
  stockQuestion: isStockQuestion,
  task: isTaskCreationRequest,
  warehousePaper: isWarehouseDocumentRequest,
};

/** What each request is, among all the things that a request can be. */
test.each([
  ['остатки', 'stockQuestion'],
  ['покажи остатки', 'stockQuestion'],
  ['сколько стоит доставка', ''],
  ['привезли насосы на склад, несколько штук', ''],
  ['сколько задач открыто', ''],
  ['сколько у нас просроченных дел', ''],
  ['сколько документов в папке', ''],
  ['сколько потратили на обеды', ''],
  ['сколько варить картошку', ''],
  ['сколько дрелей на складе', 'stockQuestion'],
  ['наши остатки в пдф', 'file fullSheet stockFile stockList warehousePaper'],
  ['остатки муки файлом', 'file stockFile warehousePaper'],
  ['остатки муки таблицей', 'file stockFile warehousePaper'],
  ['приходы и расходы за неделю', 'operations stockQuestion'],
  ['расход по муке за неделю', 'operations stockQuestion'],
  ['пришли расход муки за неделю', 'operations stockQuestion'],
  ['движения за вчера', 'day operations stockQuestion'],
  ['нужна свежая аналитика за вчера', 'day document period'],
  ['сдать аналитику за неделю', ''],
  ['остатки по складу в пдф', 'file fullSheet stockFile warehousePaper'],
  ['сводка за вчера в пдф', 'day document file period'],
  ['отчет по винтам в excel', 'document file period'],
  ['отчет по винтам в экселе', 'document file period'],
  ['выгрузи приходы за неделю', 'document file period'],
  ['выгрузи остатки и движения без муки', 'document file fullSheet period'],
  ['12 марта', 'bareDate day operations stockQuestion'],
  ['а за 5 числа', 'bareDate day operations stockQuestion'],
  ['ну вчера?', 'bareDate day operations stockQuestion'],
  ['что выдали сегодня', 'operations stockQuestion'],
  ['что вчера выдали', 'day operations stockQuestion'],
  ['что пришло 5 марта', 'day operations stockQuestion'],
  ['пришли мне списания за неделю', 'operations stockQuestion'],
  ['сколько в кассе 2', 'stockQuestion'],
  ['продажи за неделю', 'operations stockQuestion'],
  ['списания на прошлой неделе', 'operations stockQuestion'],
  ['что Вера вчера забирала', 'day operations stockQuestion'],
  ['расход кассы за неделю', 'operations stockQuestion'],
  ['расход 500 с кассы за неделю', ''],
  ['остаток корма на 1 декабря', 'day stockQuestion'],
  ['остаток корма на 10', ''],
  ['сегодня пришло 10 дрелей', ''],
  ['пришло сегодня 10 дрелей', ''],
  ['пришло сегодня утром 10 дрелей', ''],
  ['пришло 20 мешков цемента на склад по накладной 125', ''],
  ['что выдали 3 дня назад', 'operations stockQuestion'],
  ['запиши приход по накладной 77: молоко 20', ''],
  ['прикрепи файл к задаче покрасить забор', 'file'],
  ['купи молоко без лактозы', ''],
  ['добавь товар чай 20 пачек в раздел Зал', 'shelf'],
  ['верни Иванову долг 2000', ''],
  ['убери стулья в гараж', ''],
  ['убери стулья', 'edit'],
  ['спиши 2 лампы со склада, разбились при выдаче', ''],
  ['забрал сегодня два худи с выдачи', ''],
  ['поступил сегодня цемент, 5 мешков', ''],
  ['пришли сегодня дрели, запиши', ''],
  ['что на складе', 'fullSheet stockFile stockList stockQuestion'],
  ['сдаём смену', 'document fullSheet handover'],
  ['сделай накладную', 'document stockFile warehousePaper'],
  ['составь акт', 'document'],
  ['контракт', ''],
  ['p&l за март', 'finance'],
  ['ддс', 'finance'],
  ['только полку А1', 'edit shelf'],
  ['добавь колонку поставщик', 'column edit'],
  ['сохрани в pdf', 'edit file pdf'],
  ['надо сдать отчёт заказчику', ''],
  ['создай задачу подготовить отчёт', 'task'],
  ['дай список задач', ''],
  ['добавь фото в задачу', ''],
  ['', ''],
])('«%s»: %s', (text, kinds) => {
  // In «сводка за вчера в пдф» the word «вчера» gives day and «пдф» gives file. A file wanted of a
  // «сводка» gives period, and isDocumentRequest accepts statements, which adds document. The row
  // therefore expects «day document file period».
  const holds = Object.entries(TESTS).filter(([, test]) => test(text));
  // An empty list joins to '', so a row with '' demands that each of the checks says no. One
  // classifier that becomes too eager breaks such rows.
  expect(holds.map(([name]) => name).join(' ')).toBe(kinds);
});

// The check gets nothing but the text, so the wording alone has to separate an edit of the sheet
// from a new order.
describe('while the last sheet stands in the conversation', () => {
  // The verbs here also open edits, so a verb cannot decide by itself. «добавь бюджет» changes the
  // sheet, while «добавь бюджет Реклама» gives the budget a name and is no edit. In the same way
  // «верни саморезы» is an edit and «верни долг Иванову» is not.
  test.each([
    'добавь счёт Сбер',
    'добавь новый раздел Краски',
    'добавь бюджет Реклама',
    'добавь краску на полку Верх',
    'добавь описание цемента: хранить на полке',
    'добавь листовки',
    'измени название полки Верх на Низ',
    'измени раздел у цемента на Верх',
    'обнови счёт Сбер',
    'верни долг Иванову',
    'убери Петра из команды',
    'убери срок у ремонта',
    'покажи задачи без исполнителя',
    'запомни: поставщик возит только утром',
    'надо купить молоко без лактозы',
    'и Петру столько же',
  ])('«%s» is an order of its own', (text) => expect(isReportEditRequest(text)).toBe(false));

  // An edit needs no verb: «в экселе» and «а теперь ещё без саморезов» count as well.
  test.each([
    'добавь бюджет',
    'добавь бюджет в сводку',
    'добавь раздел ушло',
    'измени лист: только ушло',
    'пересобери по полкам',
    'скрой полку Верх',
    'убери полку Верх',
    'верни саморезы',
    'а теперь ещё без саморезов',
    'то же по кухне без муки',
    'сделай как должно, только остатки',
    'сделай без бюджета',
    'в экселе',
  ])('«%s» changes it', (text) => expect(isReportEditRequest(text)).toBe(true));
});

// «за 5-е» and «за 5 дней» both match FOR_A_DAY, and only the second is also a span. «на 5 полке»
// has a number but no «за», and «5 маек» starts much like «5 мая» without being a date.
test.each([
  ['отчет за 5-е', true],
  ['за 5 дней', false],
  ['за 3.04', true],
  ['позавчера', true],
  ['на 5 полке', false],
  ['пришло 5 маек', false],
])('«%s» names one day: %s', (text, names) => expect(mentionsSpecificDay(text)).toBe(names));

describe('filter words', () => {
  // The columns are the text, the words to include and the words to exclude. Several names are
  // chosen because they begin like something else: «мартини» like «март», «майкам» like «май»,
  // «наушникам» like «на». A pattern that tests only the beginning of a word would lose them.
  test.each([
    ['сводка без бюджета кроме проводов исключая кабель-канал', [], ['проводов', 'кабель-канал']],
    [
      'отчёт без масла сливочного и льняной ткани по кухне кроме цемента М500 за март',
      ['кухне'],
      ['масла сливочного', 'льняной ткани', 'цемента м500'],
    ],
    ['остатки кроме воды 0,5 и бокса 1', [], ['воды 0,5', 'бокса 1']],
    ['сводка по проводам и кабелям за 5 марта без бюджета', ['проводам', 'кабелям'], []],
    ['отчёт по винтам и наушникам за март', ['винтам', 'наушникам'], []],
    ['отчет по блокам за неделю', ['блокам'], []],
    ['покажи все блоки', [], []],
    ['выписка за всё время', [], []],
    ['выписка по гвоздям в мае', ['гвоздям'], []],
    ['выписка за 5 лет', [], []],
    ['майский отчёт по майкам', ['майкам'], []],
    ['отчёт за авг, только мартини', ['мартини'], []],
    ['выписка за третий квартал 2025 года', [], []],
    ['выписка во 2-м квартале', [], []],
    ['выписка с 5-го до 10-го марта', [], []],
    ['выгрузи приходы за неделю', [], []],
    ['сохрани сводку в пдф, пожалуйста', [], []],
    ['отчёт за 12.03.2026 по маркерам', ['маркерам'], []],
    ['отчёт за 05.03.2026 г. в pdf', [], []],
  ])('%s', (text, included, excluded) => {
    // toEqual compares the order too, so the words must come in the order of the text. Included
    // words are single: the parser splits at spaces.
    expect(parseIncludeTokens(text)).toEqual(included);
    // Excluded names stay whole phrases in lower case, as in «цемента м500». The list is cut at «
    // и » and at a comma followed by a space, so the comma inside «воды 0,5» does not split it.
    // «Бюджета» after «без» is a part of the report and is dropped.
    expect(parseExcludeTokens(text)).toEqual(excluded);
  });

  // Only the verb gives way to «без»; the noun keeps its ending and its capital, hence «без Масло
  // сливочное». The last four phrases are paired with themselves and must come back unchanged: in
  // «стулья убери в гараж», for one, the verb is followed by a place.
  test.each([
    ['Масло сливочное не надо', 'без Масло сливочное'],
    ['сахар, муку и нитки убери, пожалуйста', 'без сахар, муку и нитки, пожалуйста'],
    ['отчёт по кухне за неделю, муку тоже не включай', 'отчёт по кухне за неделю, без муку'],
    ['исключи нитки', 'без нитки'],
    ['и приход не нужен', 'и без приход'],
    ['убери расходы по кассе', 'без кассе'],
    ...['отчёт не нужен', 'больше ничего не надо', 'стулья убери в гараж', 'убери 2 лампы'].map((said) => [said, said]),
  ])('«%s» says «%s»', (said, plain) => expect(saidAsWithout(said)).toBe(plain));

  test('the subject is told by the name the records use', () => {
    // «что за» captures «синие», the map turns it into «АКБ», and normalizing gives lower case.
    expect(parseSubjectFilter('что за синие у нас', { синие: 'АКБ' })).toBe('акб');
    // Only the one word after «по» is tried. «нашим» names no item, and the search does not move
    // on to «болтам».
    expect(parseSubjectFilter('отчёт по нашим болтам')).toBe(null);
    expect(parseSubjectFilter('какие болты есть')).toBe('болты');
    // «по» must not take «остаткам» as the subject, so the pattern skips it there and reads the
    // word after «остаткам» instead.
    expect(parseSubjectFilter('отчёт по остаткам болтов')).toBe('болтов');
  });
});

// null and '' are different answers: «создай задачник» gives null, «создай задачу» gives an empty
// task text. A plain truthiness test on the result would merge them. The person and the adjective
// before «задачу» do not get into the text.
test.each([
  ['создай задачу: купить цемент', 'купить цемент'],
  ['Поставь, пожалуйста, задачу', null],
  ['поставь пожалуйста Семёну Петрову срочную задачу проверить склад', 'проверить склад'],
  ['дай Семёну задачу помыть пол', 'помыть пол'],
  ['заведи задачи — закрыть кассу', 'закрыть кассу'],
  ['создай задачник', null],
  ['создай задачу', ''],
])('the task of «%s» is %j', (text, task) => expect(extractTaskRequestText(text)).toBe(task));

// «кассы» is a money word, but the phrase opens with «Переведи» and a number, which books money,
// and «Подотчет» does not match REPORT. The second phrase has the report word «Ведомость», yet
// «расходникам» is not money.
test.each(['Переведи 1000 с кассы объекта на счёт Подотчет прораба за март', 'Ведомость по расходникам'])(
  'an account or a shelf asks for no report on money: «%s»',
  (text) => expect([isFinanceReportRequest(text), isOperationsReportRequest(text)]).toEqual([false, false]),
);
