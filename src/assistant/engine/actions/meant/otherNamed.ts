import { nameStems } from '../../../../core/text/matchNames.ts';
import { normalizeText, trimText } from '../../../../core/text/normalizeText.ts';
import type { ProposedAction } from '../../orchestrator/requestTypes.ts';
import { tellApart } from './clauses.ts';
import { partAbout } from './clausesOfTask.ts';
import { listenTo } from './heard.ts';
import { type KnownRecords, namedGoods } from './knownRecords.ts';
import { isMentioned, namesIn, peopleNamed, withoutTeller } from './peopleNamed.ts';

interface Answer extends KnownRecords {
  actions: readonly ProposedAction[];
}

const PERSON = ['assignee_name', 'assignee_names', 'target_location', 'source_location'];
/** «Петрович взял баллон» as an issue to Пётр, «Вале таблетки, а Кате ошейник» as both for Валя */
export function otherPerson({ actions, text, heard = text, assets, tasks, people = [], speaker }: Answer): boolean {
  const words = withoutTeller(text);
  const named = peopleNamed(words, people);
  const about = tellApart(
    words,
    namedGoods(actions, assets).map(({ name }) => name),
  );
  return actions.some(({ payload }) => {
    const item = assets.find(({ id }) => id === payload.asset_id);
    // «Костя заберёт ванночку, а Тамара погладит распашонки» as both for Костя
    const task = tasks.find(({ id }) => id === payload.id);
    const work = actions.length > 1 && partAbout(words, task?.title ?? trimText(payload.title));
    const own = (item && about(item.name)?.own) || work || words;
    const isOther = (name: string) =>
      !isMentioned(heard, name) ||
      // «Егор Лапин взял», and there is another Егор
      (isMentioned(words, name) && named.length > 0 && !named.includes(name)) ||
      (!isMentioned(own, name) && people.some((one) => one !== speaker && isMentioned(own, one)));
    return PERSON.flatMap((field) => namesIn(payload[field])).some(
      (name) =>
        people.includes(name) && name !== speaker && !namesIn(task?.assignee_name).includes(name) && isOther(name),
    );
  });
}

/** «Из буфетной кассы» as the till «Касса проката», «в кладовку» as the shelf «Кухня»: another one is named, and better. */
export function otherPlace({ actions, text, earlier, assets, sections }: Answer): boolean {
  const heard = listenTo(text);
  // «Коле на карту» names «Карта Николая».
  const named = (name: string) => [...heard(name), ...name.split(' ').filter((word) => isMentioned(text, word))];
  const isBetter = (other: string, chosen: string) =>
    named(other).length > named(chosen).length && named(chosen).every((word) => named(other).includes(word));
  const used = JSON.stringify(actions);
  return actions.some(({ payload }) => {
    const item = assets.find(({ id, name }) => id === (payload.asset_id ?? payload.id) || name === payload.asset_name);
    const shelf = sections.find(({ id, name }) => id === payload.section_id || name === payload.section_name);
    const accounts =
      item?.kind === 'account' ? assets.filter(({ kind, id }) => kind === 'account' && !used.includes(id)) : [];
    // «И краску туда же»
    const isNamed = shelf && listenTo(earlier)(shelf.name).length > 0;
    const shelves = shelf && !isNamed ? sections.filter(({ id }) => id !== item?.section_id) : [];
    return (
      accounts.some(({ name }) => item && isBetter(name, item.name)) ||
      shelves.some(({ name }) => shelf && isBetter(name, shelf.name))
    );
  });
}

const QUOTED = /[«"](?<name>[^«»"]{2,200})[»"]/;

/** «Переименуй в «Стружка сосновая»» as «Стружка» */
export function nameCut({ actions, text }: Answer): boolean {
  const said = normalizeText(text.match(QUOTED)?.groups?.name);
  const isCut = (name: string) =>
    name !== '' && said !== name && (said.includes(name) || nameStems(said) === nameStems(name));
  return actions.some(
    ({ type, payload }) => type.startsWith('UPDATE') && isCut(normalizeText(trimText(payload.name ?? payload.title))),
  );
}
