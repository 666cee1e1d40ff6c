import { russian, says } from '../../../../core/text/russianPattern.ts';
import { wordsInstead } from '../../parser/wordsInstead.ts';
import { CLAUSE } from './clausesOfTask.ts';
import { withoutPeople } from './peopleNamed.ts';
import { INFINITIVE } from './sameWork.ts';
import { tellsOfDeed } from './spokenMovement.ts';

/** What people tell the assistant to do. */
const ORDER = russian`\<(?:(?:(?:по|вы|за|от|при|до|у|на)?ставь|напомни|запомни|(?:за|в|до|при|от|под|с)?пиши|добавь|дополни|внеси|перенеси|сдвинь|отложи|выдай|закрой|удали|убери|заведи|создай|отметь|оформи|поручи|назначь|отдай|передай|исправь|поправь|измени|переименуй|сними|верни)(?:те)?|пусть|давай|спи(?:ши|сыва)[а-яё]{1,3}|списание)\>`;

/** «Если завод рамы не привезёт, сдвинем», «эх, нам бы второй прицеп», «Тимур спрашивает, кто печатает» */
const OPEN = russian`\<(?:спрашива[ею]т|рассказ(?:ал|ыв))|\<(?:пока|еще|я) дума(?:ю|ем)\>|\<(?:если|вдруг)\>|^эх\>|\<(?:вот|был[аио]?|нам|мне) бы\>`;
/** «Не закрывай», «пока не заказываем», «не надо» */
const REFUSED = russian`\<не (?:надо|нужно|стоит|буд(?:у|ем)|[а-яё]{2,20}(?:[аеуя]й|[вдж]ь|[дзнтшк]и)(?:те)?|[а-яё]{2,20}[еи]м(?:ся)?)\>`;

/** Whether a message only wishes, refuses or considers something: there is nothing to write yet. */
export function ordersNothing(text: string, people: readonly string[] = []): boolean {
  const rest = text
    .split(CLAUSE)
    .filter((clause) => !says(clause, REFUSED))
    .join('');
  if (says(rest, ORDER)) return false;
  if (says(text, OPEN)) return true;
  const isRefused = rest !== text && wordsInstead(text, '') === null;
  return (
    isRefused && ![INFINITIVE, /\d/].some((other) => says(rest, other)) && !tellsOfDeed(withoutPeople(rest, people))
  );
}
