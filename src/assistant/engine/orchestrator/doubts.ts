import { parseBookCurrency } from '../../../core/money/currencies.ts';
import { isMoneyAccount } from '../../../core/money/ledger.ts';
import { isSameValue } from '../../../core/records/sameValue.ts';
import { nameStems } from '../../../core/text/matchNames.ts';
import { normalizeText, trimText } from '../../../core/text/normalizeText.ts';
import { russian, says } from '../../../core/text/russianPattern.ts';
import { isMeasuredUnit } from '../../../core/text/unitWords.ts';
import { isRecordingAction } from '../actions/actionTypes.ts';
import { moneyAssetKind } from '../actions/moneyAssetKind.ts';
import { FOREIGN_CURRENCY } from '../parser/money/accounts.ts';
import { listenExactly, listenTo, saysAll } from './heard.ts';
import type { Fault } from './readCall.ts';
import type { ActionPayload, ProposedAction } from './requestTypes.ts';
import { type Answer, itemOf, type NamedRecord, numbersKnown, numbersOf, peopleOf, recordsOf } from './said.ts';
import { followsFrom, numbersIn } from './saidNumbers.ts';
import { isDayNamed } from './saidTime.ts';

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
    const isPiece = !isMeasuredUnit(trimText(itemOf(payload, records)?.unit ?? payload.unit) || 'шт');
    const known = [...numbersIn(said.spoken), ...numbersKnown(action, records)];
    const amount = numbersOf(payload).find((one) => !followsFrom(one, known) && !(one === 1 && isPiece));
    return amount === undefined ? null : `число ${amount} человек не называл, и из записей оно не следует`;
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

  /** A record that nobody has spoken of, while the words name another one, or name that one better. */
  record(action, { actions, said, records }) {
    const [heard, ever] = [listenExactly(said.text), listenTo(said.spoken)];
    const taken = actions.flatMap((one) => recordsOf(one, records));
    for (const { id, name, kind } of recordsOf(action, records)) {
      const own = ever(name);
      const isFree = (other: NamedRecord) => other.kind === kind && !taken.some((one) => one.id === other.id);
      const better = records.named.find((other) => {
        const words = isFree(other) ? heard(other.name) : [];
        return words.length > own.length && own.every((word) => words.includes(word));
      });
      if (better) return `это «${name}», а человек говорит скорее о «${better.name}», ${better.id}`;
      const isBeside = taken.some((one) => one.id !== id && one.kind === kind && heard(one.name).length > 0);
      if (own.length === 0 && isBeside && !MONEY.test(kind)) return `о «${name}» человек не говорил`;
    }
    return null;
  },

  /** Goods that went the other way than was said, or that were only counted. */
  direction({ type, payload }, { said, records }) {
    const item = itemOf(payload, records);
    const [came, went, counted] = [CAME, WENT, COUNTED].map((way) => says(said.text, way));
    if (!item || isMoneyAccount(item) || (came && went)) return null;
    const isSaid = numbersIn(said.text).includes(Number(payload.quantity_change ?? payload.quantity));
    const isEdited = isSaid || payload.status === 'written_off';
    if (type === 'UPDATE_ASSET_DRAFT' && isEdited && !counted && (came || went)) return MOVED;
    if (type !== MOVEMENT || payload.event_type === 'transferred') return null;
    if (counted && isSaid && !came && !went) return ONLY_COUNTED;
    return (payload.event_type === 'received' ? went : came) ? OTHER_WAY : null;
  },

  /** A new card for what has one. */
  'new card'({ type, payload }, { records }) {
    const kind = NEW[type];
    const name = trimText(payload.name ?? payload.title);
    const isSame = (one: string) => nameStems(one) === nameStems(name) || saysAll(one, name);
    const present = kind && records.named.find((one) => one.kind.startsWith(kind) && isSame(one.name));
    return present ? `«${present.name}» уже есть: ${present.id}. Вторую заводи, только если человек хочет две` : null;
  },

  /** A task for what is done. */
  'done work'({ type, payload }, { said }) {
    const [, stem] = normalizeText(payload.title).match(INFINITIVE) ?? [];
    if (type !== 'CREATE_TASK_DRAFT' || !stem) return null;
    const [isDone, isToDo] = [russian`\<${stem}(?:л[аио]?|н[аоы]?)\>`, russian`\<${stem}(?:ть|ти)`].map((form) =>
      says(said.text, form),
    );
    return isDone && !isToDo ? 'человек говорит, что это уже сделано' : null;
  },

  /** Something emptied, renamed or replaced, though nobody asked for that. */
  loss({ type, payload }, { said }) {
    const isEmptied = Object.values(payload).some((value) => value === '' || value === null || isSameValue(value, []));
    const isReplaced = Boolean(payload.description || payload.content) && payload._adds_text === undefined;
    const isRenamed = Boolean(payload.title || payload.name);
    if (!type.startsWith('UPDATE_')) return null;
    if (isRenamed && !says(said.spoken, RENAMES)) return 'человек не просил менять название';
    return (isEmptied || isReplaced) && !says(said.spoken, TAKES_AWAY)
      ? 'человек не просил ничего убирать: прежнее должно остаться'
      : null;
  },

  /** One call twice, or beside the card that still waits with it. */
  repeat(action, { actions, said }) {
    const isSame = (other: { type: string; payload?: ActionPayload }) =>
      other.type === action.type &&
      DECISIVE.every((field) => isSameValue(other.payload?.[field], action.payload[field]));
    if (said.offered.some(isSame)) return 'это уже ждёт согласия человека на карточке: скажи ему подтвердить её';
    return actions.filter(isSame).length > 1
      ? 'вызов повторён дважды. Напиши его один раз, с общим количеством, если имелись в виду оба'
      : null;
  },
};

