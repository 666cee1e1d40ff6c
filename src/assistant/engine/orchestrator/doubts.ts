import { parseBookCurrency } from '../../../core/money/currencies.ts';
import { isDebt, isMoneyAccount } from '../../../core/money/ledger.ts';
import { isSameValue } from '../../../core/records/sameValue.ts';
import type { Passage } from '../../../core/text/editText.ts';
import { nameStems } from '../../../core/text/matchNames.ts';
import { normalizeText, trimText } from '../../../core/text/normalizeText.ts';
import { numeralsToDigits, sizesToDigits } from '../../../core/text/numerals.ts';
import { russian, says } from '../../../core/text/russianPattern.ts';
import { isMeasuredUnit, UNIT_WORD, unitOfWord } from '../../../core/text/unitWords.ts';
import { isRecordingAction } from '../actions/actionTypes.ts';
import { moneyAssetKind } from '../actions/moneyAssetKind.ts';
import { wordsInstead } from '../parser/wordsInstead.ts';
import { wantsAnswer } from '../requests/questions.ts';
import { isOnlyTalk } from '../requests/smallTalk.ts';
import { listenExactly, listenTo, saysAll, saysHalf } from './heard.ts';
import type { Fault } from './readCall.ts';
import type { ActionPayload, ProposedAction } from './requestTypes.ts';
import { type Answer, itemOf, numbersKnown, numbersOf, peopleOf, recordsOf } from './said.ts';
import { followsFrom, longNumbersIn, numbersIn } from './saidNumbers.ts';
import { isDayNamed } from './saidTime.ts';
import {
  ACCOUNT,
  CAME,
  CORRECTED,
  COUNTED,
  FOREIGN,
  INFINITIVE,
  INSTEAD,
  OWED,
  RENAMES,
  TAKES_AWAY,
  TO_BUY,
  TO_DO,
  WENT,
} from './saidWords.ts';

/** Why a call that could be carried out may be wrong, in words for the model; null where nothing speaks against it. */
type Doubt = (action: ProposedAction, answer: Answer) => string | null;

/**
 * What makes an answer of a language model doubtful: the model hears of it once, and if it stays with its answer, the user
 * sees the card before anything is stored. A right answer that is doubted costs the user that card, so these are few, and
 * they hold only what nobody has said at all, or has said otherwise.
 */
