import { isDebt, isMoneyAccount } from '../../../core/money/ledger.ts';
import { isSameValue } from '../../../core/records/sameValue.ts';
import type { Passage } from '../../../core/text/editText.ts';
import { nameStems } from '../../../core/text/matchNames.ts';
import { normalizeForMatch, normalizeText, trimText } from '../../../core/text/normalizeText.ts';
import { allMatches, russian, says } from '../../../core/text/russianPattern.ts';
import { UNIT_WORD, unitOfWord } from '../../../core/text/unitWords.ts';
import type { Asset } from '../../../core/warehouse/warehouseTypes.ts';
import { isRecordingAction } from '../actions/actionTypes.ts';
import { FOREIGN_CURRENCY } from '../parser/money/accounts.ts';
import { listenExactly, listenTo, recordsHeard, saysAll } from './heard.ts';
import type { Fault } from './readCall.ts';
import { ADDED, NAMES_RECORD } from './readFields.ts';
import type { ActionPayload, ProposedAction } from './requestTypes.ts';
import { type Answer, balancesOf, itemOf, numbersOf, peopleOf, recordsOf, wordsOf } from './said.ts';
import { followsFrom, longNumbersIn, numbersIn } from './saidNumbers.ts';
import { isDayNamed } from './saidTime.ts';
import { accountsTold, goodsTold } from './saidWays.ts';

/** Why a call that could be carried out may be wrong, in words for the model; null where nothing speaks against it. */
type Doubt = (action: ProposedAction, answer: Answer) => string | null;

/**
 * What makes an answer of a language model doubtful: the model hears of it once, and if it stays with its answer, the user
 * sees the card before anything is stored. A right answer that is doubted costs the user that card, so these are few, and
 * they hold only what nobody has said at all, or has said otherwise.
 */