/** What only the records can tell: words say nothing of what a picture shows. */
const WITHOUT_WORDS = ['new card', 'repeat'];

/** What is doubtful about one action of an answer. */
export const doubtsOf = (action: ProposedAction, answer: Answer): Fault[] =>
  Object.entries(DOUBTS).flatMap(([check, doubt]) => {
    const isJudged = isRecordingAction(action) && (!answer.said.hasPictures || WITHOUT_WORDS.includes(check));
    const told = isJudged && doubt(action, answer);
    return told ? [{ check, told: `${action.type}: ${told}` }] : [];
  });

/** What makes two calls one order, whatever else they say. */
const DECISIVE = ['id', 'asset_id', 'entity_id', 'title', 'name', 'event_type', 'quantity_change', 'content'];

const MOVEMENT = 'CREATE_INVENTORY_EVENT_DRAFT';
const NEW: Readonly<Record<string, string>> = {
  CREATE_ASSET_DRAFT: 'assets',
  CREATE_ASSET_SECTION_DRAFT: 'asset_sections',
  CREATE_TASK_DRAFT: 'tasks',
};

const MONEY = /account|debt/;
const RENAMES = russian`переим|назов|назва|имен[уоа]|зов|исправ|поправ|замен|поменя|смени|опечат|теперь|вместо|, а |не `;
const FOREIGN = russian`${FOREIGN_CURRENCY}`;
const CAME = russian`\<(?:при|за|под)вез(?:л[аио]|ен)|\<поступил|\<оприход|\<закупил`;
const WENT = russian`\<(?:спи(?:са|сыва|ши)|выда(?:л|й|н|ть)|отгру[зж]|прода(?:л|н)|(?:из)?расходова|потрати|истрати|раз(?:би|да)л|вы(?:броси|кину)|испорти|протух|скис)`;
const COUNTED = russian`\<(?:оста(?:л[аои]с|лся|ется|ток)|стало|теперь|всего|(?:пере|под|на)счита|по факту|на самом деле)`;
const OTHER_WAY = 'событие не то: человек говорит, что товар ушёл, а не пришёл, или наоборот';
const ONLY_COUNTED = `человек назвал, сколько есть, а не сколько ушло: UPDATE_ASSET_DRAFT с quantity`;
const MOVED = `человек назвал, сколько привезли или забрали, а не сколько стало: ${MOVEMENT}`;

/** «Забрать коронки» */
const INFINITIVE = /^([а-яё]{3,20}?)(?:ть|ти)(?:ся)?(?![а-яё])/;
const TAKES_AWAY = russian`\<(?:убер|убра|удал|сним|сня|сотр|очист|отмен|вычерк|выки|снес|стер|без\>|больше не|не (?:нуж|надо)|замен|перепи|передел|исправ|сократ|вместо|нов(?:ый|ое) текст|обнови)`;