const DOUBTS: Readonly<Record<string, Doubt>> = {
  /** A number that neither the user nor the records have named. */
  number(action, { said, records }) {
    const { payload } = action;
    const item = itemOf(payload, records);
    const [named, balances] = [numbersIn(said.spoken), numbersKnown(action, records)];
    // «Десятку» are ten thousand roubles, and half a kilo 500 grams.
    const factors = isMoneyAccount(item) ? [1, 1000] : [1, 1000, 0.001];
    // «Кило дрожжей», «дрель»
    const isOne = !isMeasuredUnit(trimText(item?.unit ?? payload.unit) || 'шт') || says(said.text, UNIT);
    const isSum = (one: number) =>
      payload.quantity === one && balances.some((old) => followsFrom(one - old, named, []));
    const isKnown = (one: number) => followsFrom(one, named, balances, factors) || (one === 1 && isOne) || isSum(one);
    const stranger = numbersOf(payload).find((one) => !isKnown(one));
    return stranger === undefined ? null : `число ${stranger} человек не называл, и из записей оно не следует`;
  },

  /** Dollars that were said and are booked in the currency of the books, or the other way round. */
  currency({ payload }, { said, records }) {
    const item = itemOf(payload, records);
    const isMoney = isMoneyAccount(item) || moneyAssetKind(payload) !== null;
    if (!isMoney || parseBookCurrency(said.currency) !== 'RUB') return null;
    const isForeign = says(payload.unit, FOREIGN);
    return isForeign === says(`${said.spoken} ${item?.name}`, FOREIGN)
      ? null
      : 'человек назвал другую валюту, проверь unit';
  },

  /** Four pieces of something new, though kilos were said. */
  unit({ type, payload }, { said }) {
    const [, unit] =
      numeralsToDigits(said.text).match(new RegExp(`(?<!\\d)${payload.quantity} ?([а-яё³²]+)`, 'i')) ?? [];
    const told = unitOfWord(unit);
    const isOther = told && told !== (unitOfWord(trimText(payload.unit)) ?? 'шт');
    return type === 'CREATE_ASSET_DRAFT' && isOther ? `человек считает в ${told}: укажи unit` : null;
  },

  /** A phone or the number of a contract that stands nowhere. */
  digits({ payload }, { said }) {
    const { title, name, description, content, note, checklist, replace } = payload;
    const written = JSON.stringify([title, name, description, content, note, checklist, replace]);
    const known = longNumbersIn(said.read);
    const stranger = longNumbersIn(written).find((one) => !known.some((other) => other.endsWith(one.slice(-PHONE))));
    return stranger ? `номера ${stranger} никто не называл` : null;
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
    if (payload.mode === 'add' && says(said.text, INSTEAD)) return 'человек просит заменить людей: mode replace';
    return stranger ? `человека по имени ${stranger.full_name} никто не называл` : null;
  },

  /** A record, while the words name another one better. */
  record(action, { said, records, free }) {
    const [heard, ever] = [listenExactly(said.text), listenTo(said.spoken)];
    for (const { name, kind } of recordsOf(action, records)) {
      const own = ever(name);
      const better = free(kind).find((other) => {
        const words = heard(other.name);
        return words.length > own.length && own.every((word) => words.includes(word));
      });
      if (better) return `это «${name}», а человек говорит скорее о «${better.name}», ${better.id}`;
    }
    return null;
  },

  /** Another line of a text than the one that was named, or a whole task for one of its steps. */
  line({ payload }, { said, records }) {
    const [heard, ever] = [listenExactly(said.text), listenTo(said.spoken)];
    const lines = records.lines.get(payload.id) ?? [];
    const quoted = ((payload.replace ?? []) as Passage[]).flatMap(
      ({ old }) => lines.find((one) => one.includes(old)) ?? [],
    );
    const closed = payload.status === 'done' ? records.tasks.filter(({ id }) => id === payload.id) : [];
    const subject = [...quoted, ...closed.map(({ title }) => title)].join(' ');
    const own = ever(subject);
    const better = lines.find((line) => {
      const words = quoted.includes(line) ? [] : heard(line);
      return words.length > own.length && own.every((word) => words.includes(word));
    });
    return subject && better ? `человек говорит скорее о «${better}»` : null;
  },

  /** One of two sorts of goods that the words don't tell apart. */
  sort(action, { said, records, free }) {
    const [heard, ever] = [listenExactly(said.text), listenTo(said.spoken)];
    const sizes = numbersIn(sizesToDigits(said.spoken));
    const isTold = (name: string) =>
      saysAll(said.spoken, name) || numbersIn(name).some((size) => sizes.includes(size)) || heard(name).length === 0;
    for (const { name } of recordsOf(action, records).filter((one) => one.kind === GOODS && !isTold(one.name))) {
      const isLike = (other: string) =>
        isSameValue(heard(other), heard(name)) && ever(other).length >= ever(name).length;
      const like = free(GOODS).find((other) => isLike(other.name));
      if (like) return `под эти слова подходит и «${like.name}», ${like.id}: спроси, что имеется в виду`;
    }
    return null;
  },

  /** A record that nobody has spoken of, beside one that was named. */
  beside(action, { actions, said, records }) {
    const heard = listenTo(said.spoken);
    const isNamed = ({ name }: { name: string }) => heard(name).length > 0;
    const own = recordsOf(action, records).filter(({ kind }) => !MONEY.test(kind));
    const others = actions.filter((one) => one !== action).flatMap((one) => recordsOf(one, records));
    const unnamed = own.find(
      (one) => !isNamed(one) && others.some((other) => other.kind === one.kind && isNamed(other)),
    );
    return unnamed ? `о «${unnamed.name}» человек не говорил` : null;
  },

  /** Goods that went the other way than was said, or that were only counted. */
  direction({ type, payload }, { said, records, actions }) {
    const item = itemOf(payload, records);
    const [came, went] = [says(said.text, CAME), says(said.text, WENT)];
    if (type !== MOVEMENT || !item || isMoneyAccount(item) || (came && went)) return null;
    const isNew = actions.some((one) => one.type === NEW_SHELF && one.payload.name === payload.target_location);
    const isShelf = isNew || records.named.some(({ kind, name }) => kind === SHELF && name === payload.target_location);
    if (payload.event_type === 'transferred') return isShelf ? null : NO_SHELF;
    const isCount = says(said.text, COUNTED) && numbersIn(said.text).includes(Number(payload.quantity_change));
    if (isCount && !came && !went) return ONLY_COUNTED;
    return (payload.event_type === 'received' ? went : came) ? OTHER_WAY : null;
  },

  /** A new balance, though something has only come or gone. */
  balance({ type, payload }, { said }) {
    const isSet = type === 'UPDATE_ASSET_DRAFT' && ('quantity' in payload || payload.status === 'written_off');
    return isSet && !says(said.text, COUNTED) && !says(said.text, CORRECTED) ? MOVED : null;
  },

  /** Money that is booked into the account that it was taken from, and a debt that stays as it was. */
  money({ type, payload }, { said, records, free }) {
    const item = itemOf(payload, records);
    if (type !== MOVEMENT || !item || !isMoneyAccount(item)) return null;
    const comes = payload.event_type === 'received';
    const [account] = nameStems(item.name).split(' ');
    const isSaid =
      /^[а-я]{3,}$/.test(account) && says(said.text, russian`\<(?:${comes ? 'из|со?' : 'во?|на'}) ${account}`);
    // Nobody pays back more than is owed.
    const owed = free(DEBT).filter(
      ({ id }) => (itemOf({ id }, records)?.quantity ?? 0) >= Number(payload.quantity_change),
    );
    const isOwed = says(said.text, OWED) || owed.some(({ name }) => saysHalf(said.text, name.replace(/долг/i, '')));
    const isOther = comes ? isDebt(item) && !says(said.text, OWED) : isOwed || isDebt(item);
    return isSaid || isOther ? OTHER_MONEY : null;
  },

  /** One of several accounts, though nobody has spoken of any. */
  account({ type, payload }, { said, records }) {
    const item = itemOf(payload, records);
    if (type !== MOVEMENT || !item || !isMoneyAccount(item) || isDebt(item)) return null;
    const isOnly = records.assets.filter((one) => isMoneyAccount(one) && !isDebt(one)).length === 1;
    const isNamed = says(said.spoken, ACCOUNT) || listenTo(said.spoken)(item.name).length > 0;
    return isOnly || isNamed ? null : 'человек не назвал счёт: спроси, какой';
  },

  /** A new card for what has one, or for what is still to be bought. */
  'new card'({ type, payload }, { records, said }) {
    if (type === 'CREATE_ASSET_DRAFT' && says(said.text, TO_BUY) && !says(said.text, CAME))
      return 'этого ещё нет, это надо купить: CREATE_TASK_DRAFT';
    const kind = NEW[type];
    const name = trimText(payload.name ?? payload.title);
    const isSame = (one: string) =>
      nameStems(one) === nameStems(name) ||
      (saysAll(one, name) && marksIn(name).every((mark) => marksIn(one).includes(mark)));
    const present = kind && records.named.find((one) => one.kind.startsWith(kind) && isSame(one.name));
    return present ? `«${present.name}» уже есть: ${present.id}. Вторую заводи, только если человек хочет две` : null;
  },

  /** A task for what is done. */
  'done work'({ type, payload }, { said }) {
    if (type !== 'CREATE_TASK_DRAFT') return null;
    if ((says(said.text, CAME) || says(said.text, WENT)) && !says(said.text, TO_DO)) return `это движение: ${MOVEMENT}`;
    const [, stem] = normalizeText(payload.title).match(INFINITIVE) ?? [];
    if (!stem) return null;
    const isDone = says(said.text, russian`\<${stem}(?:л[аио]?|н[аоы]?)\>`);
    return isDone && !says(said.text, russian`\<${stem}(?:ть|ти)`) ? 'человек говорит, что это уже сделано' : null;
  },

  /** Something emptied, renamed or replaced, though nobody asked for that. */
  loss(action, { said }) {
    const { type, payload } = action;
    if (!type.startsWith('UPDATE_')) return null;
    // Weak models fill in a name beside what they change. One that comes alone is meant.
    const isBeside = (payload.title || payload.name) && Object.keys(decisive(action)).some((key) => !NAMES.test(key));
    if (isBeside && !says(said.spoken, RENAMES)) return 'человек не просил менять название';
    const isTextGone = TEXTS.some((field) => payload[field] === '' || isSameValue(payload[field], []));
    const isEmptied = Object.values(payload).some((value) => value === '' || value === null);
    const isReplaced = Boolean(payload.description || payload.content) && payload._adds_text === undefined;
    return isTextGone || ((isEmptied || isReplaced) && !says(said.spoken, TAKES_AWAY))
      ? 'человек не просил ничего убирать: прежнее должно остаться'
      : null;
  },

  /** A change, though nobody has ordered or told anything, and a new movement in place of a corrected one. */
  order({ type }, { said }) {
    const isTalk = said.last === said.text && isOnlyTalk(said.last);
    if (isTalk || wantsAnswer(said.last)) return 'человек ничего не поручал: ответь словами';
    const isCorrection = said.offered.length === 0 && wordsInstead(said.text, '') !== null;
    return type === MOVEMENT && isCorrection ? 'человек исправляет записанное: UPDATE_INVENTORY_EVENT_DRAFT' : null;
  },

  /** One call twice. */
  repeat(action, { actions }) {
    return actions.filter((other) => isSameOrder(other, action)).length > 1
      ? 'вызов повторён дважды. Напиши его один раз, с общим количеством, если имелись в виду оба'
      : null;
  },
};