const DOUBTS: Readonly<Record<string, Doubt>> = {
  /** A change where somebody only asks. */
  question: (_action, { said }) => (said.isQuestion ? 'человек только спрашивает: ответь ему' : null),

  /** A number that neither the user nor the records have named, also a phone or a sum in a text. */
  number(action, { said, records }) {
    const { payload } = action;
    const known = [...numbersIn(said.spoken), ...balancesOf(action, records)];
    // «Десятка» may be ten thousand roubles, and half a kilo 500 grams.
    const factor = isMoneyAccount(itemOf(payload, records)) ? 0.001 : 1000;
    // Of one thing nobody says how many.
    const isKnown = (one: number) => one === 1 || followsFrom(one, known) || followsFrom(one * factor, known);
    const read = longNumbersIn([said.read, ...linesOf(action, records)].join('\n'));
    const written = longNumbersIn(wordsOf(payload)).filter((one) => !read.includes(one));
    const stranger = [...numbersOf(payload), ...written.map(Number)].find((one) => !isKnown(one));
    return stranger === undefined ? null : `число ${stranger} человек не называл, и из записей оно не следует`;
  },

  /** Dollars that are booked as roubles, and a new card in pieces for what was weighed. */
  unit({ type, payload }, { said, records }) {
    const item = itemOf(payload, records);
    const isForeign = says(`${said.spoken} ${item?.name}`, FOREIGN);
    const units = allMatches(said.text, COUNTED_IN).map(([, unit]) => unitOfWord(unit));
    const isOther = isMoneyAccount(item)
      ? said.currency === 'RUB' && says(payload.unit, FOREIGN) !== isForeign
      : type === 'CREATE_ASSET_DRAFT' &&
        units.length > 0 &&
        !units.includes(unitOfWord(trimText(payload.unit) || 'шт'));
    return isOther ? 'человек назвал другую единицу или валюту, проверь unit' : null;
  },

  /** A day or an hour that nobody has named. */
  day({ payload }, { said, records }) {
    const due = trimText(payload.due_date);
    const isOwn = records.tasks.some(({ id, due_date }) => id === payload.id && due_date?.startsWith(due.slice(0, 10)));
    return !due || isOwn || isDayNamed(due, said.spoken, said) ? null : `срок ${due} человек не называл`;
  },

  /** Somebody whom neither the user nor the records have named. */
  person({ payload }, { said, records }) {
    const present = records.tasks.find(({ id }) => id === payload.id)?.assignee_name ?? '';
    const stranger = peopleOf(payload, records).find(
      ({ id, full_name }) => !said.people.has(id) && !present.includes(full_name),
    );
    return stranger ? `человека по имени ${stranger.full_name} никто не называл` : null;
  },

  /** A record, while the words name another one that the whole answer leaves out, or only the task beside it. */
  record(action, { actions, said, records }) {
    const [heard, ever] = [listenExactly(said.text), listenTo(said.spoken)];
    const taken = actions.flatMap((one) => recordsOf(one, records));
    const explained = taken.flatMap(({ name }) => ever(name));
    for (const { id, name, kind } of recordsOf(action, records)) {
      const own = [name, ...(records.lines.get(id) ?? [])].flatMap(ever);
      const isBeside = kind === 'tasks' && taken.some((other) => other.kind === kind && heard(other.name).length > 0);
      if (own.length === 0 && isBeside) return `о «${name}» человек не говорил`;
      const better = records.named.find((other) => {
        const words = other.kind === kind && !taken.includes(other) ? heard(other.name) : [];
        return words.some((word) => !explained.includes(word)) && own.every((word) => words.includes(word));
      });
      if (better) return `это «${name}», а человек говорит скорее о «${better.name}», ${better.id}`;
    }
    return null;
  },

  /** A whole task that is closed for one of its steps. */
  step(action, { said, records }) {
    const { status, proposed_status } = action.payload;
    const heard = listenTo(said.text);
    const whole = recordsOf(action, records).flatMap(({ name }) => heard(name));
    const isMeant = (line: string) => heard(line).length + Number(saysAll(said.text, line)) > whole.length;
    const step = linesOf(action, records).find(isMeant);
    return step && (status ?? proposed_status) === 'done' ? `человек говорит только о «${step}»` : null;
  },

  /** Money that is paid past the debt to whoever gets it, or a debt that gets less while no account pays. */
  debt({ payload }, { said, records }) {
    const item = itemOf(payload, records);
    const isPaid = isMoneyAccount(item) && ['issued', 'consumed'].includes(trimText(payload.event_type));
    const isNamed = ({ name }: Asset) => {
      const creditor = normalizeForMatch(name.replace(DEBT, ''));
      return creditor.length > 2 && ` ${normalizeForMatch(said.text)}`.includes(` ${creditor}`);
    };
    const debt = isPaid && records.assets.find((one) => isDebt(one) && (one === item || isNamed(one)));
    return debt ? `«${debt.name}» гасит PAY_DEBT, с одного из счетов` : null;
  },

  /** Money that went the other way than was said: «на карту», «из сейфа». */
  account({ type, payload }, { actions, said, records }) {
    const isMoney = type === MOVEMENT && isMoneyAccount(itemOf(payload, records));
    const told = isMoney ? accountsTold(said.text, records.assets) : [];
    const booked = actions.map(({ payload: one }) => ({
      item: itemOf(one, records),
      comes: one.event_type === 'received',
    }));
    const isBooked = ({ accounts, comes }: (typeof told)[number]) =>
      booked.some((one) => one.comes === comes && accounts.some((account) => account === one.item));
    return told.every(isBooked) ? null : 'человек назвал счета иначе';
  },

  /** Goods that went the other way than was said. */
  direction(action, { actions, said, records }) {
    const told = goodsTold(said.text);
    const isMoved = !isMoneyAccount(itemOf(action.payload, records)) && !['', 'transferred'].includes(bookedAs(action));
    // «Молока ушло 10 литров, сварили 2 сыра»: one answer may hold both.
    return isMoved && told.length > 0 && !actions.some((one) => told.includes(bookedAs(one)))
      ? `по словам человека это ${told.join(' или ')}. Движение записывает ${MOVEMENT}, остаток UPDATE_ASSET_DRAFT`
      : null;
  },

  /** A new card for what has one. */
  'new card'({ type, payload }, { records }) {
    const words = nameStems(trimText(payload.name ?? payload.title)).split(' ');
    const isSame = (name: string) => words.every((word) => nameStems(name).split(' ').includes(word));
    const present = NEW[type] && records.named.find(({ kind, name }) => kind.startsWith(NEW[type]) && isSame(name));
    return present ? `«${present.name}» уже есть: ${present.id}. Вторую заводи, только если человек хочет две` : null;
  },

  /** A task for what is done, «Купить замок» after «купили замок», or can be done at once: «Списать замок». */
  'needless task'({ type, payload }, { said, records }) {
    const [, stem] = (type === 'CREATE_TASK_DRAFT' && normalizeText(payload.title).match(INFINITIVE)) || [];
    if (!stem || says(said.text, russian`\<${stem}(?:ть|ти)`)) return null;
    if (says(said.text, russian`\<${stem}(?:л[аио]?|н[аоы]?)\>`)) return 'человек говорит, что это уже сделано';
    const isForLater = payload.due_date || peopleOf(payload, records).length > 0;
    const isOwnWork = OWN_WORK.includes(stem) && recordsHeard(records.named, trimText(payload.title)).length > 0;
    return isOwnWork && !isForLater ? 'это делает сразу другой инструмент' : null;
  },

  /** A passage that gives way although nobody has spoken of it. */
  passage(action, { said, records }) {
    const heard = listenTo(said.spoken);
    const lineOf = (quote: string) => linesOf(action, records).find((line) => line.includes(quote)) ?? quote;
    const passages = (action.payload.replace ?? []) as Passage[];
    // «Начало в 22:00» for «Начало в 21:30»: no word gives way.
    const strange = passages.find(({ old, new: next = '' }) => heard(lineOf(old)).length === 0 && !saysAll(next, old));
    return strange ? `о «${strange.old}» человек не говорил` : null;
  },

  /** A text that is replaced whole, or what weak models fill in beside a change: blanks, and half of the old name. */
  loss(action, { records }) {
    const { type, payload } = action;
    const [own] = recordsOf(action, records);
    const isFilled = ([field, value]: [string, unknown]) =>
      value === null || value === '' || (NAMES.includes(field) && saysAll(own?.name ?? '', String(value)));
    const changed = Object.entries(decisive(action)).filter(([field]) => !NAMES_RECORD.test(field));
    const isTextGone = ADDED.some(([field, mark]) => field in payload && payload[mark] === undefined);
    return type.startsWith('UPDATE_') && (isTextGone || (changed.length > 1 && changed.some(isFilled)))
      ? 'прежний текст, название или поле пропадёт. Присылай только то, о чём просили'
      : null;
  },

  /** One call twice. */
  repeat(action, { actions }) {
    return actions.filter((other) => isSameOrder(other, action)).length > 1
      ? 'вызов повторён дважды. Напиши его один раз, с общим количеством, если имелись в виду оба'
      : null;
  },
};

