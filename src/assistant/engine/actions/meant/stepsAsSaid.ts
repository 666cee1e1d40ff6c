import { nameStems } from '../../../../core/text/matchNames.ts';
import { russian, says } from '../../../../core/text/russianPattern.ts';
import { DELETES } from './deletedTasks.ts';
import { saysExactly } from './heard.ts';
import { sparesText } from './sparedText.ts';
import { onlyNames, orderIn, type StepOrders, stepOrders } from './stepOrders.ts';
import { type SteppedTask, saysOnly, stepsAt, stepsNamed, type TaskStep, tellsDeed, tellsDone } from './stepsNamed.ts';

export interface StepsMeant {
  steps: readonly TaskStep[];
  /** For the model, where the words don't tell which steps are meant. */
  hint?: string;
}

/**
 * The steps that a task has after an edit. Models are told to send all of them. A weak one sends only what it is about, in
 * whatever form: «Противовес снят» for «Снять противовес», «Вычеркнуть прожекторы» for what has to go.
 */
export function stepsAsSaid(task: SteppedTask, given: readonly TaskStep[], said: string): StepsMeant {
  const orders = stepOrders(said, task);
  if (given.length === 0) return { steps: emptied(task, orders) };
  const sent = readSent(task, given, said, orders);
  const kept = orders.named('keeps');
  // «Оставь масло и свечи, остальное сделаем весной»
  const isOnlyKept =
    kept.length > 0 && sent.repeated.length === kept.length && sent.repeated.every((step) => kept.includes(step));
  return orders.takesRest || isOnlyKept ? onlyKept(task, sent, orders) : merged(task, sent, said, orders);
}

function emptied({ steps = [] }: SteppedTask, { takesRest, named, has }: StepOrders): TaskStep[] {
  const isAll = takesRest || (has('takes') && !has('keeps') && named('takes').length === 0);
  return steps.filter((step) => (isAll ? named('keeps') : steps).includes(step) && !named('takes').includes(step));
}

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
    if (step && !pairs.has(step)) pairs.set(step, one);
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
    const isUndone = one.done === false && stepsNamed(said, task).includes(step);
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

function merged(task: SteppedTask, sent: Sent, said: string, orders: StepOrders): StepsMeant {
  const { steps: old = [] } = task;
  const { all, fresh, repeated, becomes, present } = sent;
  const missing = old.filter((step) => !repeated.includes(step) && becomes(step));
  // A list that was written whole has the new text in the place of the old one.
  const isWhole = repeated.length > 0 && all.length === old.length;
  const isInPlace = (step: TaskStep) =>
    isWhole && fresh.includes(all[old.indexOf(step)]) && stepsNamed(said, task).includes(step);
  const replaced = missing
    .filter((step) => orders.named('changes').includes(step) || isInPlace(step))
    .slice(0, fresh.length);
  const inOrder = all.flatMap((one) => {
    const step = present(one);
    return step ? (becomes(step) ?? []) : fresh.includes(one) ? one : [];
  });
  if (missing.length === replaced.length) return { steps: inOrder };
  // «Эвкалипт вон», «раздели маты на два пункта»
  const isSpokenOf = (step: TaskStep) => stepsNamed(said, task).includes(step) && !tellsDone(said, step.text);
  if (repeated.length > 0 && !orders.has('adds') && missing.every(isSpokenOf))
    return { steps: inOrder, hint: LOSES_STEPS };
  const isOnlyLeft = fresh.length === 0 && repeated.length > 0 && repeated.every((step) => becomes(step) === step);
  if (isOnlyLeft && orders.has('takes') && orders.named('takes').length === 0)
    return { steps: repeated, hint: LOSES_STEPS };
  const steps = old.flatMap((step) => fresh[replaced.indexOf(step)] ?? becomes(step) ?? []);
  const added = fresh.slice(replaced.length);
  const isSame = steps.length === old.length && steps.every((step) => old.includes(step));
  const isUnclear = (isSame && sent.hasOrder) || (added.some(({ done }) => done) && !orders.has('adds'));
  return { steps: [...steps, ...added], ...(isUnclear && { hint: WHICH_STEPS }) };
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
