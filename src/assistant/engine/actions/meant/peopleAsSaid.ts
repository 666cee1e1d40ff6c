import { isNameOf } from '../../../../core/tasks/assignees/assigneeMatching.ts';
import { russian, says } from '../../../../core/text/russianPattern.ts';
import { changedFields, fieldsNamed } from '../../orchestrator/readFields.ts';
import type { ProposedAction } from '../../orchestrator/requestTypes.ts';
import type { Member } from './accessAsSaid.ts';
import { crewAsSaid, isIn } from './crewAsSaid.ts';
import { guessed } from './doubt.ts';
import type { KnownTask } from './knownRecords.ts';
import {
  hasNickname,
  isMentioned,
  isRefusedTo,
  isSpokenAbout,
  mayName,
  namesIn,
  partnersIn,
  peopleBeside,
  peopleGiven,
  peopleInRow,
  peopleNamed,
  REMINDS,
  speaksOfSelf,
  speaksOfUs,
  timesNamed,
} from './peopleNamed.ts';

interface Team {
  text: string;
  /** All that was said in the last messages, by whomever. */
  heard: string;
  /** The names of all who work here. */
  people: readonly string[];
  speaker: string;
  members: readonly Member[];
  /** With those who do them now. */
  tasks: readonly KnownTask[];
  isOnlyCall: boolean;
}

const TO_ME = russian`\<напомни(?:те)? мне\>`;
const LET = russian`\<пусть (?:лучше )?(?<name>[а-яё]{2,20})`;
const BY_MYSELF = russian`\<(?:мне|сама?|себе)\>`;

/** A task goes to those whom the person has named, and those who do it already stay or leave as the words say. */
export function peopleAsSaid(action: ProposedAction, team: Team): ProposedAction {
  const { type, payload } = action;
  if (type === 'CREATE_TASK_DRAFT') return assigneesAsSaid(action, [], team);
  const isGiven = type === 'UPDATE_TASK_ASSIGNEES';
  if (!isGiven && (type !== 'UPDATE_TASK_DRAFT' || payload.assignee_name === undefined)) return action;
  const { title = '', assignee_name: now } = team.tasks.find(({ id }) => id === payload.id) ?? {};
  const task = { title, present: namesIn(now) };
  const { assignee_name, ...others } = payload;
  const byId = team.members.filter(({ id }) => [payload.assignee_ids].flat().includes(id));
  const given = [...namesIn(assignee_name ?? payload.assignee_names), ...byId.map(({ full_name }) => full_name)];
  const isSpokenOf = (person: string) => isMentioned(team.text, person) || speaksOfSelf(team.text);
  // Small models repeat who does it, or nobody, beside what they change.
  const isRepeated =
    given.length > 0
      ? given.every((name) => isIn(task.present, name))
      : !fieldsNamed(team.text).includes('assignee_name') && !task.present.some(isSpokenOf);
  if (!isGiven && isRepeated && changedFields(others).length > 0) return { ...action, payload: others };
  if (given.length === 0 || payload.mode === 'remove') return crewAsSaid(action, given, task, team);
  const edit = { type: 'UPDATE_TASK_DRAFT', payload: { id: payload.id, assignee_name: given.join(', ') } };
  const { assignee_name: named, ...marks } = assigneesAsSaid(edit, task.present, team).payload;
  const field = isGiven ? 'assignee_names' : 'assignee_name';
  const meant = marks._hint ? { ...action, payload: { ...payload, ...marks, [field]: named } } : action;
  return crewAsSaid(meant, namesIn(named), task, team);
}

/**
 * A small model forgets one of two, puts down who is speaking, or fills the field with anybody. Whom the message may
 * well mean by a short name, the model knows best.
 */
