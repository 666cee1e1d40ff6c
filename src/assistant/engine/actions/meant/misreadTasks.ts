import { isMoneyAccount } from '../../../../core/money/ledger.ts';
import { normalizeText, trimText } from '../../../../core/text/normalizeText.ts';
import { allMatches, russian, says } from '../../../../core/text/russianPattern.ts';
import { saysCode } from '../../orchestrator/codeWords.ts';
import { changedFields } from '../../orchestrator/readFields.ts';
import type { ProposedAction } from '../../orchestrator/requestTypes.ts';
import { isOnlyTalk } from '../../requests/smallTalk.ts';
import { partAbout, restOfClause } from './clausesOfTask.ts';
import { listenExactly, listenTo, saysAll } from './heard.ts';
import type { KnownTask } from './knownRecords.ts';
import { isGivenTo, peopleGiven, withoutPeople } from './peopleNamed.ts';
import { hasSameRoot, INFINITIVE, NOT, tellsItsEnd, wordsOf } from './sameWork.ts';
import { amountsIn } from './spokenAmounts.ts';
import { MOVE, saidDirections, tellsOfDeed } from './spokenMovement.ts';
import { isNewTask, type Misreading, type Whole } from './whole.ts';
import { CLOSES, READY } from './wholeTask.ts';
import { owes } from './whoPays.ts';
import { saysWhen } from './withoutUnsaid.ts';

const STEPS = russian`\<(?:пункт|шаг)`;

const ALL_STEPS = russian`\<(?:пункты|шаги|все)\>`;

/** «Пенопласт купили, отметь пункт» as the end of all the work */
const stepAsEnd = ({ actions, text }: Whole): boolean =>
  says(text, STEPS) && !says(text, ALL_STEPS) && actions.some(({ payload }) => payload.status === 'done');

const WRITES = russian`[:«"]|\<(?:(?:до|в|на|при|за|по)?пи(?:ш|са)|(?:до|при)?бав|описани|коммент|примеч|помет|замет|отме[тч]|ука[жз]|уточн|внес|текст|что\>)`;

const NO_STEPS = ['CREATE_TASK_DRAFT', 'CREATE_ASSET_DRAFT', 'UPDATE_TASK_RESOURCES'];
/** «К заявке на турнир добавь пункт «Оплатить взнос»» as a task of its own */
const stepAsOther = ({ actions, text }: Whole): boolean =>
  says(text, STEPS) &&
  says(text, WRITES) &&
  actions.some(({ type, payload }) => NO_STEPS.includes(type) && !payload.checklist);

/** «Семён полдня в пробке простоял» as a comment: of the work itself it says nothing. */
const unaskedNote = ({ actions, text, tasks }: Whole): boolean =>
  !says(text, WRITES) &&
  !saysWhen(text) &&
  actions.every(({ type, payload }) => {
    const [work] = wordsOf(tasks.find(({ id }) => id === payload.id)?.title ?? '');
    return type === 'ADD_TASK_COMMENT' && !wordsOf(text).some((word) => hasSameRoot(word, work));
  });

const WISHED = russian`\<(?:хочу|хочется|хотел[аи]?|снил[аои]с[ья])\>`;
/** «Хочу третью кошку, но Петя против» */
const wishAsTask = ({ actions, text }: Whole): boolean => says(text, WISHED) && actions.some(isNewTask);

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
  actions.some(({ type }) => type === MOVE || type === 'CREATE_ASSET_DRAFT') &&
  actions.some((action) => isNewTask(action) && !saysAll(earlier, trimText(action.payload.title))) &&
  !ordersWorkOf(text, people);

/** «Салфетки купили» as a new card for them */
const endAsCard = ({ actions: [{ type }, ...others], text, tasks }: Whole): boolean =>
  others.length === 0 &&
  type === 'CREATE_ASSET_DRAFT' &&
  tasks.some((task) => {
    const [, ...things] = wordsOf(task.title);
    return (
      task.status !== 'done' && tellsItsEnd(text, task) && things.some((thing) => listenTo(text)(thing).length > 0)
    );
  });

/** «Пресс опять скрипит, дотянем» as a task to repair it */
const unaskedWork = ({ actions, text, heard = text, people = [], carriedOut = [] }: Whole): boolean => {
  // «Ага, вижу» orders nothing of what was said before and has been done.
  const isAnswer = carriedOut.length > 0 && isOnlyTalk(text.split(/[,.!…]/, 1)[0]);
  const said = wordsOf(isAnswer ? text : heard);
  return (
    (actions.length > 1 || !ordersWorkOf(text, people)) &&
    actions.filter(isNewTask).some(({ payload }) => {
      const [verb] = trimText(payload.title).split(' ');
      return says(verb, INFINITIVE) && !said.some((word) => hasSameRoot(word, wordsOf(verb)[0]));
    })
  );
};

