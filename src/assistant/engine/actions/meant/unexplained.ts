import { isMoneyAccount } from '../../../../core/money/ledger.ts';
import { trimText } from '../../../../core/text/normalizeText.ts';
import { replaceAllMatches, russian, says } from '../../../../core/text/russianPattern.ts';
import { saysCode } from '../../orchestrator/codeWords.ts';
import { changedFields } from '../../orchestrator/readFields.ts';
import type { ProposedAction } from '../../orchestrator/requestTypes.ts';
import { TIME_PHRASE } from '../../parser/russianTime.ts';
import { inUnitOf } from '../../parser/stock/inUnitOf.ts';
import { wordsInstead } from '../../parser/wordsInstead.ts';
import { isRecordingAction, PROPOSED_ACTIONS_MAX } from '../actionTypes.ts';
import { BORDER } from './clauses.ts';
import { partAbout, restOfClause } from './clausesOfTask.ts';
import { listenExactly, listenTo, saysAll } from './heard.ts';
import type { KnownRecords, KnownTask } from './knownRecords.ts';
import { isMadeUp, NOT_WRITTEN } from './leftOut.ts';
import { saidMore } from './moreOfTheSame.ts';
import { nameCut, otherPerson, otherPlace } from './otherNamed.ts';
import { numberTwice, unnamedBeside } from './ownWords.ts';
import { isGivenTo, peopleGiven, peopleNamed, withoutPeople } from './peopleNamed.ts';
import { hasSameRoot, INFINITIVE, tellsItsEnd, wordsOf } from './sameWork.ts';
import { amountsFor, amountsIn, saidAmounts, timesSaid } from './spokenAmounts.ts';
import { isRecounted, MOVE, RETURNED, saidDirections, tellsOfDeed, withoutBalances } from './spokenMovement.ts';
import { ONLY_PART } from './statusOfSome.ts';
import { CLOSES, READY } from './wholeTask.ts';
import { owes } from './whoPays.ts';
import { saysWhen } from './withoutUnsaid.ts';

/** All that an answer would change, and what was said. */
interface Whole extends KnownRecords {
  actions: readonly ProposedAction[];
  /** Every word and number that it writes, with the names of its records and of the people there. */
  written: string;
}

function wholeOf(proposed: readonly ProposedAction[], records: KnownRecords): Whole | null {
  const actions = proposed.filter(isRecordingAction);
  // Of a long list the rest comes with «дальше».
  if (actions.length === 0 || actions.length >= PROPOSED_ACTIONS_MAX) return null;
  const payloads = JSON.stringify(actions.map(({ payload }) => payload));
  const isThere = ({ id }: { id: string }) => payloads.includes(id);
  const { tasks, assets, documents = [], members = [] } = records;
  const written = [
    payloads.replace(NOT_WRITTEN, ' ').replace(/(\d)\.(\d)/g, '$1,$2'),
    ...tasks.filter(isThere).map(({ title, assignee_name }) => `${title} ${assignee_name ?? ''}`),
    ...assets.filter(isThere).map(({ name }) => name),
    ...documents.filter(isThere).map(({ title }) => title),
    ...members.filter(isThere).map(({ full_name }) => full_name),
  ].join(' ');
  return { ...records, actions, written };
}

/**
 * What an answer as a whole takes for something else, told to the model in its own terms. The rules for each call know
 * what usually goes wrong there: this holds for all that comes out of them.
 */
export function misread(actions: readonly ProposedAction[], records: KnownRecords): string | null {
  const whole = wholeOf(actions, records);
  return (whole && MISREAD.find(([isIt]) => isIt(whole))?.[1]) ?? null;
}

/** Who and how many were named, and stand nowhere in the answer. */
export function forgotten(actions: readonly ProposedAction[], records: KnownRecords): string | null {
  const whole = wholeOf(actions, records);
  const left = whole && (forgottenPerson(whole) ?? forgottenNumber(whole));
  return left ? `человек назвал и ${left}, а в вызовах этого нет` : null;
}

