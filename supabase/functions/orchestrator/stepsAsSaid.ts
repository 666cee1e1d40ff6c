import { DELETES } from '../../../src/assistant/engine/actions/meant/deletedTasks.ts';
import { saysExactly } from '../../../src/assistant/engine/actions/meant/heard.ts';
import { sparesText } from '../../../src/assistant/engine/actions/meant/sparedText.ts';
import {
  type SteppedTask,
  saysOnly,
  stepsAt,
  stepsNamed,
  type TaskStep,
  tellsDeed,
  tellsDone,
} from '../../../src/assistant/engine/actions/meant/stepsNamed.ts';
import { nameStems } from '../../../src/core/text/matchNames.ts';
import { russian, says } from '../../../src/core/text/russianPattern.ts';
import { withNewSteps } from './newSteps.ts';
import { onlyNames, orderIn, type StepOrders, stepOrders } from './stepOrders.ts';
import { readOrder, type TextOrder } from './textOrder.ts';

export interface StepsMeant {
  steps: readonly TaskStep[];
  /** For the model, where the words don't tell which steps are meant. */
  hint?: string;
}

/**
 * The steps that a task has after an edit. Models are told to send all of them. A weak one sends only what it is about, in
 * whatever form: «Противовес снят» for «Снять противовес», «Вычеркнуть прожекторы» for what has to go.
 */
export function stepsAsSaid(
  task: SteppedTask,
  given: readonly TaskStep[],
  said: string,
  order = readOrder(said, task.title),
): StepsMeant {
  const orders = stepOrders(said, task);
  if (given.length === 0) return { steps: emptied(task, orders) };
  const sent = readSent(task, given, said, orders);
  const kept = orders.named('keeps');
  // «Оставь масло и свечи, остальное сделаем весной»
  const isOnlyKept =
    kept.length > 0 && sent.repeated.length === kept.length && sent.repeated.every((step) => kept.includes(step));
  return orders.takesRest || isOnlyKept ? onlyKept(task, sent, orders) : merged(task, sent, said, orders, order);
}

function emptied({ steps = [] }: SteppedTask, { takesRest, named, has }: StepOrders): TaskStep[] {
  const isAll = takesRest || (has('takes') && !has('keeps') && named('takes').length === 0);
  return steps.filter((step) => (isAll ? named('keeps') : steps).includes(step) && !named('takes').includes(step));
}

/** «Галочку сними», «замок опять заедает, верни» */
const UNDONE = russian`\<(?:верни|сними|несделан|все-таки не|опять|снова|(?:убери|сотри) (?:отметк|галочк))`;
const ALL_MARKS = russian`\<все (?:галочк|отметк)`;
const DENIES = russian`\<(?:не|без|нет)\>`;

/** What was sent, held against the steps that are there. */
interface Sent {
  all: readonly TaskStep[];
  fresh: readonly TaskStep[];
  /** Those that were sent again, in whatever form. */
  repeated: readonly TaskStep[];
  /** What becomes of a step that is there; null where it goes. */
  becomes(step: TaskStep): TaskStep | null;
  /** The step that is there for one that was sent. */
  present(one: TaskStep): TaskStep | undefined;
  /** An order was sent as a step: «Заменить спички на зажигалку». */
  hasOrder: boolean;
}

function readSent(task: SteppedTask, given: readonly TaskStep[], said: string, orders: StepOrders): Sent {
  const { steps: old = [] } = task;
  const [taken, kept, changed] = (['takes', 'keeps', 'changes'] as const).map(orders.named);
  const texts = [given, old].map((steps) => steps.map(({ text }) => text));
  const isSpared = sparesText(texts[0], texts[1], said, orders.has('changes'));
  const all = given.filter(({ text }) => !isSpared(text));
  const pairs = new Map<TaskStep, TaskStep>();
  for (const one of all) {
    const step = presentStep(one, task, orders);
    if (step && (one.done || !pairs.has(step))) pairs.set(step, one);
  }
  const names = (text: string, steps: readonly TaskStep[]) => stepsNamed(text, { ...task, steps }, 1).length > 0;
  const isOrder = ({ text }: TaskStep) =>
    ((says(text, DELETES) || (says(text, DENIES) && names(text, old))) &&
      (!orders.has('adds') || names(text, taken))) ||
    (orderIn(text) === 'changes' && names(text, changed) && !saysExactly(said, text));
  const others = all.filter((one) => !presentStep(one, task, orders));

  const becomes = (step: TaskStep): TaskStep | null => {
    const one = pairs.get(step);
    // «Термос взяли, вычёркивай»
    const isTicked = one?.done && !step.done && tellsDeed(said, step.text);
    if (taken.includes(step) && !kept.includes(step) && !isTicked) return null;
    if (!one) return step;
    const text = changed.includes(step) ? one.text : step.text;
    // Many models send every step as one that is still to do.
    const isOpen = one.done === false || says(said, UNDONE);
    const isUndone = !one.done && isOpen && (says(said, ALL_MARKS) || stepsNamed(said, task).includes(step));
    const done = Boolean(one.done || tellsDone(one.text, step.text) || (step.done && !isUndone));
    return done === Boolean(step.done) && text === step.text ? step : { ...step, text, done };
  };
  return {
    all,
    fresh: others.filter((one) => !isOrder(one)),
    repeated: old.filter((step) => pairs.has(step)),
    becomes,
    present: (one) => old.find((step) => pairs.get(step) === one),
    hasOrder: others.some(isOrder),
  };
}

