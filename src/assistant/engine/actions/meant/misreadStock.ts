import { isDebt, isMoneyAccount } from '../../../../core/money/ledger.ts';
import { numeralsToDigits } from '../../../../core/text/numerals.ts';
import { russian, says } from '../../../../core/text/russianPattern.ts';
import type { Asset } from '../../../../core/warehouse/warehouseTypes.ts';
import { changedFields } from '../../orchestrator/readFields.ts';
import type { ProposedAction } from '../../orchestrator/requestTypes.ts';
import { wordsInstead } from '../../parser/wordsInstead.ts';
import { BORDER } from './clauses.ts';
import { listenExactly, listenTo, saysExactly } from './heard.ts';
import { numbersSwapped } from './numbersSwapped.ts';
import { ORDER } from './orders.ts';
import { numberTwice } from './ownWords.ts';
import { isGivenTo, peopleGiven, withoutPeople } from './peopleNamed.ts';
import { INFINITIVE } from './sameWork.ts';
import { amountsFor, amountsIn, EACH, names, timesSaid } from './spokenAmounts.ts';
import { isRecounted, MOVE, RETURNED, saidDirections, tellsOfDeed } from './spokenMovement.ts';
import { ONLY_PART } from './statusOfSome.ts';
import type { Misreading, Whole } from './whole.ts';
import { PAID } from './whoPays.ts';
import { saysWhen } from './withoutUnsaid.ts';

/** «Вернул 2 петли, лишние остались» as 2 that there are: only a number that somebody has counted is a total. */
const uncountedTotal = ({ actions, text }: Whole): boolean =>
  (saidDirections(text).length > 0 || says(text, RETURNED)) &&
  actions.some(
    ({ type, payload: { quantity } }) =>
      type === 'UPDATE_ASSET_DRAFT' &&
      text.split(BORDER).some((part) => amountsIn(part).includes(Number(quantity)) && !isRecounted(part)),
  );

/** «Один картридж поставили» as the state of both */
const partAsState = ({ actions, assets, text }: Whole): boolean =>
  actions
    .filter(({ payload }) => changedFields(payload).every((field) => ['status', 'proposed_status'].includes(field)))
    .flatMap(({ payload }) => assets.find(({ id }) => id === (payload.entity_id ?? payload.id)) ?? [])
    .some((item) => amountsFor(text, [item], undefined).some((amount) => amount < Number(item.quantity)));

const TAKES_BACK = russian`^(?:не,|тьфу|упс|блин)`;

/** «Тьфу, не лука, а свёклы» as one more sale */
const correctionAsNew = ({ actions, text, earlier, carriedOut = [] }: Whole): boolean =>
  carriedOut.length > 0 &&
  actions.some(({ type }) => type.startsWith('CREATE_')) &&
  !actions.some(({ type }) => type === 'DELETE_INVENTORY_EVENT_DRAFT') &&
  (wordsInstead(text, earlier) !== null || says(text, TAKES_BACK));

/** «Полине во вторник отвезти отпариватель» as an issue to her */
const workAsMove = ({ actions, text, earlier, people = [] }: Whole): boolean =>
  !earlier &&
  actions.some(({ type }) => type === MOVE) &&
  says(text, INFINITIVE) &&
  !tellsOfDeed(withoutPeople(text, people)) &&
  (saysWhen(text) || peopleGiven(text, people).length > 0);

const AGAIN = russian`\<(?:еще|снова|опять|столько же|тоже|также|повтор)`;
const BOOKED = ['asset_id', 'event_type', 'quantity_change', 'target_location'];
/** «1800 из кассы на солярку», and then «чек потом скину» as a second payment */
const bookedAgain = ({ actions, text, people = [], carriedOut = [] }: Whole): boolean => {
  // «Отлично, Глеб счастлив» after a receipt as an issue of the same to him
  const isOnlyTold =
    saidDirections(text).length === 0 && !says(text, ORDER) && !people.some((one) => isGivenTo(text, one));
  const fields = isOnlyTold ? ['asset_id', 'quantity_change'] : BOOKED;
  return (
    amountsIn(text).length === 0 &&
    !says(text, AGAIN) &&
    actions.some(
      ({ payload }) =>
        payload.quantity_change &&
        carriedOut.some((last) => fields.every((field) => [undefined, last.payload[field]].includes(payload[field]))),
    )
  );
};