/** What only the records can tell. */
const WITHOUT_WORDS = ['new card', 'loss', 'repeat'];

/** What is doubtful about one action of an answer. */
export const doubtsOf = (action: ProposedAction, answer: Answer): Fault[] =>
  Object.entries(DOUBTS).flatMap(([check, doubt]) => {
    const isJudged = isRecordingAction(action) && (answer.said.isUnderstood || WITHOUT_WORDS.includes(check));
    const told = isJudged && doubt(action, answer);
    return told ? [{ check, told: `${action.type}: ${told}` }] : [];
  });

const MOVEMENT = 'CREATE_INVENTORY_EVENT_DRAFT';

const COUNTED_IN = russian`\d ?(${UNIT_WORD})`;
const DEBT = /долг[а-яё]{0,2}/i;

const bookedAs = ({ type, payload }: ProposedAction): string =>
  type === 'UPDATE_ASSET_DRAFT' && 'quantity' in payload ? 'quantity' : trimText(payload.event_type);

const NEW: Readonly<Record<string, string>> = {
  CREATE_ASSET_DRAFT: 'assets',
  CREATE_ASSET_SECTION_DRAFT: 'asset_sections',
  CREATE_TASK_DRAFT: 'tasks',
};

const FOREIGN = russian`${FOREIGN_CURRENCY}`;
/** «Забрать коронки» */
const INFINITIVE = /^([а-яё]{3,20}?)(?:ть|ти)(?:ся)?(?![а-яё])/;

/** What the assistant does itself with a record. */
const OWN_WORK = ['списа', 'выда', 'отмени', 'закры', 'удали'];

const NAMES = ['name', 'title'];

const linesOf = ({ payload }: ProposedAction, { lines }: Answer['records']) => lines.get(payload.id) ?? [];

/** Names beside ids, places and notes make no other order of one. */
const BESIDE = /^_|_(?:match|name|location)$|^(?:note|unit)$/;

interface Order {
  type: string;
  payload?: ActionPayload;
}

export const decisive = ({ payload = {} }: Order) =>
  Object.fromEntries(Object.entries(payload).filter(([key]) => !BESIDE.test(key)));

const isSameOrder = (one: Order, other: Order): boolean =>
  one.type === other.type && isSameValue(decisive(one), decisive(other));
