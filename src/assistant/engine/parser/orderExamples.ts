import { isMoneyAccount } from '../../../core/money/ledger.ts';
import { itemStems, nameStems } from '../../../core/text/matchNames.ts';
import { russian, says } from '../../../core/text/russianPattern.ts';
import { UNIT_WORD } from '../../../core/text/unitWords.ts';
import { isStockItem } from '../../../core/warehouse/stockItems.ts';
import { isFinanceReportRequest } from '../../../reports/requests/documentRequests.ts';
import type { ProposedAction } from '../orchestrator/requestTypes.ts';
import { wantsAnswer } from '../requests/questions.ts';
import { isStockInfoRequest } from '../requests/stockInfoRequest.ts';
import type { IntentContext, KnownTask } from './intentTypes.ts';
import { parseLocalIntent } from './parseLocalIntent.ts';

type Topic = 'money' | 'goods' | 'tasks';

/** What somebody has spoken of who was not understood; the first that fits counts. */
const TOPICS: readonly [Topic, RegExp][] = [
  [
    'money',
    russian`руб|₽|\<(?:касс|счет[аеу]?\>|счета[хм]\>|деньг|денег|бюджет|баланс|расход(?!ник)|долг|должн|оплат|заплат|зарплат|аванс|выручк|наличн|потрат|купил|перев[ео]д)`,
  ],
  [
    'goods',
    russian`\<(?:склад|полк|остат|остал|выда|спис|спиш|прив[ео]з|пришл|товар|материал|инструмент)|\d ?${UNIT_WORD}\>`,
  ],
  ['tasks', russian`\<(?:задач|поруч|напомн|срок|дедлайн|просроч|сделать|дела\>|отлож|перенес|назнач)`],
];

const EXAMPLES_GIVEN = 2;
const TEXT_READ = 500;

/**
 * Orders and questions that work, of the kind that was spoken of, with the workspace's own records. Each is read by the
 * parser before it is offered.
 */
export function orderExamples(
  said: string,
  context: IntentContext,
  allows: (action: Pick<ProposedAction, 'type' | 'payload'>) => boolean,
): string[] {
  const text = said.slice(0, TEXT_READ);
  const topic = TOPICS.find(([, words]) => says(text, words))?.[0];
  const { orders, questions } = sentences(text, context);
  const asked = topic ?? topicNamed(text, context);
  const ofKind = wantsAnswer(text) ? questions : orders;
  const wanted = asked ? ofKind[asked] : [ofKind.tasks[0], ofKind.goods[0], ofKind.money[0]];
  const works = (example: string) => {
    if (isFinanceReportRequest(example)) return allows({ type: 'GENERATE_DOCUMENT', payload: {} });
    if (isStockInfoRequest(example)) return allows({ type: 'QUERY_WORKSPACE', payload: { entity: 'assets' } });
    const actions = parseLocalIntent(example, context)?.actions ?? [];
    return actions.length > 0 && actions.every(allows);
  };
  const examples: string[] = [];
  for (const example of [...wanted, ...orders.tasks, ...questions.tasks]) {
    if (examples.length === EXAMPLES_GIVEN || (examples.length > 0 && !wanted.includes(example))) break;
    if (!examples.includes(example) && works(example)) examples.push(example);
  }
  return examples;
}

/** Whoever names an account speaks of money, whatever the words around it. */
function topicNamed(text: string, { assets, tasks = [] }: IntentContext): Topic | null {
  if (mentioned(assets.filter(isMoneyAccount), text)) return 'money';
  if (mentionedTask(tasks, text)) return 'tasks';
  return mentioned(assets.filter(isStockItem), text) ? 'goods' : null;
}

const mentionedTask = (tasks: readonly KnownTask[], text: string): string | undefined =>
  mentioned(
    tasks.map(({ title }) => ({ name: title })),
    text,
  )?.name;

type Sentences = Record<Topic, string[]>;

function sentences(text: string, { assets, sections, tasks = [] }: IntentContext) {
  const accounts = assets.filter(({ kind }) => kind === 'account').toSorted((a, b) => b.quantity - a.quantity);
  const goods = assets.filter(isStockItem);
  const till = accounts.find(({ name }) => says(name, TILL));
  const account = (mentioned(accounts, text) ?? till ?? accounts[0])?.name;
  const item = mentioned(goods, text) ?? goods.find(({ quantity }) => quantity > 0) ?? goods[0];
  const shelf = (sections.find(({ id }) => id === item?.section_id) ?? sections[0])?.name;
  const meant = mentionedTask(tasks, text);
  // «5 пачка» is no Russian.
  const counted = item && (/^[а-я]{1,3}$/.test(item.unit) ? `${item.unit} ${item.name}` : item.name);
  const [sum] = text.match(SUM) ?? [];
  const orders: Sentences = {
    money: account
      ? [
          `расход ${sum ?? 850} ${called(account, 'с кассы', 'со счёта')}`,
          `приход ${sum ?? 1000} ${called(account, 'в кассу', 'на счёт')}`,
        ]
      : ['добавь кассу Основная'],
    goods: item
      ? [`пришло 5 ${counted} на ${shelf ?? 'склад'}`, `спиши 1 ${counted} с полки ${shelf}, брак`]
      : [shelf ? `добавь позицию Цемент в раздел ${shelf}` : 'создай раздел Склад'],
    tasks: [
      ...(meant ? [`закрой задачу ${meant}`] : []),
      `создай задачу: ${item ? `проверить остаток ${item.name}` : 'купить цемент'} на завтра`,
      ...tasks.slice(0, 1).map(({ title }) => `закрой задачу ${title}`),
    ],
  };
  const questions: Sentences = {
    money: [
      ...(says(text, SPENT) ? ['финансовый отчёт за месяц в pdf'] : []),
      ...(account ? [`сколько денег ${called(account, 'в кассе', 'на счёте')}`] : []),
      'сколько денег на счетах',
    ],
    goods: [...(shelf ? [`что осталось на полке ${shelf}`] : []), 'покажи остатки'],
    tasks: ['какие задачи в работе', 'что просрочено'],
  };
  return { orders, questions };
}

/** «Касса лавки» → «с кассы лавки», «Сбер» → «со счёта Сбер» */
const called = (account: string, ofTill: string, ofAccount: string): string =>
  says(account, TILL) ? account.replace(TILL, ofTill) : `${ofAccount} ${account}`;
/** A sum that was spoken of goes into the examples. */
const SUM = russian`\d[\d ]{1,12}\d`;
const SPENT = russian`расход|потрат|доход|заработ|прибыл`;
const TILL = russian`^касса(?= |$)`;

/** The one that shares most words with the text. */
function mentioned<Item extends { name: string }>(items: readonly Item[], text: string): Item | undefined {
  const said = new Set(nameStems(text).split(' '));
  const shared = (item: Item) =>
    itemStems(item)
      .split(' ')
      .filter((word) => word.length > 2 && said.has(word)).length;
  const [first] = items
    .map((item) => ({ item, words: shared(item) }))
    .filter(({ words }) => words > 0)
    .sort((one, other) => other.words - one.words);
  return first?.item;
}