/** What only the records can tell: words say nothing of what a picture shows. */
const WITHOUT_WORDS = ['new card', 'repeat'];

/** What is doubtful about one action of an answer. */
export const doubtsOf = (action: ProposedAction, answer: Omit<Answer, 'free'>): Fault[] => {
  const taken = answer.actions.flatMap((one) => recordsOf(one, answer.records));
  const free = (kind: string) =>
    answer.records.named.filter((one) => one.kind === kind && !taken.some(({ id }) => id === one.id));
  return Object.entries(DOUBTS).flatMap(([check, doubt]) => {
    const isJudged = isRecordingAction(action) && (!answer.said.hasPictures || WITHOUT_WORDS.includes(check));
    const told = isJudged && doubt(action, { ...answer, free });
    return told ? [{ check, told: `${action.type}: ${told}` }] : [];
  });
};

/** Names beside ids, places and notes make no other order of one. */
const BESIDE = /^_|_(?:match|name|location)$|^(?:note|unit)$/;

interface Order {
  type: string;
  payload?: ActionPayload;
}

const decisive = ({ payload = {} }: Order) =>
  Object.fromEntries(Object.entries(payload).filter(([key]) => !BESIDE.test(key)));

export const isSameOrder = (one: Order, other: Order): boolean =>
  one.type === other.type && isSameValue(decisive(one), decisive(other));