const isNewTask = ({ type }: ProposedAction): boolean => type === 'CREATE_TASK_DRAFT';
/** Making or changing it, and neither its end nor what is said about it. */
const ordersWork = ({ type, payload }: ProposedAction): boolean =>
  type.includes('TASK') && type !== 'ADD_TASK_COMMENT' && payload.status !== 'done';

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

const repeatsTask = ({ actions, tasks }: Whole): boolean =>
  actions.filter(isNewTask).some(({ payload }) => {
    const title = trimText(payload.title);
    // «Повесить зеркало в примерочной» for «Повесить зеркало»
    const isSame = (task: KnownTask) =>
      saysAll(title, task.title) && (wordsOf(task.title).length > 1 || saysAll(task.title, title));
    return tasks.some((task) => task.status !== 'done' && isSame(task));
  });

const ORDERS_TASK = russian`\<(?:надо|нужно|пусть|пора|задач|напомн|поруч|поставь|завед|давай)`;
/** Some work is named, or whoever gets it. */
const ordersWorkOf = (text: string, people: readonly string[]): boolean =>
  says(text, ORDERS_TASK) || says(text, INFINITIVE) || peopleGiven(text, people).length > 0;

/** «Купили корм» as a task to buy some */
const deedAsTask = ({ actions, text, people = [] }: Whole): boolean =>
  tellsOfDeed(withoutPeople(text, people)) &&
  !says(text, ORDERS_TASK) &&
  !says(text, INFINITIVE) &&
  actions
    .filter(isNewTask)
    // «Игорю педали, скрипят» gives him work, though «педали» looks like a deed.
    .filter(({ payload }) => saidDirections(text).length > 0 || !isGivenTo(text, trimText(payload.assignee_name)))
    .some(({ payload }) => !saysWhen(text) || tellsItsEnd(text, { title: trimText(payload.title) }));

/** «Выручка 9850 в кассе» with a task to check the till beside it */
const taskBesideBooking = ({ actions, text, earlier, people = [] }: Whole): boolean =>
  actions.some(({ type }) => type === MOVE) &&
  actions.some((action) => isNewTask(action) && !saysAll(earlier, trimText(action.payload.title))) &&
  !ordersWorkOf(text, people);

/** «Пресс опять скрипит, дотянем» as a task to repair it */
const unaskedWork = ({ actions, text, heard = text, people = [] }: Whole): boolean =>
  (actions.length > 1 || !ordersWorkOf(text, people)) &&
  actions.filter(isNewTask).some(({ payload }) => {
    const [verb] = trimText(payload.title).split(' ');
    return says(verb, INFINITIVE) && !wordsOf(heard).some((word) => hasSameRoot(word, wordsOf(verb)[0]));
  });

/** «Артур довольный ходит» as «Отпуск Артура» */
const unheardWork = ({ actions, text, heard = text, people = [] }: Whole): boolean =>
  actions.filter(isNewTask).some(({ payload }) => {
    const words = wordsOf(withoutPeople(trimText(payload.title), people));
    const isHeard = (word: string) =>
      listenTo(heard)(word).length > 0 || wordsOf(heard).some((one) => hasSameRoot(one, word));
    return words.length > 0 && !words.some(isHeard);
  });

const CHANGES = russian`\<(?:перенеси|исправь|поправь|удали|переименуй|сдвинь)(?:те)?\>|\<не [а-яё]{2,20},? а [а-яё]{2,20} (?:сдела|пойд|поед|буд)`;
const changeAsNew = ({ actions: [action, ...others], text }: Whole): boolean =>
  others.length === 0 && /^CREATE_(?:TASK|ASSET)_/.test(action.type) && says(text, CHANGES);