const NOTES = ['ADD_TASK_COMMENT', 'UPDATE_TASK_RESOURCES'];

/** «Равиль забрал краскопульт» as a note on its card, «на ворота ушло 4 петли» as a comment */
const deedAsNote = ({ actions, text, assets }: Whole): boolean => {
  const counts = assets.some((item) => !isMoneyAccount(item) && listenExactly(text)(item.name).length > 0);
  const isNote = ({ type, payload }: ProposedAction) =>
    (type === 'UPDATE_ASSET_DRAFT' && changedFields(payload).join() === 'description') ||
    (NOTES.includes(type) && counts && amountsIn(text).length > 0);
  return saidDirections(text).length > 0 && !says(text, WRITES) && actions.every(isNote);
};

const WRITES = russian`\<(?:(?:до|в|на|при)пиши|описани|коммент)`;

/** «В райдер допиши: два микрофона» as an issue of two */
const writesAsMove = ({ actions, text }: Whole): boolean =>
  says(text, WRITES) && actions.some(({ type }) => type === MOVE);

/** «Привезли 4 баллона, Аслан дотащил» as 4 that have come, and gone to him */
const movedBack = ({ actions, text }: Whole): boolean =>
  actions.some((one) =>
    actions.some(
      ({ type, payload: { asset_id, event_type, quantity_change } }) =>
        type === MOVE &&
        one.type === MOVE &&
        asset_id === one.payload.asset_id &&
        quantity_change === one.payload.quantity_change &&
        event_type === 'received' &&
        one.payload.event_type !== 'received' &&
        timesSaid(quantity_change, text) < 2,
    ),
  );

/** «Один вокальный микрофон» as «Кабель микрофонный», though there is a «Микрофон вокальный» */
const otherGoods = ({ actions, text, heard = text, assets }: Whole): boolean => {
  const goods = assets.filter((item) => item.kind === 'goods' && item.status !== 'written_off');
  const isMoved = ({ id }: Asset) => actions.some(({ payload }) => payload.asset_id === id);
  const moved = goods.filter(isMoved);
  return (
    moved.some(({ name }) => listenExactly(heard)(name).length === 0) &&
    goods.some((item) => !isMoved(item) && saysExactly(text, item.name))
  );
};

const PURPOSE = russian`\<на (?<thing>[а-яё]{3,20}) (?:ушл[аои]|пошл[аои]|истратили|извели|взял[аи]?)\>`;
/** «На юбки ушло 12 молний» as 12 skirts */
const purposeAsGoods = ({ actions, text, assets }: Whole): boolean => {
  const thing = text.match(PURPOSE)?.groups?.thing;
  if (!thing) return false;
  const rest = listenTo(text.replace(thing, ' '));
  return actions.some(({ type, payload }) => {
    const item = type === MOVE && assets.find(({ id }) => id === payload.asset_id);
    return item && names(thing, item.name) && rest(item.name).length === 0;
  });
};

const NEW_GOODS = russian`\<нов(?:ый|ая|ое|ые) (?:товар|позици)|\<(?:раньше|такого|таких) (?:ещ[её] )?не было`;
/** «Привезли новый товар, линейки» as more of «Тетрадь в линейку», «клиент вернул сплит» as a new card */
const newAsKnown = ({ actions, text, assets }: Whole): boolean =>
  actions.some(({ type, payload }) =>
    says(text, NEW_GOODS)
      ? type === MOVE && assets.some(({ id, kind }) => kind === 'goods' && id === payload.asset_id)
      : type === 'CREATE_ASSET_DRAFT' && says(text, RETURNED),
  );

