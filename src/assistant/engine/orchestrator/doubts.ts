import { isDebt, isMoneyAccount } from '../../../core/money/ledger.ts';
import { onceForEach } from '../../../core/records/onceForEach.ts';
import { isSameValue } from '../../../core/records/sameValue.ts';
import { isNameOf } from '../../../core/tasks/assignees/assigneeMatching.ts';
import type { RepeatRule } from '../../../core/tasks/taskTypes.ts';
import type { Passage } from '../../../core/text/editText.ts';
import { itemStems, nameStems } from '../../../core/text/matchNames.ts';
import { normalizeForMatch, normalizeNameKey, normalizeText, trimText } from '../../../core/text/normalizeText.ts';
import { allMatches, replaceAllMatches, russian, says } from '../../../core/text/russianPattern.ts';
import { isMeasuredUnit, UNIT_WORD, unitOfWord } from '../../../core/text/unitWords.ts';
import { currentTime } from '../../../core/time/currentTime.ts';
import { isWholeDay } from '../../../core/time/dueDates.ts';
import { ANY_MONTH } from '../../../core/time/monthNames.ts';
import { addMoscowDays, moscowNoon } from '../../../core/time/moscowDays.ts';
import { findSection, sectionNameById, standsElsewhere } from '../../../core/warehouse/findAssets.ts';
import { movementNamed } from '../../../core/warehouse/movementWords.ts';
import type { Asset } from '../../../core/warehouse/warehouseTypes.ts';
import { isRecordingAction } from '../actions/actionTypes.ts';
import { entriesOf } from '../actions/namedRecords.ts';
import { wallTimeAt } from '../dates/localTime.ts';
import { meansLastEvent, pickEventToEdit } from '../drafts/eventEdit.ts';
import { FOREIGN_CURRENCY } from '../parser/money/accounts.ts';
import { readRepetition } from '../parser/tasks/repetition.ts';
import { daysAsked } from '../requests/reportRequest.ts';
import { isCarriedAmiss } from './carried.ts';
import { exchangedIn } from './exchanged.ts';
import { listenExactly, listenTo, recordsHeard, saysAll } from './heard.ts';
import type { Fault } from './readCall.ts';
import { ADDED, NAMES_RECORD } from './readFields.ts';
import type { ProposedAction } from './requestTypes.ts';
import {
  type Answer,
  balancesOf,
  calledIn,
  carriedTo,
  heldBy,
  itemOf,
  numbersOf,
  partsTold,
  peopleNamed,
  peopleOf,
  recordsOf,
  wordsOf,
} from './said.ts';
import {
  amountsIn,
  amountsOfEach,
  followingFrom,
  goodsCounted,
  longNumbersIn,
  numbersIn,
  otherLabel,
  withoutGroups,
} from './saidNumbers.ts';
import { doubtOfDue, timesIn } from './saidTime.ts';
import { accountsTold, BY_CARD, goesAcross, goesBack, goodsTold } from './saidWays.ts';
import { bookedAs, decisive, isOrderedNow, isSameOrder, saysAgain } from './sameOrder.ts';
import { isStillAhead, isStillOwed } from './stillAhead.ts';

/** Why a call that could be carried out may be wrong, in words for the model; null where nothing speaks against it. */
type Doubt = (action: ProposedAction, answer: Answer) => string | null;

/**
 * What makes an answer of a language model doubtful: the model hears of it once, and if it stays with its answer, the user
 * sees the card before anything is stored. A right answer that is doubted costs the user that card, so these are few, and
 * they hold only what nobody has said at all, has said otherwise, or has said and finds nowhere in the answer.
 */
