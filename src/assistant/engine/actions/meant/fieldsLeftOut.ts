/*
 * Adds to a task call what the message asks for and the call lacks, and to a renaming the new
 * name. The name goes in first, for documents and assets too. Then the message is cut into
 * clauses, and those that say nothing beyond such an order are read for priority, day, assignee
 * and repetition. Each reader returns a partial payload, empty when nothing fits, and these are
 * merged over what was sent.
 */
import { isSameValue } from '../../../../core/records/sameValue.ts';
import { TASK_PRIORITIES } from '../../../../core/tasks/taskVocabulary.ts';
import { normalizeForMatch } from '../../../../core/text/normalizeText.ts';
import { numeralsToDigits } from '../../../../core/text/numerals.ts';
import { allMatches, replaceAllMatches, russian, says } from '../../../../core/text/russianPattern.ts';
import { saysCode } from '../../orchestrator/codeWords.ts';
import { readDue } from '../../orchestrator/readDue.ts';
import { firstOfRepeats, REPEATS, repeatSaid, speaksOfRepeat } from '../../orchestrator/readRepeat.ts';
import type { ActionPayload, ProposedAction } from '../../orchestrator/requestTypes.ts';
import type { UserClock } from '../../parser/intentTypes.ts';
import { todayDate } from '../../parser/localTime.ts';
import { DEADLINE_PHRASE } from '../../parser/russianDate.ts';
import { DAY_PHRASE } from '../../parser/russianDay.ts';
import { CLAUSE, restOfClause, type SpokenTask, withoutReasons } from './clausesOfTask.ts';
import { HANDS_OVER as PASSES_ON } from './crewAsSaid.ts';
import { dayOf } from './dueAsSaid.ts';
import { listenTo } from './heard.ts';
import { movedDay } from './movedDay.ts';
import { isMentioned, peopleGiven } from './peopleNamed.ts';

interface Told extends SpokenTask, UserClock {
  /** The deadline that the task has. */
  due?: string | null;
  /**
   * With several calls a clause counts only if it names this task; a lone call may claim clauses
   * that don't.
   */
  isOnlyCall: boolean;
}

/** «Заказ на пятницу отдай Вере» only says which. */
const HANDS_OVER = russian`\<(?:(?:от|пере)да|поруч|назнач|поставь на\>)`;
/**
 * The lookahead keeps «двигатель», a thing, from passing for «двигать», an order.
 */
const SETS_DAY = russian`\<(?:срок|дедлайн|перен|пере(?:дви|став|ки|бро)|сдви|двига(?!тел)|отлож)`;

/**
 * A call with the day, the priority and the repetition that the message asks for and a small model forgets: «медкнижки
 * передай Нине и сдвинь на пятницу». Only a clause that says nothing else leaves no doubt.
 */
export function withFieldsSaid(called: ProposedAction, told: Told): ProposedAction[] {
  const action = withNewName(called, told);
  const { type, payload } = action;
  const isNew = type === 'CREATE_TASK_DRAFT';
  // Documents and assets leave here with at most a new name. A change of a task goes on only if it
  // is the sole call and doesn't close the task.
  if (!isNew && !(type === 'UPDATE_TASK_DRAFT' && told.isOnlyCall && payload.status !== 'done')) return [action];
  const isOfTask = (clause: string) => listenTo(told.title)(clause).length > 0;
  const clauses = withoutReasons(told.text, told)
    .split(CLAUSE)
    .filter((clause) => (told.isOnlyCall || isOfTask(clause)) && restOfClause(clause, told).length === 0);
  // Cut from the full text, so clauses dropped as reasons are among these; their day shows below
  // whether a sent deadline was taken from the wrong place.
  const others = told.text.split(CLAUSE).filter((clause) => !clauses.includes(clause));
  // «Допиши: сдача 1.6» is what stands in the text.
  const isWritten = (clause: string) =>
    normalizeForMatch(String(payload.description ?? '')).includes(normalizeForMatch(clause));
  // A clause that names an existing task and hands it over gives no day, since its date may only
  // tell which task is meant.
  const orders = clauses.filter(
    (clause) => (isNew || !isOfTask(clause) || !says(clause, HANDS_OVER)) && !isWritten(clause),
  );
  // A deadline that was sent gives way only if it equals the day of the other clauses. On 28
  // December, «послезавтра, завтра дождь» sent with the 29th matches the rain and becomes the
  // 30th; a sent date that matches no other clause stays.
  const missing: ActionPayload = {
    ...priorityIn(clauses),
    // «Ставим послезавтра, завтра дождь»
    ...((!('due_date' in payload) || payload.due_date === dayIn(others, told).due_date) && dayIn(orders, told)),
    ...(type === 'UPDATE_TASK_DRAFT' && !('assignee_name' in payload) && heirIn(clauses, told)),
    ...(isNew && repeatIn(clauses, payload, told)),
  };
  // An empty set of additions passes this test too, so the same object is returned when nothing
  // was found.
  if (Object.entries(missing).every(([field, value]) => isSameValue(payload[field], value))) return [action];
  return [{ ...action, payload: { ...payload, ...missing } }];
}