const WRITES_OFF = russian`\<спиши(?:те)?\>|\<на (?:списание|выброс)\>`;
/** «Ключи гости не вернули, спиши» as keys that have come back */
const notWrittenOff = ({ actions: [action, ...others], text, assets }: Whole): boolean =>
  others.length === 0 &&
  says(text, WRITES_OFF) &&
  assets.some(({ id, kind }) => kind === 'goods' && id === action.payload.asset_id) &&
  action.payload.event_type !== 'written_off';

/** «На телевизор ушло 10 метров плёнки» with a card for a television, «объявления напечатали, 50 штук» with one for them */
const cardBeside = ({ actions, text }: Whole): boolean => {
  const isDone = actions.some(({ payload }) => payload.status === 'done') && saidDirections(text).length === 0;
  return actions.some(({ type, payload }) => {
    const isUsed = actions.some(
      (one) => one.payload !== payload && Object.values(one.payload).includes(payload.client_ref ?? payload.name),
    );
    const isUncounted = actions.length > 1 && Number(payload.quantity) <= 1 && !amountsIn(text).includes(1);
    return type === 'CREATE_ASSET_DRAFT' && (isDone || isUncounted) && !isUsed;
  });
};

const isProduct = (amount: number, said: readonly number[]): boolean =>
  !said.includes(amount) && said.some((one) => one > 1 && said.includes(amount / one));

/** «Привезли ещё 10, к тем 22» as 32 that have come */
const stockAdded = ({ actions, text, assets }: Whole): boolean => {
  const said = amountsIn(text);
  return actions.some(({ type, payload: { asset_id, quantity_change } }) => {
    const before = Number(assets.find(({ id }) => id === asset_id)?.quantity);
    const moved = Number(quantity_change);
    return (
      type === MOVE && before > 0 && !said.includes(moved) && said.includes(moved - before) && !isProduct(moved, said)
    );
  });
};

const PRICED = russian`\<(?:кажд|штук|за (?:шт|одн|кило)|цен)`;
/** «С 12 человек собрали 7200» as 12 times as much */
const sumMultiplied = ({ actions, text, assets }: Whole): boolean => {
  const said = amountsIn(text);
  const isPriced = says(numeralsToDigits(text), EACH) || says(text, PRICED);
  const accounts = assets.filter(({ kind }) => kind === 'account');
  return (
    !isPriced &&
    actions.some(
      ({ payload }) =>
        accounts.some(({ id }) => id === payload.asset_id) && isProduct(Number(payload.quantity_change), said),
    )
  );
};

/** «Долг за отопление погасили» as one that is written off */
const debtAsStatus = ({ actions, text, assets }: Whole): boolean =>
  says(text, PAID) &&
  actions.some(({ payload: { id, status } }) => status && isDebt(assets.find((item) => item.id === id)));

export const MISREAD_STOCK: readonly Misreading[] = [
  [newAsKnown, 'новое — это новая позиция, а возврат — приход на ту, что есть'],
  [notWrittenOff, 'человек просит списать: event_type written_off'],
  [cardBeside, 'эту позицию заводить не просили'],
  [sumMultiplied, 'сумма сказана целиком, умножать её не надо'],
  [stockAdded, 'запиши только то, что пришло: остаток прибавится сам'],
  [uncountedTotal, 'quantity — это сколько есть всего, а человек говорит о движении'],
  [partAsState, ONLY_PART],
  [writesAsMove, 'это надо вписать в текст, а на складе ничего не двигалось'],
  [workAsMove, 'это ещё предстоит: CREATE_TASK_DRAFT'],
  [bookedAgain, 'это уже записано, второй раз не надо'],
  [correctionAsNew, 'человек поправляет прошлое: измени ту запись, а не добавляй новую'],
  [deedAsNote, 'что взяли, отдали или привезли — это движение, CREATE_INVENTORY_EVENT_DRAFT'],
  [movedBack, 'одно и то же не пришло и не ушло сразу'],
  [otherGoods, 'человек назвал другую позицию'],
  [purposeAsGoods, 'на это потратили другое: его и запиши'],
  [numbersSwapped, 'числа перепутаны: каждое стоит рядом со своей позицией'],
  [numberTwice, 'одно число записано дважды, а сказано один раз'],
  [debtAsStatus, 'долг погашен: PAY_DEBT'],
];