const TAKES_BACK = russian`^(?:не,|тьфу|упс|блин)`;
/** «Тьфу, не лука, а свёклы» as one more sale */
const correctionAsNew = ({ actions, text, earlier, carriedOut = [] }: Whole): boolean =>
  carriedOut.length > 0 &&
  actions.some(({ type }) => type.startsWith('CREATE_')) &&
  !actions.some(({ type }) => type === 'DELETE_INVENTORY_EVENT_DRAFT') &&
  (wordsInstead(text, earlier) !== null || says(text, TAKES_BACK));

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

const STANDS = russian`\<(?:отл[оа]ж|откла|пауз|стоп|приостан|замор|провер|соглас|на(?:ча|чн)|в работ|дела[юе]|взял|бер[уе]|зан[яи]|верн|откр|снова|жд[уеё]|позже|потом|подожд|статус|приступ|сдвин|чин|еще|уже|пока)`;
/** «Витраж такой красивый выходит» as one that is to be checked */
const statusUntold = ({ actions, text, heard = text, tasks }: Whole): boolean =>
  !says(heard, STANDS) &&
  actions.some(({ payload: { id, entity_id = id, status, proposed_status = status } }) => {
    const isTask = tasks.some((task) => task.id === entity_id);
    return isTask && proposed_status && proposed_status !== 'done' && !saysCode(text, String(proposed_status));
  });

const IS_WORK = russian`\<(?:задач|пусть|вместо|каждый|каждую|каждое|запиши (?:на|ему|ей|под|к|в)\>)`;
const orderAsFact = ({ actions, text }: Whole): boolean =>
  actions.some(({ type }) => type === 'REMEMBER_FACT') && (says(text, IS_WORK) || owes(text));

/** «Взял 2 литра масла на Урал» as the end of the oil change, too: what has moved was counted there, and nothing was done. */
const endBesideBooking = ({ actions, text, tasks, assets }: Whole): boolean =>
  actions.some(({ payload: { id, status } }) => {
    const task = status === 'done' && tasks.find((one) => one.id === id);
    const counted = task ? amountsIn(partAbout(text, task.title)) : [];
    const isMoved = ({ type, payload }: ProposedAction) =>
      type === MOVE &&
      !isMoneyAccount(assets.find((item) => item.id === payload.asset_id)) &&
      counted.includes(Number(payload.quantity_change));
    return task && actions.some(isMoved) && !says(text, READY) && !says(text, CLOSES) && !tellsItsEnd(text, task);
  });

const BESIDE_END = ['assignee_name', 'status', 'due_date'];
/** «Лампу Петя поменял» as work for Петя, «септик заказала, привезут через неделю» as a new day */
const endAsChange = ({ actions, text, tasks, people = [] }: Whole): boolean =>
  !ordersWorkOf(text, people) &&
  actions.some(({ type, payload }) => {
    const task = type === 'UPDATE_TASK_DRAFT' && tasks.find(({ id }) => id === payload.id);
    const fields = changedFields(payload);
    const isMoved = actions.length > 1 && payload.due_date;
    if (!task || fields.length === 0 || payload.status === 'done' || isMoved) return false;
    const part = partAbout(text, task.title);
    return fields.every((field) => BESIDE_END.includes(field)) && tellsItsEnd(part, task) && !saysWhen(part);
  });

/** «Борису на пятницу вытяжку, а подошвы на паузу» as Friday for both */
const dayOfOther = ({ actions, text, tasks, people = [] }: Whole): boolean =>
  actions.length > 1 &&
  actions.some(({ payload: { id, due_date } }) => {
    const task = tasks.find((one) => one.id === id);
    if (!due_date || !task) return false;
    const part = partAbout(text, task.title);
    return !saysWhen(part) && restOfClause(part, { text, title: task.title, people, leaving: [] }).length > 0;
  });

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

const STEPS = russian`\<(?:пункт|шаг)`;
const ALL_STEPS = russian`\<(?:пункты|шаги|все)\>`;
/** «Пенопласт купили, отметь пункт» as the end of all the work */
const stepAsEnd = ({ actions, text }: Whole): boolean =>
  says(text, STEPS) && !says(text, ALL_STEPS) && actions.some(({ payload }) => payload.status === 'done');