const DOUBTS: Readonly<Record<string, Doubt>> = {
  /** A change where somebody only asks, or says thanks. */
  question: (_action, { said }) =>
    said.isQuestion || said.isTalk ? 'человек только спрашивает или благодарит: ответь ему' : null,

  /** What is done at once, although it was only spoken of: «если приедут», «не надо списывать», «заплатит в среду». */
  order({ type, payload }, { said, records }) {
    const isOwed = () =>
      itemOf(payload, records)?.kind === 'account' && isStillOwed(said.text, Number(payload.quantity_change), said);
    return says(said.text, NOTHING) || (type === MOVEMENT && (says(said.text, NOT_NOW) || isOwed()))
      ? 'сейчас человек этого не поручает: спроси его или поставь задачу'
      : null;
  },

  /** A number that neither the user nor the records have named, also a phone or a sum in a text. */
  number(action, { said, records }) {
    const { payload } = action;
    // «Всё», «половину», «осталось 5»: only then does what there is say how much has moved.
    const balances = action.type !== MOVEMENT || says(said.text, RELATIVE) ? balancesOf(action, records) : [];
    // «Олег вернул дрели» means all that he has.
    const isAll = payload.event_type === 'received' && amountsIn(said.text).length === 0;
    const returned = isAll ? carriedTo(payload, records.events) : 1;
    // «Подними на 50» what costs 700.
    const counted = [...balances, ...passagesOf(action).flatMap(({ old }) => amountsIn(old))];
    // «Десятка» may be ten thousand roubles, also in «десятка и 500», and half a kilo 500 grams.
    const isMoney = isMoneyAccount(itemOf(payload, records));
    const known = said.counted.map(numbersIn).flatMap((numbers) => {
      const inThousands = (below: number) => numbers.map((one) => (one < below ? one * 1000 : one));
      return isMoney ? [numbers, inThousands(100), inThousands(1000)] : [numbers];
    });
    const follow = known.map((numbers) => followingFrom(numbers));
    const followBeside = known.map((numbers) => followingFrom(numbers, counted));
    const isPrice = (one: number) =>
      isMoney && said.prices.some((price) => follow.some((follows) => follows(one / price)));
    // Of one thing nobody says how many.
    const isKnown = (one: number) =>
      [1, returned].includes(one) ||
      isPrice(one) ||
      [one, one * (isMoney ? 1 : 1000)].some((value) => followBeside.some((follows) => follows(value)));
    const each = known.flat().includes(1) ? [] : said.counted.flatMap(amountsOfEach);
    const read = longNumbersIn([said.read, ...linesOf(action, records)].join('\n'));
    const words = withoutGroups(wordsOf(payload));
    const sumsRead: string[] = `${said.read}\n${withoutGroups(said.read)}`.match(SUM) ?? [];
    const written = [
      ...longNumbersIn(words).filter((one) => !read.includes(one)),
      ...(says(said.text, PERCENT) ? [] : (words.match(SUM) ?? []).filter((one) => !sumsRead.includes(one))),
    ];
    const stranger =
      numbersOf(payload).find((one) => !isKnown(one) || each.includes(one)) ??
      // «Диагностика теперь полторы» is 1500.
      written.map(Number).find((one) => (!isKnown(one) && !isKnown(one / 1000)) || each.includes(one));
    return stranger === undefined ? null : `число ${stranger} человек не называл, и из записей оно не следует`;
  },

  /** An amount of something else: «2 мешка клея, 400 рублей» are neither 400 sacks nor 2 drills, nor 2 roubles. */
  amount({ payload }, answer) {
    const { actions, records } = answer;
    const item = itemOf(payload, records);
    const counted = goodsIn(answer).filter(({ count }) => numbersOf(payload).includes(count));
    // «1200 бензин» is a sum, unless petrol is booked, too.
    const isBooked = (goods: Asset) => actions.some((one) => itemOf(one.payload, records) === goods);
    const isOther = ({ goods }: (typeof counted)[number]) =>
      goods && (item?.kind === 'goods' ? goods !== item : isBooked(goods));
    return item && counted.length > 0 && counted.every(isOther)
      ? `${counted[0].count} ${counted[0].thing} — это не «${item.name}»`
      : null;
  },

  /** Dollars that are booked as roubles, pieces of what was weighed, and kilos of what was poured. */
  unit({ type, payload }, { actions, said, records }) {
    const item = itemOf(payload, records);
    if (isMoneyAccount(item)) {
      const isForeign = says(`${said.spoken} ${item?.name}`, FOREIGN);
      const measures = measuresOf(numbersOf(payload), said.text);
      const isOther = measures.length > 0 && !measures.includes(ROUBLES);
      return isOther || (said.currency === 'RUB' && says(payload.unit, FOREIGN) !== isForeign) ? OTHER_UNIT : null;
    }
    const moved = actions.map((one) => one.payload).filter(({ asset_id }) => payload.id && asset_id === payload.id);
    const told = measuresOf([payload, ...moved].flatMap(numbersOf), said.text);
    const kept = measureOf(trimText(payload.unit) || item?.unit || PIECES);
    // Whoever keeps milk in litres may well speak of bottles.
    const mayDiffer = type !== 'CREATE_ASSET_DRAFT' && [kept, ...told].includes(PIECES);
    const isPrice = told.length > 0 && told.every((one) => one === ROUBLES);
    return isPrice || (told.length > 0 && !told.includes(kept) && !mayDiffer) ? OTHER_UNIT : null;
  },

  /** A day or an hour that nobody has named. */
  day({ payload }, { actions, said, records }) {
    const due = trimText(payload.due_date);
    const before = trimText(records.tasks.find(({ id }) => id === payload.id)?.due_date);
    return due ? doubtOfDue(due, before, said, actions.filter((one) => one.payload.due_date).length === 1) : null;
  },

  /** Every month, where somebody has said «каждый год». */
  repetition({ type, payload: { repeat_rule } }, { actions, said }) {
    const isLost = type === 'CREATE_TASK_DRAFT' && actions.every(({ payload }) => !payload.repeat_rule);
    const told = (repeat_rule || isLost) && readRepetition(said.text, said)?.rule;
    return told && (isLost || daysOf(told) !== daysOf(repeat_rule as RepeatRule))
      ? 'человек назвал другой повтор'
      : null;
  },

  /** Somebody whom nobody has named, who stays although another takes over, or goes where another joins. */
  person({ type, payload }, answer) {
    const { said, records } = answer;
    const names = records.tasks.find(({ id }) => id === payload.id)?.assignee_name ?? '';
    const present = records.people.filter(({ full_name }) => names.includes(full_name));
    const given = peopleOf(payload, records);
    const stranger = given.find((one) => !said.people.has(one.id) && !present.includes(one));
    if (stranger) return `человека по имени ${stranger.full_name} никто не называл`;
    const now = peopleNamed(said.text, records, [], said.speakerId);
    const inAnswer = calledIn(heldBy(answer), records.people);
    const other = calledIn(said.text, records.people).find((one) => !inAnswer.includes(one));
    if (other && given.length > 0 && !given.some(({ id }) => now.has(id)) && !says(said.text, PRONOUN))
      return `человек назвал не ${given[0].full_name}, а ${other.full_name}`;
    const isAdded = type === 'UPDATE_TASK_ASSIGNEES' && !['replace', 'remove'].includes(trimText(payload.mode));
    const relieved = allMatches(said.text, RELIEVED).map(([, name]) => name);
    const isRelieved = ({ full_name }: (typeof given)[number]) => relieved.some((name) => isNameOf(name, full_name));
    const stays =
      (payload.mode !== 'remove' && given.find(isRelieved)) ||
      (isAdded && present.find((one) => isRelieved(one) || says(said.text, HANDED)));
    if (stays) return `${stays.full_name} остался бы исполнителем: замени его, mode replace`;
    const isReplaced = given.length > 0 && !isAdded && payload.mode !== 'remove' && says(said.text, JOINS);
    const goes = isReplaced && present.find((one) => !given.includes(one));
    return goes ? `${goes.full_name} перестал бы быть исполнителем` : null;
  },

  /** A number, a name or a day that belongs to something else in the same answer. */
  exchange: (action, answer) =>
    exchangedIn(answer).includes(action)
      ? 'человек сказал наоборот: проверь, к чему относится каждое число, имя и срок'
      : null,

  /** A record, while the words name another one that the whole answer leaves out, or only the task beside it. */
  record(action, { actions, said, records }) {
    const isPaidToUs = action.payload.event_type === 'received';
    const meant = replaceAllMatches(said.text, LEFT_OUT, ' ');
    const heard = listenExactly(isPaidToUs ? replaceAllMatches(meant, BY_CARD, ' ') : meant);
    const ever = listenTo(said.meant);
    const taken = actions.flatMap((one) => recordsOf(one, records));
    // «Игорю 15 тысяч» is no word of «Карта Игоря».
    const places = actions.flatMap(({ payload }) => [payload.source_location, payload.target_location].map(trimText));
    const explained = [...taken.map(({ name }) => name), ...places].flatMap(ever);
    const amounts = actions.flatMap(({ payload }) => numbersOf(payload));
    for (const { id, name, kind } of recordsOf(action, records)) {
      const label = otherLabel(name, said.text, amounts);
      if (label) return `это «${name}», а человек назвал номер ${label}`;
      const texts = [name, ...(records.lines.get(id) ?? [])];
      const own = texts.flatMap(ever);
      const isNamedBeside = taken.some((other) => other.kind === kind && heard(other.name).length > 0);
      const isBeside = kind === 'tasks' && (isNamedBeside || taken.some((other) => other.kind !== kind));
      const told = isNamedBeside ? said.meant : said.spoken;
      if (isBeside && texts.flatMap(listenTo(told)).length === 0) return `о «${name}» человек не говорил`;
      const better = records.named.find((other) => {
        const words = other.kind === kind && !taken.includes(other) ? heard(other.name) : [];
        return words.some((word) => !explained.includes(word)) && own.every((word) => ever(other.name).includes(word));
      });
      if (better) return `это «${name}», а человек говорит скорее о «${better.name}», ${better.id}`;
    }
    return null;
  },

  /** Goods of another shelf than the answer names, or that leave the books for a shelf where they have a card. */
  shelf({ type, payload }, { records }) {
    const item = type === MOVEMENT && itemOf(payload, records);
    if (!item) return null;
    const shelves = records.named.filter(({ kind }) => kind === 'asset_sections');
    const cards = records.assets.filter((one) => itemStems(one) === itemStems(item));
    const cardsOn = (place: unknown) => {
      const shelf = findSection(shelves, trimText(place));
      return shelf ? cards.filter(({ section_id }) => section_id === shelf.id) : [];
    };
    const ends = [payload.source_location, payload.target_location].map(cardsOn);
    const [own, other] = payload.event_type === 'received' ? ends.toReversed() : ends;
    if (own.length > 0 && !own.includes(item)) return `на этой полке «${item.name}» — другая карточка, ${own[0].id}`;
    const places = { sections: shelves, events: records.events };
    // A transfer takes nothing from the balance.
    const isTaken = !['received', 'transferred'].includes(trimText(payload.event_type));
    if (isTaken && standsElsewhere(item, payload.source_location, places))
      return `«${item.name}» стоит на другой полке: ${sectionNameById(shelves, item.section_id)}`;
    return other.some((one) => one !== item) && payload.event_type !== 'transferred' ? BETWEEN_SHELVES : null;
  },

  /** Goods of another size: «4 шины на 15» are no «Шина R16». */
  size({ payload }, { actions, said, records }) {
    const taken = actions.map((one) => itemOf(one.payload, records));
    const amounts = actions.flatMap((one) => numbersOf(one.payload));
    // «2 коробки по 100» are 200.
    const sizes = numbersIn(said.text).filter((one) => !amounts.some((amount) => Number.isInteger(amount / one)));
    const isSaid = ({ name }: Asset) => numbersIn(name).some((one) => sizes.includes(one));
    const item = itemOf(payload, records);
    const isOther = (one: Asset) => lettersOf(one) === lettersOf(item!) && !taken.includes(one) && isSaid(one);
    const other = item && sizes.length > 0 && !isSaid(item) && records.assets.find(isOther);
    // «Масло 10W40» is no «Масло 5W30», though there is no other.
    const [own, told] = [item?.name ?? '', said.text].map(codesIn);
    const code = told.find((one) => own.some((other) => shapeOf(other) === shapeOf(one)));
    if (code && !own.some((one) => told.includes(one)) && !taken.some((one) => one && codesIn(one.name).includes(code)))
      return `это «${item?.name}», а человек говорит о ${code}`;
    return other ? `это «${item.name}», а человек говорит скорее о «${other.name}», ${other.id}` : null;
  },

  /** A colleague's movement, where «последняя» is one's own, or one of money for one of goods. */
  last({ type, payload }, { said, records: { events, assets, people } }) {
    if (!MOVEMENT_EDITS.includes(type) || !meansLastEvent(said.text)) return null;
    const last = pickEventToEdit(events, said.text, {
      speakerId: said.speakerId,
      assets,
      assignees: people.map(({ id, full_name }) => ({ id, label: full_name })),
    });
    const taken = events.find(({ id }) => id === payload.id);
    const isOneOperation = last?.half_of && last.created_at === taken?.created_at;
    return !last || last === taken || isOneOperation ? null : `последняя такая операция человека: ${last.id}`;
  },

  /** A whole task that is closed for one of its steps, or put off, and a step that is done in place of another. */
  step(action, { said, records }) {
    const { status, proposed_status, checklist = [] } = action.payload;
    const heard = listenTo(replaceAllMatches(said.text, LEFT_OUT, ' '));
    const lines = linesOf(action, records);
    const done = (checklist as { text: string; done?: boolean }[]).flatMap((one) => (one.done ? one.text : []));
    const isHeard = (line: string) => heard(line).length > 0;
    const isOther = done.some((line) => lines.includes(line) && !isHeard(line));
    const isClosed = (status ?? proposed_status) === 'done';
    if (isClosed && says(said.text, PUT_OFF)) return 'человек её отложил';
    const finished = [...(isClosed ? recordsOf(action, records).map(({ name }) => name) : []), ...done.filter(isHeard)];
    // «Степан» is no «сделан».
    const told = said.text.split(/\s+/).filter((word) => calledIn(word, records.people).length === 0);
    if (finished.length > 0 && isStillAhead(told.join(' '), finished, said))
      return 'человек не говорит, что это сделано';
    const whole = isClosed ? recordsOf(action, records).flatMap(({ name }) => heard(name)).length : 0;
    const isMeant = (line: string) => heard(line).length + Number(isClosed && saysAll(said.text, line)) > whole;
    const step = (isClosed || isOther) && lines.find((line) => isMeant(line) && !done.includes(line));
    return step ? `человек говорит о «${step}»` : null;
  },

  /** Money that is paid past the debt to whoever gets it, a debt that gets less while no account pays, and half a loan. */
  debt({ payload }, { actions, said, records }) {
    const item = itemOf(payload, records);
    if (!isMoneyAccount(item)) return null;
    const places = [payload.source_location, payload.target_location].map(normalizeNameKey);
    const isOtherEnd = (one: Asset) => isDebt(one) !== isDebt(item) && places.includes(normalizeNameKey(one.name));
    const other = records.assets.find((one) => isMoneyAccount(one) && isOtherEnd(one));
    if (other && payload.event_type === 'received' && !actions.some((one) => itemOf(one.payload, records) === other))
      return `взятое в долг приходит дважды: на счёт и на долг. Не хватает «${other.name}»`;
    const isPaid = ['issued', 'consumed'].includes(trimText(payload.event_type));
    const text = ` ${normalizeForMatch(said.text)}`;
    const isNamed = ({ name }: Asset) => {
      const creditor = normalizeForMatch(name.replace(DEBT, ''));
      return creditor.length > 2 && text.includes(` ${creditor}`) && !says(text.replace(creditor, ''), FOR_WORK);
    };
    const isCreditor = (one: Asset) => isDebt(one) && listenExactly(said.text)(one.name.replace(DEBT, '')).length > 0;
    const lent = says(text, LENT) && records.assets.find(isCreditor);
    if (lent && !actions.some((one) => [itemOf(one.payload, records)?.id, one.payload.debt_asset_id].includes(lent.id)))
      return `взятое в долг записывает «${lent.name}»`;
    const debt = isPaid && records.assets.find((one) => isDebt(one) && (one === item || isNamed(one)));
    return debt
      ? `«${debt.name}» гасит PAY_DEBT, с одного из счетов, а прощённое и зачтённое списывает written_off`
      : null;
  },

  /** Money that went the other way than was said: «на карту», «из сейфа». */
  account({ payload }, { actions, said, records }) {
    const isMoney = 'quantity_change' in payload && isMoneyAccount(itemOf(payload, records));
    // «Юле на карту»: it is hers.
    const receivers = [
      ...calledIn(said.text, records.people),
      ...listenTo(said.text)(trimText(payload.target_location)),
    ];
    // «Глеб вернул 800 в кассу»: whoever does it is no receiver.
    const words = normalizeForMatch(said.text).split(' ');
    const isGiver = records.people.some(({ full_name }) => words.includes(normalizeForMatch(full_name).split(' ')[0]));
    const isGiven = receivers.length > 0 && !(isGiver && says(said.text, GIVES));
    const isSent = payload.event_type !== 'received' && (isGiven || 'debt_asset_id' in payload);
    if ('event_type' in payload && isMoney && BALANCE.test(said.text))
      return 'это остаток: UPDATE_ASSET_DRAFT, quantity';
    const told = isMoney ? accountsTold(replaceAllMatches(said.text, LEFT_OUT, ' '), records.assets) : [];
    const booked = actions.flatMap(({ payload: one }) => [
      { item: itemOf(one, records), comes: one.event_type === 'received' },
      { item: records.assets.find(({ id }) => id === one.to_asset_id), comes: true },
    ]);
    const isBooked = ({ accounts, comes }: (typeof told)[number]) =>
      booked.some((one) => (comes ?? one.comes) === one.comes && accounts.some((account) => account === one.item));
    return told.every((one) => (isSent && one.comes) || isBooked(one)) ? null : 'человек назвал счета иначе';
  },

  /** Goods that went the other way than was said. */
  direction(action, { actions, said, records }) {
    if (action.payload.event_type === 'received' && peopleOf(action.payload, records).length > 0)
      return 'что взял человек, то не пришло, а ушло: issued';
    const { event_type, source_location, target_location } = action.payload;
    const shelves = records.named.filter(({ kind }) => kind === 'asset_sections');
    const item = itemOf(action.payload, records);
    const isBack = () =>
      goesBack(said.text, source_location, target_location, shelves) ?? isCarriedAmiss(action, { said, records });
    if (event_type === 'transferred' && isBack()) return 'человек назвал полки наоборот: проверь, откуда и куда';
    const told = goodsTold(said.text);
    const isMoved = !isMoneyAccount(item) && !['', 'transferred'].includes(bookedAs(action));
    if ((isMoved || bookedAs(action) === 'received') && told.length === 0 && says(said.text, TO_COME))
      return 'это ещё впереди';
    if (isMoved && goesAcross(said.text, shelves)) return BETWEEN_SHELVES;
    if (action.payload.status === 'written_off' && !told.includes('written_off')) return 'списать человек не просил';
    // «Насыпали последний корм», «закрутила 12 банок, осталось 48»
    const isOpen = says(said.text, RELATIVE) && (bookedAs(action) === 'quantity' || amountsIn(said.text).length > 1);
    // «Ушло 10 литров молока, сварили 2 сыра»: one answer may hold both.
    return isMoved && !isOpen && told.length > 0 && !actions.some((one) => told.includes(bookedAs(one)))
      ? `по словам человека это ${told.join(' или ')}. Движение записывает ${MOVEMENT}, остаток UPDATE_ASSET_DRAFT`
      : null;
  },

  /** A new card for what has one, unless the answer is done with that one. */
  'new card'({ type, payload }, { actions, records }) {
    const words = nameStems(trimText(payload.name ?? payload.title)).split(' ');
    const isSame = (name: string) => words.every((word) => nameStems(name).split(' ').includes(word));
    const others = records.named.filter(({ id }) => !actions.some((one) => one.payload.id === id));
    const present = NEW[type] && others.find(({ kind, name }) => kind.startsWith(NEW[type]) && isSame(name));
    return present ? `«${present.name}» уже есть: ${present.id}. Вторую заводи, только если человек хочет две` : null;
  },

  /** A task for what is done, «Купить замок» after «купили замок», or can be done at once: «Списать замок». */
  'needless task'({ type, payload }, { said, records }) {
    const [, stem] = (type === 'CREATE_TASK_DRAFT' && normalizeText(payload.title).match(INFINITIVE)) || [];
    if (!stem || says(said.text, russian`\<${stem}(?:ть|ти)`)) return null;
    if (says(said.text, russian`\<${stem}(?:л[аио]?|н[аоы]?)\>`)) return 'человек говорит, что это уже сделано';
    const isForLater = payload.due_date || peopleOf(payload, records).length > 0;
    const isOwnWork =
      (movementNamed(trimText(payload.title)) !== null || OWN_WORK.includes(stem)) &&
      recordsHeard(records.named, trimText(payload.title)).length > 0;
    return isOwnWork && !isForLater ? 'это делает сразу другой инструмент' : null;
  },

  /** A passage that gives way although nobody has spoken of it. */
  passage(action, { said, records }) {
    const lines = linesOf(action, records);
    const lineOf = (quote: string) => lines.find((line) => line.includes(quote)) ?? quote;
    const changed = passagesOf(action).map(({ old }) => lineOf(old));
    const exactly = listenExactly(said.meant);
    // «Кормим в 6:30» is «Кормление в 7:00», unless another line says more of it.
    const isBeside = (line: string) =>
      lines.some((other) => !changed.includes(other) && exactly(other).length > exactly(line).length);
    // «Начало в 22:00» for «Начало в 21:30»: no word gives way.
    const isSaid = (quote: string) => normalizeForMatch(said.spoken).includes(normalizeForMatch(quote));
    const strange = passagesOf(action).find(({ old, new: next = '' }) => {
      if (isSaid(old) || next.includes(old)) return false;
      // «Нет, 4000» changes once more what was spoken of before.
      const told = listenTo(next)(old).length > 0 ? said.spoken : said.meant;
      return isBeside(lineOf(old)) || (listenTo(told)(lineOf(old)).length === 0 && !saysAll(next, old));
    });
    return strange ? `о «${strange.old}» человек не говорил` : null;
  },

  /** Another name for a record, where nobody has renamed it: «подкрась ещё калитку». */
  name({ type, payload }, { said, records }) {
    const [own] = recordsOf({ type, payload }, records);
    const next = trimText(payload.name ?? payload.title);
    const isOther = type.startsWith('UPDATE_') && own && next && !saysAll(next, own.name) && !saysAll(own.name, next);
    return isOther && !(says(said.text, RENAMES) && saysAll(`${said.spoken} ${own.name}`, next))
      ? `человек не просил назвать «${own.name}» так`
      : null;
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

  /** Materials that a task would lose, or have twice, because one of them changes: «не 4 баллона, а 6». */
  materials({ type, payload }, { actions, said, records }) {
    const planned = (type === 'UPDATE_TASK_RESOURCES' && records.materials.get(payload.id)) || [];
    const names = planned.map(({ assetName }) => assetName);
    const given = entriesOf({ payload }).map(({ asset_name }) => asset_name);
    const heard = listenTo(said.text);
    const lost = names.find((name) => !given.includes(name) && heard(name).length === 0);
    if (payload.mode === 'replace')
      return lost ? `из задачи пропадёт «${lost}»: replace ставит items вместо всех` : null;
    const isAdded = !saysAgain(said.text) && !actions.some((one) => one.payload.mode === 'remove');
    const twice = isAdded && names.find((name) => given.includes(name));
    return twice ? `«${twice}» там уже есть. Чтобы сменить количество, пришли все материалы, mode replace` : null;
  },

  /** A part of the order that the whole answer leaves out: «…, витрину вымыли», «…, 2100 из кассы». */
  rest({ type }, answer) {
    const { said, records } = answer;
    // «8 лотков мизуны»: what is new may be counted in the words of others.
    if (type === 'CREATE_ASSET_DRAFT') return null;
    const held = heldBy(answer);
    const isHeld = listenTo(held);
    const tasks = type.includes('TASK') ? records.named.filter(({ kind }) => kind === 'tasks') : [];
    const booked = answer.actions.map(({ payload }) => ({
      item: itemOf(payload, records),
      amounts: numbersOf(payload),
    }));
    const ofGoods = booked.filter(({ item }) => item?.kind === 'goods').flatMap(({ amounts }) => amounts);
    const payments = booked.filter(({ item }) => isMoneyAccount(item));
    const sums = payments.flatMap(({ amounts }) => amounts);
    const beside = [0, ...amountsIn(said.text)];
    const isInSum = (price: number) => beside.some((other) => sums.includes(price + other));
    // «Торт 2400, предоплата 1000 с карты»: one sum is enough, unless goods moved, too: «ламп 5 ушло, хлеб 90 из кассы».
    const isElse = ({ count, mayCost }: { count: number; mayCost: boolean }) =>
      (mayCost && payments.length > 0 && ofGoods.length === 0) ||
      isInSum(count) ||
      (mayCost && isInSum(count * 1000)) ||
      // Of «2 коробки по 12» 24 are booked.
      amountsOfEach(said.text).some((each) => ofGoods.includes(count * each));
    const left =
      tasks.find(({ name }) => saysAll(said.text, name) && isHeld(name).length === 0) ??
      goodsIn(answer).find((one) => one.goods && !isElse(one) && isHeld(one.thing).length === 0)?.goods;
    const isPaid = payments.length === 0 && accountsTold(said.text, records.assets).length > 0;
    // Each line of a list stands for itself.
    const text = replaceAllMatches(said.text.replaceAll('\n', ', '), NO_SUM, ' ');
    const sumsTold = isPaid ? amountsIn(text) : sumsBeside(sums, text, records.assets);
    // «Итого 940»
    const total = sums.reduce((sum, one) => sum + one, 0);
    // Smaller ones count rooms and days.
    const isLost = (sum: number) => sum >= 100 && ![total, ...numbersIn(held)].includes(sum);
    const lost = left?.name ?? sumsTold.find(isLost);
    return lost ? `человек назвал и ${lost}, а в ответе этого нет` : null;
  },

  /** The same of things that the stock doesn't know, or by several names: of «4 звонка и 3 цепи» only the bells. */
  things(_action, answer) {
    const { actions, said, records } = answer;
    const counted = goodsIn(answer);
    const isOfGoods = ({ type, payload }: ProposedAction) =>
      type === 'CREATE_ASSET_DRAFT' || itemOf(payload, records)?.kind === 'goods';
    const booked = actions.filter(isOfGoods).flatMap(({ payload }) => numbersOf(payload));
    const isBooked = (one?: { count: number }) => one !== undefined && booked.includes(one.count);
    const held = amountsIn(heldBy(answer));
    const each = amountsOfEach(said.text);
    const lost = counted.find(({ goods, thing, count, isListed }, at) => {
      const isSame = (number: number) => number === count;
      // «2 звонка и 2 цепи» are two numbers.
      const isHeld = counted.slice(0, at).filter((one) => isSame(one.count)).length < held.filter(isSame).length;
      const isBeside =
        (isListed && isBooked(counted[at - 1])) || (counted[at + 1]?.isListed && isBooked(counted[at + 1]));
      return (
        !goods && isBeside && !isHeld && !says(thing, NO_THINGS) && !each.some((one) => booked.includes(count * one))
      );
    });
    return lost ? `человек назвал и ${lost.count} ${lost.thing}, а в ответе этого нет` : null;
  },

  /** Other days than those that were named. `to` of a query is the day after: with the last day there, that one is lost. */
  period({ type, payload: { entity, from, to } }, { said }) {
    const isQuery = type === 'QUERY_WORKSPACE' && entity === 'inventory_events';
    if (!isQuery && type !== 'GENERATE_DOCUMENT') return null;
    const timeZone = isQuery ? said.timeZone : 'Europe/Moscow';
    const dayOf = (time: number) => (Number.isNaN(time) ? '' : wallTimeAt(new Date(time), timeZone).day);
    const today = moscowNoon(dayOf(Number(said.now ?? currentTime())));
    const told = daysAsked(said.text, today);
    if (!told) return null;
    const [first, last] = [dayOf(Date.parse(String(from))), dayOf(Date.parse(String(to)) - Number(isQuery))];
    const isCut = isQuery && first === told.from && last === addMoscowDays(told.to, -1);
    const isOther = isCut || first > told.to || (last !== '' && last < told.from);
    return isOther
      ? `человек назвал другие дни: from ${told.from}, to ${addMoscowDays(told.to, Number(isQuery))}`
      : null;
  },

  /** A task without the day, the hour or the colleague that somebody has named. */
  plan({ type, payload }, answer) {
    const { actions, said, records } = answer;
    const isPlan =
      type === 'CREATE_TASK_DRAFT' || (type.startsWith('UPDATE_TASK_') && (payload.due_date || payload.assignee_name));
    if (!isPlan || payload.status === 'done' || says(said.text, ONLY_TELLS)) return null;
    const tasks = records.tasks.filter(({ id }) => actions.some((one) => one.payload.id === id));
    const held = [heldBy(answer), ...tasks.map((task) => task.assignee_name)].join(' ');
    const dues = [...tasks, ...actions.map((one) => one.payload)].flatMap(({ due_date }) => trimText(due_date) || []);
    const [told, kept] = [said.text, held].map((text) => timesIn(text, said));
    if (dues.length === 0 && told.days.some((day) => day > told.today) && kept.days.length === 0)
      return 'человек назвал и день';
    if (dues.every(isWholeDay) && says(said.text, AT_HOUR) && told.time && !kept.time) return 'человек назвал и час';
    if (type !== 'CREATE_TASK_DRAFT' && !payload.assignee_name) return null;
    const people = calledIn(held, records.people);
    const lost = calledIn(said.text, records.people).find((one) => !people.includes(one) && one.id !== said.speakerId);
    return lost ? `человек назвал и ${lost.full_name}` : null;
  },

  /** What was ordered before, although nobody orders it again: «Спасибо». */
  again: (action, answer) =>
    answer.said.ordered.some((order) => isSameOrder(order, action)) && !isOrderedNow(action, answer)
      ? 'это уже поручали, и сейчас человек этого не повторил'
      : null,

  /** One call twice. */
  repeat: (action, { actions }) =>
    actions.filter((other) => isSameValue(other, action)).length > 1
      ? 'вызов повторён дважды. Напиши его один раз, с общим количеством, если имелись в виду оба'
      : null,
};

/**
 * What a text lists behind a sum that is booked: «5000 за аренду и 700 за воду». Before it may stand the whole price, as in
 * «торт 2400, предоплата 900», and the account ends the list: «5000 в кассу, заказ 112».
 */
function sumsBeside(booked: readonly number[], text: string, items: readonly Asset[]): number[] {
  const isListed = (part: string, last = '') =>
    booked.includes(amountsIn(last).at(-1) ?? 0) &&
    accountsTold(last.split(/\d/).at(-1) ?? '', items).length === 0 &&
    !says(part, RELATIVE);
  return text.split(/[.!?:]\s/).flatMap((list) =>
    partsTold(list).flatMap((part, at, parts) => {
      const sums = isListed(part, parts[at - 1]) ? amountsIn(part) : [];
      // «Номер 204 — 3500, номер 205 — 4000»
      return sums.some((sum) => booked.includes(sum)) ? [] : sums;
    }),
  );
}

/** Thousands of goods are looked for, and an answer may hold dozens of actions. */
const goodsIn = onceForEach(({ said, records }: Answer) => goodsCounted(said.text, records.assets));

/** What only the records can tell. */
const WITHOUT_WORDS = ['new card', 'shelf', 'loss', 'repeat', 'again'];

/** What is doubtful about one action of an answer. */
export const doubtsOf = (action: ProposedAction, answer: Answer): Fault[] =>
  Object.entries(DOUBTS).flatMap(([check, doubt]) => {
    const isJudged =
      (isRecordingAction(action) || check === 'period') && (answer.said.isUnderstood || WITHOUT_WORDS.includes(check));
    const told = isJudged && doubt(action, answer);
    return told ? [{ check, told: `${action.type}: ${told}` }] : [];
  });

const MOVEMENT = 'CREATE_INVENTORY_EVENT_DRAFT';
const MOVEMENT_EDITS = ['UPDATE_INVENTORY_EVENT_DRAFT', 'DELETE_INVENTORY_EVENT_DRAFT'];

const NOTHING = russian`\<ничего не (?:надо|нужно|делай|меняй|трогай)`;
const NOT_NOW = russian`\<для [^,.!?]{3,60} нужн[аоы]? [^,.!?]{3,60}$|(?:^|[.!?] )(?:если|как только)\>|, (?:если|как только) [^.!?]{3,200}[.!]?$|\<не (?:надо|нужно|стоит|будем) [а-яё]{3,20}(?:ть|ти)\>`;

/** «Оля просила перенести», «Паша заболел» */
const ONLY_TELLS = russian`\<(?:по)?(?:прос|сказа|говор|звони(?:л|т\>)|писал)|\<(?:за)?боле|отпуск|выходн|отгул|отпрос|\<уех|увол|занят|вместо|\<а не\>|\<не (?:см|мо)[ож]`;
/** «К 6» may be a day, and «до 15» a price. */
const AT_HOUR = russian`\<в \d|\d:\d\d`;
/** «По 350», «на счёте 410 тысяч», «300 визиток», «до января 2028», «6 мая 2030» */
const NO_SUM = russian`\<(?:(?:по|(?:на|в) [а-яё]{3,20}е) \d[\d ,.]{0,9}|(?:\d{1,2} )?${ANY_MONTH} 20\d\d|\d[\d ]{0,9} (?!руб|тыс|нал|безнал|карт|перев|для\>)[а-яё]{3,20})`;

/** «3 коробки, 60 звонков», «2 дрели, 3 человека», «6 дрелей, 2 бракованные», «взяли 2, 5 осталось» */
const NO_THINGS = russian`^(?:${UNIT_WORD}|[а-яё]{2,20}(?:[ыи][ех]|л[аио]?(?:с[ья])?)\>|час|дн[яе]|день|недел|месяц|год|лет\>|раз|минут|человек|люд|гост|клиент|руб|тыс|процент)`;

const PUT_OFF = russian`\<(?:отложи|отлага|удали)`;
/** «Листовки подорожали на 10%» */
const PERCENT = russian`%|процент`;
/** «Раф 290» */
const SUM = /(?<![\d.,:])\d{3,4}(?![\d:])/g;

const PER: Record<string, number> = { daily: 1, weekly: 7, monthly: 30 };
const daysOf = ({ frequency, interval = 1 }: RepeatRule): number => PER[frequency] * interval;

/** «5w30», «а4», but no «10л» */
const codesIn = (text: string): string[] =>
  normalizeForMatch(text)
    .split(' ')
    .filter((word) => /\p{L}\d/u.test(word));
const shapeOf = (code: string): string => code.replace(/\d+/g, '0');
const lettersOf = ({ name }: Asset): string => name.replace(/[\d\s.,*x×х/-]+/gi, '');

const RELATIVE = russian`\<(?:вс[еёяю]\>|всех|весь|целик|полност|оста|полов|трет|четверт|[а-яё]{0,3}конч|последн|ста(?:ло|л)\>|теперь|до \d|лишн|излиш|нет\>|пуст|больше|меньше|процент|насчит)|%`;

const BETWEEN_SHELVES = 'между полками товар переходит: transferred';
const OTHER_UNIT = 'человек назвал другую единицу или валюту, проверь unit';
const PIECES = 'шт';
const ROUBLES = '₽';
/** Packs, boxes and pairs are pieces. */
const measureOf = (unit: string): string =>
  /^(?:руб|₽)/i.test(unit) ? ROUBLES : isMeasuredUnit(unit) ? (unitOfWord(unit) ?? unit) : PIECES;
const NUMBER = '\\d{1,9}(?:[.,]\\d{1,3})?';
/** «200 грамм», «грамм 200», but not «мешок 25 кг» */
const COUNTED_IN = russian`(?<number>${NUMBER}) ?(?<unit>${UNIT_WORD}|руб|₽)|\<(?<about>${UNIT_WORD}) (?<some>${NUMBER})(?![\d.,]| ?${UNIT_WORD})`;
/** What a text counts these amounts in. */
const measuresOf = (amounts: readonly number[], text: string): string[] =>
  allMatches(text, COUNTED_IN).flatMap(({ groups: { number, unit, some, about } = {} }) =>
    amounts.includes(Number((number ?? some).replace(',', '.'))) ? measureOf(unit ?? about) : [],
  );
/** «Всё, кроме лежанок», «не индейку, а говядину», «с карты, а не из кассы» */
const LEFT_OUT = russian`\<(?:кроме|не) (?:(?:со?|из|на|во?) )?[а-яё]{3,30}`;
/** «Руслан просил выдать ей 500» */
const PRONOUN = russian`\<(?:ему|ей|им|его|ее|их|он[аи]?|нему|ней|ним)\>`;
/** «Дарья, а не Руслан» */
const RELIEVED = russian`\<(?:а не|вместо) ([а-яё]{2,20})`;
/** «Завтра привезут клей», «закупить ленту» */
const TO_COME = russian`\<(?:при(?:д[уе]|ед[уе]|вез[уе])т|(?:за|до)?купи(?:ть)?|закажи|заказа(?:ть|л[аи]?)|испе(?:чь|ки))\>`;
const GIVES = russian`\<(?:верну|внес|сда|положи|принес|отда)(?:л[аи]?)?\>`;
/** «На карте 49 300» */
const BALANCE =
  /^\s*(?:на|в) [а-яё]{2,20}е(?: [а-яё]{3,12})? \d[\d ]{0,12}(?:,\d\d)?(?: ?(?:р|руб[а-яё]*|₽))?[.!]?\s*$/i;
const RENAMES = russian`\<(?:переимен|назв|назов|назыв|зови|имя|заголов|замен|измен|помен|смен|исправ|поправ|опечат|вместо|теперь|лучше|не .{2,40},? а )`;
const HANDED = russian`\<(?:переда(?:й|ть|ю|л[аи]?)\>|заболе|увол)`;
/** «Добавь Веру в помощь» */
const JOINS = russian`\<(?:добавь|подключи|в помощь|помо(?:г|ж|ч)[а-яё]{1,5}|вместе)`;
const DEBT = /долг[а-яё]{0,2}/i;
const LENT = russian`\<(?:в долг|взаймы|в кредит)\>`;
/** «Отдали весь долг и ещё 3000 за сегодня» */
const FOR_WORK = russian`\<(?:за|аванс|зарплат|преми[яюи])\>`;

const NEW: Readonly<Record<string, string>> = {
  CREATE_ASSET_DRAFT: 'assets',
  CREATE_ASSET_SECTION_DRAFT: 'asset_sections',
  CREATE_TASK_DRAFT: 'tasks',
};

const FOREIGN = russian`${FOREIGN_CURRENCY}`;
/** «Забрать коронки» */
const INFINITIVE = /^([а-яё]{3,20}?)(?:ть|ти)(?:ся)?(?![а-яё])/;

/** What the assistant does itself with a record, beside moving it. */
const OWN_WORK = ['отмени', 'закры', 'удали'];

const NAMES = ['name', 'title'];

const passagesOf = ({ payload }: ProposedAction) => (payload.replace ?? []) as Passage[];

const linesOf = ({ payload }: ProposedAction, { lines }: Answer['records']) => lines.get(payload.id) ?? [];