const NAMES_TASKS = russian`\<задач[аиуе]?\>`;
/** «Артур довольный ходит» as «Отпуск Артура»; the tasks of «заведи задачи по списку» are named elsewhere. */
const unheardWork = ({ actions, text, heard = text, people = [] }: Whole): boolean =>
  !says(text, NAMES_TASKS) &&
  actions.filter(isNewTask).some(({ payload }) => {
    const words = wordsOf(withoutPeople(trimText(payload.title), people));
    const isHeard = (word: string) =>
      listenTo(heard)(word).length > 0 || wordsOf(heard).some((one) => hasSameRoot(one, word));
    return words.length > 0 && !words.some(isHeard);
  });

const CHANGES = russian`\<(?:перенеси|исправь|поправь|удали|переименуй|сдвинь)(?:те)?\>|\<не [а-яё]{2,20},? а [а-яё]{2,20} (?:сдела|пойд|поед|буд)`;

const changeAsNew = ({ actions: [action, ...others], text }: Whole): boolean =>
  others.length === 0 && /^CREATE_(?:TASK|ASSET)_/.test(action.type) && says(text, CHANGES);

const STANDS = russian`\<(?:отл[оа]ж|откла|пауз|стоп|приостан|замор|провер|соглас|на(?:ча|чн)|в работ|дела[юе]|взял|бер[уе]|зан[яи]|верн|откр|снова|жд[уеё]|позже|потом|подожд|статус|приступ|сдвин|чин|еще|уже|пока)`;

/** «Витраж такой красивый выходит» as one that is to be checked */
const statusUntold = ({ actions, text, heard = text, tasks }: Whole): boolean =>
  !says(heard, STANDS) &&
  actions.some(({ payload: { id, entity_id = id, status, proposed_status = status } }) => {
    const isTask = tasks.some((task) => task.id === entity_id);
    return isTask && proposed_status && proposed_status !== 'done' && !saysCode(text, String(proposed_status));
  });

const IS_WORK = russian`\<(?:задач|пусть|вместо|каждый|каждую|каждое|запиши (?:на|ему|ей|под|к|в)\>)`;

const HOLDS_ON = russian`\<(?:запомни|помни|имей в виду|учти|кажд|всегда|обычно|по [а-яё]{4,12}[ая]м\>)`;
const orderAsFact = ({ actions, text, people = [] }: Whole): boolean => {
  // «Петя завтра отвезёт афиши, запиши»
  const isGiven = saysWhen(text) && !says(text, HOLDS_ON) && peopleGiven(text, people).length > 0;
  return actions.some(({ type }) => type === 'REMEMBER_FACT') && (says(text, IS_WORK) || owes(text) || isGiven);
};

const REMEMBERS = russian`\<(?:(?:я|мне|меня)\>|запомин|запомн|запиш|помни|знай|учти|имей|не забу|на будущее|теперь|всегда|никогда|обычно|кажд)`;
/** «Отпуск нам только снится» as something to remember, and not «я работаю до шести» */
const talkAsFact = ({ actions, text }: Whole): boolean =>
  actions.some(({ type }) => type === 'REMEMBER_FACT') && !says(text, REMEMBERS);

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

/** «Свете завтра встретить гостей, а в пятницу проводить» with the second task for nobody */
const heirLeftOut = ({ actions, text, people = [] }: Whole): boolean => {
  const tasks = actions.filter(isNewTask);
  const [first] = text.split(' ', 1);
  return (
    people.some((person) => isGivenTo(first, person)) &&
    tasks.some(({ payload }) => payload.assignee_name) &&
    tasks.some(({ payload }) => !payload.assignee_name)
  );
};

/** «Поставь на завтра две задачи: вымыть окна и забрать визитки» with the second one for no day */
const dayLeftOut = ({ actions, text }: Whole): boolean => {
  const tasks = actions.filter(isNewTask);
  const [head, ...list] = text.split(/:\s/);
  return (
    list.length > 0 &&
    saysWhen(head) &&
    tasks.some(({ payload }) => payload.due_date) &&
    tasks.some(({ payload }) => !payload.due_date)
  );
};

