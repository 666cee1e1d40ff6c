import { isNameOf } from '../../../../core/tasks/assignees/assigneeMatching.ts';
import { russian, says } from '../../../../core/text/russianPattern.ts';
import { changedFields } from '../../orchestrator/readFields.ts';
import type { ProposedAction } from '../../orchestrator/requestTypes.ts';
import type { Member } from './accessAsSaid.ts';
import { AWAY } from './clausesOfTask.ts';
import { guessed } from './doubt.ts';
import type { KnownTask } from './knownRecords.ts';
import {
  hasNickname,
  isMentioned,
  isSpokenAbout,
  mayName,
  namesIn,
  peopleBeside,
  peopleInRow,
  peopleNamed,
  REMINDS,
  speaksOfSelf,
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

/** «Игорь один не успевает» stays, and gets help. */
const ALONE = russian`\<(?:одн[аоу]|один|сам[аи]?)\>`;

/** «Галины завтра не будет, Пете посидеть с бабушкой» as a task for both */
const isAway = (text: string, person: string): boolean =>
  says(text, AWAY) && !says(text, ALONE) && isSpokenAbout(text, person);

const FOR_ME = russian`\<мне\>`;

/** A task goes to those whom the person has named, and those who do it already stay or leave as the words say. */
export function peopleAsSaid(action: ProposedAction, team: Team): ProposedAction[] {
  const { type, payload } = action;
  if (type === 'CREATE_TASK_DRAFT') return [assigneesAsSaid(action, team)];
  if (type !== 'UPDATE_TASK_DRAFT' && type !== 'UPDATE_TASK_ASSIGNEES') return [action];
  const present = namesIn(team.tasks.find(({ id }) => id === payload.id)?.assignee_name);
  if (type === 'UPDATE_TASK_ASSIGNEES') return [modeAsSaid(action, present, team)];
  if (!payload.assignee_name) return [action];
  const { assignee_name, ...others } = payload;
  const staying = whoStays(namesIn(assignee_name), present, team).join(', ');
  if (staying !== namesIn(assignee_name).join(', '))
    return [{ ...action, payload: { ...payload, assignee_name: staying } }];
  const isKept =
    present.length > 0 && namesIn(assignee_name).every((name) => present.some((one) => isNameOf(name, one)));
  // Small models repeat who does it, beside what they change.
  if (isKept && changedFields(others).length > 0) return [{ ...action, payload: others }];
  return withJoined(assigneesAsSaid(action, team), present, team);
}

/**
 * A small model forgets one of two, puts down who is speaking, or fills the field with anybody. Whom the message may
 * well mean by a short name, the model knows best.
 */
function assigneesAsSaid(
  action: ProposedAction,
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
  const row = isOnlyCall ? peopleInRow(text, people) : [];
  if (row.some(isGiven) && !row.every(isGiven)) return hint(row);

  const task = isNew ? `${title ?? ''} ${description ?? ''}` : (tasks.find((one) => one.id === id)?.title ?? '');
  const named = isOnlyCall ? peopleBeside(task, text, people) : [];
  const [only, ...more] = named.filter((person) => person !== speaker);
  if (given.length === 0) {
    if (only && more.length === 0) return hint([only]);
    return named.length === 0 && people.length > 1 && speaker && says(text, REMINDS) ? to([speaker]) : action;
  }
  const known = people.filter(isGiven);
  // «Напомни мне заплатить Вадиму» as a task for Вадим
  if (isNew && speaker && says(text, FOR_ME) && known.length > 0 && known.every((one) => isMentioned(task, one)))
    return to([speaker]);
  const present = known.filter((person) => !isAway(text, person));
  if (present.length > 0 && present.length < known.length) return hint(present);
  // «Глебу чистить снег, Тамаре проверить мышеловки» as one task for both
  const apart = known.filter((person) => isMentioned(text, person) && !peopleInRow(text, people).includes(person));
  if (isNew && apart.length > 1) return guessed(action, `у каждого своё дело: по вызову на ${apart.join(' и ')}`);
  const isMeant = (person: string) =>
    person === speaker ? speaksOfSelf(heard) || (isNew && !only) : mayName(heard, person);
  if (known.some(isMeant) || hasNickname(task, text, people)) return action;
  if (only && more.length === 0) return hint([only]);
  return known.length === 0
    ? action
    : guessed(
        action,
        `assignee_name: о человеке «${known.join(', ')}» речи не было. Если исполнителя не назвали, поле не нужно`,
      );
}

const JOINS = russian`\<(?:добав(?:ь|ить)|подключи|присоедини|вдвоем|втроем|под?мо(?:ч|ж|г|щ)|вместе с\>|тоже\>(?! он)|еще\>|туда же\>)`;
const HANDS_OVER = russian`\<(?:пере(?:да[йт]|ки[дн]|вес|назн)|отда|замен|вместо\>)`;

/** «С Натальей», but «с Натальи» */
const WITH = russian`\<со? (?<name>[а-яё]{2,20}(?:[оеё][йм]|ью))\>`;

/** Whether those who do a task now stay beside somebody new; null when the words don't tell. */
function staysBeside(others: readonly string[], { text, people }: Pick<Team, 'text' | 'people'>): boolean | null {
  const partner = text.match(WITH)?.groups?.name ?? '';
  const isWith = others.some((person) => isMentioned(partner, person));
  const [isAdded, isHandedOver] = [isWith || says(text, JOINS), says(text, HANDS_OVER)];
  if (isAdded !== isHandedOver) return isAdded;
  const row = peopleInRow(text, people);
  const joins = others.some((person) => row.includes(person));
  const leaves = others.some((person) => !row.includes(person) && isMentioned(text, person));
  return joins === leaves ? null : joins;
}

/** «Степан вместо Лилии» as both of them: without those who do it now and leave. */
function whoStays(given: readonly string[], present: readonly string[], team: Team): readonly string[] {
  const [old, fresh] = [true, false].map((isOld) =>
    given.filter((name) => present.some((person) => isNameOf(name, person)) === isOld),
  );
  return old.length > 0 && fresh.length > 0 && staysBeside(old, team) === false ? fresh : given;
}

function modeAsSaid(action: ProposedAction, present: readonly string[], team: Team): ProposedAction {
  const { assignee_names, assignee_ids = [], ...asked } = action.payload;
  const byId = team.members.filter(({ id }) => [assignee_ids].flat().includes(id));
  const given = [...namesIn(assignee_names), ...byId.map(({ full_name }) => full_name)];
  const isOld = (name: string) => present.some((person) => isNameOf(name, person));
  // «Сними с Гены, отдай Ильдару» as a removal of Ильдар, who doesn't do it
  const mode = asked.mode === 'remove' && !given.some(isOld) ? 'replace' : asked.mode;
  const staying = whoStays(given, present, team);
  if (mode !== 'remove' && staying.length < given.length) {
    return { ...action, payload: { id: action.payload.id, assignee_names: staying.join(', '), mode: 'replace' } };
  }
  const others = present.filter((person) => !given.some((name) => isNameOf(name, person)));
  // «Вместо Юли Аркадий» as a removal of Юля
  const [heir, ...more] = peopleNamed(team.text, team.people).filter((person) => !present.includes(person));
  if (mode === 'remove' && heir && more.length === 0 && says(team.text, HANDS_OVER)) {
    return { ...action, payload: { id: action.payload.id, assignee_names: heir, mode: 'replace' } };
  }
  if (mode === 'remove' || others.length === 0) return action;
  const stay = staysBeside(others, team);
  const said = stay === null ? undefined : stay ? 'add' : 'replace';
  const told = said ?? mode;
  const meant = told ? { ...action, payload: { ...action.payload, mode: told } } : action;
  return mode === (said ?? 'replace') || (said && !mode)
    ? meant
    : guessed(meant, `mode: сейчас делает ${others.join(', ')}. add оставит и их, replace поставит вместо них`);
}

/** «Подключи Дашу» as an edit would take the task from those who do it. */
export function withJoined(
  action: ProposedAction,
  present: readonly string[],
  team: Pick<Team, 'text' | 'people'>,
): ProposedAction[] {
  const { id, title_match, assignee_name, _to_confirm, _hint, ...others } = action.payload;
  if (!assignee_name || present.length === 0 || !staysBeside(present, team)) return [action];
  const task = { ...(id ? { id } : {}), ...(title_match ? { title_match } : {}) };
  const marks = { ...(_to_confirm ? { _to_confirm } : {}), ...(_hint ? { _hint } : {}) };
  const joined = { ...task, assignee_names: assignee_name, mode: 'add', ...marks };
  return [
    { ...action, type: 'UPDATE_TASK_ASSIGNEES', payload: joined },
    ...(Object.keys(others).length > 0 ? [{ ...action, payload: { ...task, ...others } }] : []),
  ];
}