const MISREAD: readonly [isIt: (whole: Whole) => boolean, hint: string][] = [
  [uncountedTotal, 'quantity — это сколько есть всего, а человек говорит о движении'],
  [partAsState, ONLY_PART],
  [repeatsTask, 'такая задача уже есть: измени её, UPDATE_TASK_DRAFT'],
  [deedAsTask, 'это уже сделано: запиши движение или закрой задачу, которая есть'],
  [taskBesideBooking, 'нового дела человек не поручал'],
  [unaskedWork, 'этого дела человек не поручал'],
  [unheardWork, 'этого дела человек не поручал'],
  [endBesideBooking, 'человек не говорит, что эта задача сделана'],
  [endAsChange, 'эта задача сделана: закрой её, status done'],
  [dayOfOther, 'срок здесь сказан о другом'],
  [otherPerson, 'это о другом человеке'],
  [otherPlace, 'человек назвал другой счёт или другую полку'],
  [nameCut, 'название сказано целиком, а здесь только часть'],
  [statusUntold, 'о таком status человек не говорит'],
  [writesAsMove, 'это надо вписать в текст, а на складе ничего не двигалось'],
  [changeAsNew, 'человек просит изменить то, что есть, а не завести новое'],
  [correctionAsNew, 'человек поправляет прошлое: измени ту запись, а не добавляй новую'],
  [deedAsNote, 'что взяли, отдали или привезли — это движение, CREATE_INVENTORY_EVENT_DRAFT'],
  [unnamedBeside, 'одну из этих записей человек не назвал'],
  [movedBack, 'одно и то же не пришло и не ушло сразу'],
  [numberTwice, 'одно число записано дважды, а сказано один раз'],
  [stepAsEnd, 'закончен один пункт, а не вся задача: отметь его в checklist'],
  [orderAsFact, 'это поручение или долг, а не то, что надо помнить'],
];

/** «Ворота на пятницу, и Тимура туда» with the day alone. Whoever is named beside somebody who gets it may only be spoken of. */
function forgottenPerson({ actions, text, written, people = [] }: Whole): string | undefined {
  const given = actions.some(ordersWork) ? peopleGiven(text, people) : [];
  const told = peopleNamed(written, people, '');
  return given.some((person) => told.includes(person)) ? undefined : given[0];
}

const BOOKS = ['CREATE_INVENTORY_EVENT_DRAFT', 'CREATE_ASSET_DRAFT', 'TRANSFER_MONEY'];
const TIME = russian`\<${TIME_PHRASE}`;

/** A number that was said, and that nothing booked is or follows from. «Обе» counts, and says no number. */
function forgottenNumber({ actions, text, written, assets }: Whole): number | undefined {
  if (!actions.every(({ type }) => BOOKS.includes(type))) return undefined;
  const numbers = saidAmounts(written);
  const booked = assets.filter(({ id }) => actions.some(({ payload }) => payload.asset_id === id));
  const said = amountsIn(booked.reduce(inUnitOf, replaceAllMatches(withoutBalances(text), TIME, ' ')));
  const isKnown = (amount: number) =>
    written.includes(String(amount)) ||
    isMadeUp(amount, actions, { text, assets }) ||
    numbers.some((one) => [one % amount, one * 1000 - amount, one - amount * 1000].includes(0)) ||
    // «Утром 4, вечером 6» as 10
    [...said, ...numbers].some((other) => numbers.some((one) => [one + other, one - other].includes(amount)));
  // «10 утром, ещё 10 вечером» as 10
  const more = saidMore(text);
  const isTwice = more !== null && said.indexOf(more) < said.lastIndexOf(more);
  if (isTwice && numbers.filter((one) => one === more).length < 2 && !numbers.includes(more * 2)) return more;
  return said.find((one) => one > 2 && !isKnown(one));
}