const DONE = russian`\<[а-яё]{2,20}л[аио]?(?:с[ья])?\>`;
const SO_IT_IS_DONE = russian`\<(?:так что|значит|поэтому|это|все) (?:уже )?(?:готово|сделано|закры(?:то|вай))\>`;
const BESIDE_END = ['assignee_name', 'status', 'due_date'];
/** «Лампу Петя поменял» as work for Петя, «септик заказала, привезут через неделю» as a new day */
const endAsChange = ({ actions, text, tasks }: Whole): boolean =>
  actions.some(({ type, payload }) => {
    const task = type === 'UPDATE_TASK_DRAFT' && tasks.find(({ id }) => id === payload.id);
    const fields = changedFields(payload);
    const isMoved = actions.length > 1 && payload.due_date;
    if (!task || fields.length === 0 || payload.status === 'done' || isMoved) return false;
    const part = partAbout(text, task.title);
    const [verb] = wordsOf(task.title);
    const isDone = allMatches(part, DONE).some(([word]) => hasSameRoot(normalizeText(word), verb));
    const isWork = says(task.title, INFINITIVE) && !says(part, NOT) && !says(part, ORDERS_TASK);
    const isEnd = (isDone && isWork) || says(text, SO_IT_IS_DONE);
    return fields.every((field) => BESIDE_END.includes(field)) && isEnd;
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

const ENDED = russian`\<(?:вс[её]\>(?! ещ)|законч|заверш|конч|отме[тч])`;
const UNDER_WAY = russian`\<в работ[еу]\>`;
const SOME_LEFT = russian`\<еще не\>`;
const NOT_CLOSED = russian`\<не (?:закр|отмеч|вычерк|трога)`;
/** «Взвешиваем молодняк» as weighed */
const notEnded = ({ actions, text, tasks, people = [] }: Whole): boolean => {
  const isLeftOpen = says(text, NOT_CLOSED);
  if (!isLeftOpen && (says(text, CLOSES) || says(text, ENDED))) return false;
  return actions.some(({ payload: { id, entity_id = id, status, proposed_status = status } }) => {
    const task = proposed_status === 'done' && tasks.find((one) => one.id === entity_id);
    if (!task) return false;
    if (isLeftOpen || says(text, UNDER_WAY)) return true;
    if (tellsItsEnd(text, task)) return false;
    if (says(text, SOME_LEFT)) return true;
    const part = partAbout(text, task.title) || text;
    return !says(actions.length > 1 ? part : text, READY) && !tellsOfDeed(withoutPeople(part, people));
  });
};

/** «Купили новые» with a task to buy them */
const doneBeside = ({ actions, text }: Whole): boolean =>
  actions.length > 1 &&
  actions.filter(isNewTask).some(({ payload }) => {
    const title = trimText(payload.title);
    const part = partAbout(text, title);
    return tellsItsEnd(part, { title }) && !says(part, INFINITIVE);
  });

/** «Заказ Мельниченко отвезли» as the end of the one for Мельников */
const otherTask = ({ actions, text, tasks }: Whole): boolean => {
  const heard = listenExactly(text);
  const said = wordsOf(text);
  const changed = tasks.filter(({ id }) => actions.some(({ payload }) => (payload.id ?? payload.entity_id) === id));
  // «Общежитие оплатила» as «Оплатить интернет в общежитии»
  const isWhole = (title: string) => wordsOf(title).every((word) => said.some((one) => hasSameRoot(one, word)));
  const isBetter = (other: KnownTask, { title }: KnownTask) =>
    other.status !== 'done' &&
    heard(title).every((word) => heard(other.title).includes(word)) &&
    (heard(other.title).length > heard(title).length ||
      (heard(title).length > 0 && isWhole(other.title) && !isWhole(title)));
  return changed.some((task) => tasks.some((other) => !changed.includes(other) && isBetter(other, task)));
};

export const MISREAD_TASKS: readonly Misreading[] = [
  [notEnded, 'человек не говорит, что эта задача сделана'],
  [doneBeside, 'это уже сделано, задача не нужна'],
  [otherTask, 'человек назвал другую задачу'],
  [repeatsTask, 'такая задача уже есть: измени её, UPDATE_TASK_DRAFT'],
  [deedAsTask, 'это уже сделано: запиши движение или закрой задачу, которая есть'],
  [taskBesideBooking, 'нового дела человек не поручал'],
  [unaskedWork, 'этого дела человек не поручал'],
  [unheardWork, 'этого дела человек не поручал'],
  [dayLeftOut, 'срок сказан для всех этих дел: due_date нужен в каждом вызове'],
  [heirLeftOut, 'оба дела поручены одному человеку: assignee_name нужен в каждом вызове'],
  [endBesideBooking, 'человек не говорит, что эта задача сделана'],
  [endAsCard, 'эта задача сделана: закрой её, status done'],
  [endAsChange, 'эта задача сделана: закрой её, status done'],
  [dayOfOther, 'срок здесь сказан о другом'],
  [statusUntold, 'о таком status человек не говорит'],
  [changeAsNew, 'человек просит изменить то, что есть, а не завести новое'],
  [wishAsTask, ''],
  [stepAsOther, 'это пункт: добавь его в checklist той задачи'],
  [unaskedNote, ''],
  [stepAsEnd, 'закончен один пункт, а не вся задача: отметь его в checklist'],
  [orderAsFact, 'это поручение или долг, а не то, что надо помнить'],
  [talkAsFact, 'запоминать человек не просил'],
];