function assigneesAsSaid(
  action: ProposedAction,
  present: readonly string[],
  { text, heard, people, speaker, tasks, isOnlyCall }: Team,
): ProposedAction {
  const { id, assignee_name, title, description } = action.payload;
  const isNew = action.type === 'CREATE_TASK_DRAFT';
  const given = namesIn(assignee_name);
  const isGiven = (person: string) => given.some((one) => isNameOf(one, person));
  const to = (names: readonly string[]) => ({
    ...action,
    payload: { ...action.payload, assignee_name: names.join(', ') },
  });
  const hint = (names: readonly string[]) => guessed(to(names), `assignee_name: человек назвал ${names.join(' и ')}`);
  const row = isOnlyCall ? peopleInRow(text, people, speaker) : [];
  if (row.some(isGiven) && !row.every((person) => isGiven(person) || present.includes(person))) return hint(row);

  const task = isNew ? `${title ?? ''} ${description ?? ''}` : (tasks.find((one) => one.id === id)?.title ?? '');
  // «Ренату и Олесе разобрать леса» names no Леся there.
  const inTitle = peopleNamed(task, people, text);
  const isInTitle = (person: string) => inTitle.includes(person);
  const named = isOnlyCall ? peopleBeside(task, text, people) : [];
  const [only, ...more] = named.filter((person) => person !== speaker);
  if (given.length === 0) {
    if (only && more.length === 0) return hint([only]);
    return named.length === 0 && people.length > 1 && speaker && says(text, REMINDS) ? to([speaker]) : action;
  }
  const known = people.filter(isGiven);
  if (known.some((person) => isRefusedTo(text, person))) {
    const { assignee_name: _, ...others } = action.payload;
    return guessed({ ...action, payload: others }, 'assignee_name: этому человеку дело не поручают');
  }
  // «Напомни мне запечь утку, Тамара придёт»
  if (isNew && isOnlyCall && says(text, TO_ME) && !known.includes(speaker) && row.length === 0) return to([speaker]);
  // «Вадим без подсветок, пусть Эля закажет»
  const called = text.match(LET)?.groups?.name ?? '';
  const [one, ...both] = people.filter((person) => isSpokenAbout(called, person));
  if (isOnlyCall && one && both.length === 0 && known.length > 0 && !known.includes(one) && !present.includes(one))
    return hint([one]);
  const getting = peopleGiven(text, people);
  // «Напомни позвонить Гусеву, Аркадий закончил»
  if (isNew && isOnlyCall && speaker && says(text, REMINDS) && getting.length === 0 && known.length > 0)
    return to([speaker]);
  // «Дай Петру в помощь Николая»: Пётр does it already.
  const isHelped = (one: string) => present.includes(one) && known.some((person) => isMentioned(text, person));
  // «Напомни Косте забрать ключи у Эли» as a task for Эля, «Уле купить печенье, я не успеваю» for who is speaking
  const isNext = (one: string) => one !== speaker && !isHelped(one) && !isInTitle(one);
  const [heir, ...heirs] = isOnlyCall ? getting.filter(isNext) : [];
  const isOther = (one: string) => !getting.includes(one) || isInTitle(one);
  const isTheirs = known.length === 0 || known.includes(heir) || (known.includes(speaker) && says(text, BY_MYSELF));
  if (heir && heirs.length === 0 && !isTheirs && known.every(isOther)) return hint([heir]);
  // «Напомни мне заплатить Вадиму» and «купить Тамаре цветы» as tasks for Вадим and Тамара
  const isObject = (one: string) =>
    peopleNamed(String(title ?? task), people, text).includes(one) && timesNamed(heard, one) === 1;
  if (isNew && known.length > 0 && known.every(isObject)) return to(says(text, REMINDS) ? [speaker] : []);
  // «Галины завтра не будет, Пете посидеть с бабушкой» as a task for both, or for who is speaking as well
  const isMeantToo = (person: string) =>
    (!isInTitle(person) && (getting.includes(person) || isMentioned(partnersIn(text), person))) ||
    (person === speaker ? speaksOfUs(heard, people) : !isMentioned(text, person) && mayName(heard, person));
  const fresh = known.filter((person) => !present.includes(person));
  const meant = fresh.filter(isMeantToo);
  if (meant.length > 0 && meant.length < fresh.length) return hint(meant);
  // «Глебу чистить снег, Тамаре проверить мышеловки» as one task for both
  const apart = known.filter((person) => isMentioned(text, person) && !peopleInRow(text, people).includes(person));
  if (isNew && apart.length > 1) return guessed(action, `у каждого своё дело: по вызову на ${apart.join(' и ')}`);
  const isMeant = (person: string) =>
    person === speaker
      ? speaksOfUs(heard, people) || (isNew && (!only || says(text, REMINDS)))
      : mayName(heard, person);
  if (known.some(isMeant) || hasNickname(task, text, people)) return action;
  if (only && more.length === 0) return hint([only]);
  return known.length === 0
    ? action
    : guessed(
        action,
        `assignee_name: о человеке «${known.join(', ')}» речи не было. Если исполнителя не назвали, поле не нужно`,
      );
}