/** «Оставь только …», «убери всё, кроме …» */
function onlyKept(
  { steps: old = [] }: SteppedTask,
  { fresh, repeated, becomes }: Sent,
  orders: StepOrders,
): StepsMeant {
  const kept = orders.named('keeps');
  const isRead = repeated.length < old.length && kept.every((step) => repeated.includes(step));
  const left = old.filter((step) => (isRead ? repeated : kept).includes(step));
  const steps = [...left.flatMap((step) => becomes(step) ?? []), ...fresh];
  return steps.length > 0 ? { steps } : { steps: old, hint: WHICH_STEPS };
}

function merged(task: SteppedTask, sent: Sent, said: string, orders: StepOrders, order: TextOrder): StepsMeant {
  const { steps: old = [] } = task;
  const { all, fresh, repeated, becomes, present } = sent;
  const missing = old.filter((step) => !repeated.includes(step) && becomes(step));
  const written = all.flatMap((one) => present(one) ?? (fresh.includes(one) ? one : []));
  const inOrder = written.flatMap((step) => (fresh.includes(step) ? step : (becomes(step) ?? [])));
  const isAdded = order.adds || orders.has('adds');
  if (missing.length === 0 && (isAdded || fresh.length === 0)) return { steps: inOrder };
  // «Сок замени на морс»
  const isSwapped = missing.length === fresh.length && missing.every((step) => orders.named('changes').includes(step));
  // «Эвкалипт вон», «раздели маты на два пункта»
  const isSpokenOf = (step: TaskStep) => stepsNamed(said, task).includes(step) && !tellsDone(said, step.text);
  const isOut = missing.length > 0 && !orders.has('adds') && missing.every(isSpokenOf) && !isSwapped;
  // Only those that stay were sent: «пункт про огонь убери»
  const isLeft = fresh.length === 0 && repeated.every((step) => becomes(step) === step);
  const isUnnamed = orders.has('takes') && orders.named('takes').length === 0;
  if (repeated.length > 0 && (isOut || (isLeft && isUnnamed))) return { steps: inOrder, hint: LOSES_STEPS };

  const left = old.flatMap((step) => becomes(step) ?? []);
  const texts = written.map(({ text }) => text);
  const steps =
    fresh.length > 0
      ? withNewSteps(left, written, { ...order, takes: orders.has('takes') })
      : inPlaceSaid(left, texts, said);
  const isSame = steps?.length === old.length && steps.every((step) => old.includes(step));
  const isUnclear = !steps || (isSame && sent.hasOrder) || (fresh.some(({ done }) => done) && !orders.has('adds'));
  return { steps: steps ?? [...left, ...fresh], ...(isUnclear && { hint: WHICH_STEPS }) };
}

const SWAPPED = russian`\<местами\>`;
const TO_FRONT = russian`\<(?:перв(?:ым|ой)\>|в (?:самое )?начало)`;

/** «Поменяй местами», «приёмку самой первой»: the steps that were sent again stand as they were sent. */
function inPlaceSaid(steps: readonly TaskStep[], sent: readonly string[], said: string): TaskStep[] {
  const [first, ...more] = sent;
  const isSent = ({ text }: TaskStep) => sent.includes(text);
  const moved = steps.filter(isSent).sort((one, other) => sent.indexOf(one.text) - sent.indexOf(other.text));
  if (more.length > 0 && says(said, SWAPPED))
    return steps.map((step) => (isSent(step) ? (moved.shift() ?? step) : step));
  return first && more.length === 0 && says(said, TO_FRONT)
    ? [...moved, ...steps.filter((step) => !isSent(step))]
    : [...steps];
}

const WHICH_STEPS =
  'непонятно, о каком пункте речь. Напиши в checklist все пункты, как они записаны, и что в них меняется';
const LOSES_STEPS =
  'в checklist нет прежних пунктов, о которых человек не говорил. Если их убирать не просили, верни их';

/** The step of the task that is meant by one that was sent. */
function presentStep(one: TaskStep, task: SteppedTask, orders: StepOrders): TaskStep | undefined {
  const { steps = [] } = task;
  const same = steps.find(({ text }) => nameStems(text) === nameStems(one.text));
  // «Пункт 2»
  const [placed] = same || !onlyNames(one.text, []) ? [] : stepsAt(one.text, steps);
  if (same ?? placed) return same ?? placed;
  const alike = steps.filter(({ text }) => saysOnly(one.text, text));
  const [step, ...others] = alike.length > 0 || !one.done ? alike : stepsNamed(one.text, task);
  if (!step || others.length > 0 || orders.named('changes').includes(step)) return undefined;
  // «Добавь пункт «Стены»» beside «Покрасить стены»
  return one.done || !orders.has('adds') || tellsDone(one.text, step.text) ? step : undefined;
}