/** «Стеллаж 3» is no «Стеллаж 2», and «Ячейки В» are no «Ячейки Б». */
const marksIn = (name: string): string[] =>
  normalizeText(name).match(/(?<![\p{L}\d])[\p{L}\d]{1,2}(?![\p{L}\d])/gu) ?? [];

/** «+7» and «8» begin the same phone. */
const PHONE = 10;
const NAMES = /^(?:id|name|title)$/;

const MOVEMENT = 'CREATE_INVENTORY_EVENT_DRAFT';
const NEW_SHELF = 'CREATE_ASSET_SECTION_DRAFT';
const NEW: Readonly<Record<string, string>> = {
  CREATE_ASSET_DRAFT: 'assets',
  [NEW_SHELF]: 'asset_sections',
  CREATE_TASK_DRAFT: 'tasks',
};
const GOODS = 'assets goods';
const SHELF = 'asset_sections';
const DEBT = 'assets debt';
const MONEY = /account|debt/;
const TEXTS = ['description', 'content', 'checklist'];
const UNIT = russian`\<${UNIT_WORD}`;

const OTHER_WAY = 'это было наоборот: проверь event_type';
const NO_SHELF = 'transferred — это с полки на полку. Кому-то или на объект — issued';
const ONLY_COUNTED = 'человек назвал, сколько есть, а не сколько ушло: UPDATE_ASSET_DRAFT с quantity';
const MOVED = `человек назвал, сколько привезли или забрали, а не сколько стало: ${MOVEMENT}`;
const OTHER_MONEY = 'проверь, куда шли деньги. Выплата долга — PAY_DEBT, между своими счетами — TRANSFER_MONEY';