const RENAME = '(?:переименуй|назови)(?:те)?';
export const IS_RENAMED = russian`\<${RENAME}\>`;
const NEW_NAME = russian`\<${RENAME}(?: просто)?(?: в)? «(?<name>[^«»]{1,200})»`;
const NAMED_BY: Record<string, string> = {
  UPDATE_TASK_DRAFT: 'title',
  UPDATE_DOCUMENT_DRAFT: 'title',
  UPDATE_ASSET_DRAFT: 'name',
};

/** «Договор назови «Оферта»» with anything but the new name */
function withNewName(action: ProposedAction, { text, isOnlyCall }: Told): ProposedAction {
  const field = NAMED_BY[action.type];
  const { name } = text.match(NEW_NAME)?.groups ?? {};
  // A name that was sent is kept, and with several calls it would be unclear which of them the new
  // name belongs to.
  if (!field || !name || !isOnlyCall || action.payload[field]) return action;
  return { ...action, payload: { ...action.payload, [field]: name } };
}

/** «Сдвинь на среду и перекинь на Дашу» */
function heirIn(clauses: readonly string[], { title, people }: Told): ActionPayload {
  const given = peopleGiven(clauses.filter((clause) => says(clause, PASSES_ON)).join(''), people);
  // Somebody named in the title is part of the work and no heir. Two remaining people leave it
  // open who takes over, so neither is set.
  const [heir, ...others] = given.filter((person) => !isMentioned(title, person));
  return heir && others.length === 0 ? { assignee_name: heir } : {};
}

const OF_PRIORITY = russian`\<(?:приоритет|сделай)`;

function priorityIn(clauses: readonly string[]): ActionPayload {
  const said = clauses.filter((clause) => says(clause, OF_PRIORITY)).join(' ');
  // Two priorities in the same message cancel each other, and nothing is added.
  const [priority, ...others] = TASK_PRIORITIES.filter((code) => saysCode(said, code));
  return priority && others.length === 0 ? { priority } : {};
}

const WHEN = russian`\<${DEADLINE_PHRASE}`;
const ANY_DAY = russian`\<(?:${DAY_PHRASE})`;
const LEADS_TO_DAY = russian`^(?:(?:после)?завтра|сегодня|(?:до|ко?|во?|через)\>)`;
/**
 * «На 2 дня» is a shift and no date: it is counted from the deadline the task has. Numerals are
 * digits by the time this is matched, so «на два дня» fits as well.
 */
const BY = russian`^на (?:\d{1,3} )?(?:дн|день|недел|месяц|час|полчаса|минут)`;

function dayIn(clauses: readonly string[], { text, title, due, ...clock }: Told): ActionPayload {
  const said = clauses.flatMap((clause) => {
    // Repetitions are blanked out first, or the weekday inside one would be read as a deadline.
    const words = replaceAllMatches(numeralsToDigits(clause), REPEATS, ' ');
    // «Торт на субботу» and «отчёт за пятницу» say which.
    const isOfThing = (at: number) => listenTo(title)(words.slice(0, at)).length > 0 && !says(words, SETS_DAY);
    // A phrase such as «завтра» or «до пятницы» counts wherever it stands. Others, such as «на
    // субботу», are dropped when words of the title come before them, unless the clause speaks of
    // moving a deadline.
    return allMatches(words, WHEN)
      .map(({ 0: found, index = 0 }) => ({ when: found.trim(), index }))
      .filter(({ when, index }) => says(when, ANY_DAY) && (says(when, LEADS_TO_DAY) || !isOfThing(index)))
      .map(({ when }) => when);
  });
  const [when, ...others] = said;
  // Two days in the clauses, or a day that is already part of the title, give no deadline.
  if (!when || others.length > 0 || normalizeForMatch(title).includes(normalizeForMatch(when))) return {};
  const now = due && dayOf(due, clock.timeZone);
  // A shift needs a present deadline; without one there is nothing to count from and the result is
  // empty.
  const day = says(when, BY) ? now && movedDay(text, title, now) : readDue(when, text, clock);
  // A day equal to the present deadline is no change.
  return day && dayOf(day, clock.timeZone) !== now ? { due_date: day } : {};
}

const REPEATED = 'человек просит повторять это: repeat_rule';

function repeatIn(
  clauses: readonly string[],
  { due_date, repeat_rule: given }: ActionPayload,
  { text, title, ...clock }: Told,
): ActionPayload {
  const repeat_rule = clauses.map(repeatSaid).find(Boolean);
  // A title that already speaks of repetition needs no rule, and a rule that was sent is replaced
  // only by a different one read from the message.
  if (speaksOfRepeat(title) || (given && (!repeat_rule || isSameValue(given, repeat_rule)))) return {};
  // «По будням», «2 раза в неделю»
  if (!repeat_rule) return clauses.some(speaksOfRepeat) ? { _to_confirm: true, _hint: REPEATED } : {};
  // A rule needs a first day: the one sent, else the one the message implies, else today's date,
  // which then has to be confirmed.
  const first = due_date ?? firstOfRepeats('', text, clock);
  if (first) return { repeat_rule, due_date: first };
  return {
    repeat_rule,
    due_date: todayDate(clock),
    _to_confirm: true,
    _hint: 'повторению нужен и первый срок, due_date',
  };
}
