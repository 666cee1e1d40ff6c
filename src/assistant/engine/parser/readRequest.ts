import { russian } from '../../../core/text/russianPattern.ts';
import { stripPersonaAddress } from '../personaAddress.ts';
import type { UserRequest } from './intentTypes.ts';
import { type KnownNames, withoutNames } from './withoutNames.ts';

const PLEASE = russian`(?:^|,? )(?:пожалуйста|плиз|пж)(?:,? |[.!…]{0,9}$)`;

/** «на объект 👍», «на объект))»: a smile at the end belongs to no name. */
const SMILE = /(?:\s{0,9}(?:\p{Extended_Pictographic}|\p{Emoji_Modifier}|\uFE0F|\u200D)){1,50}$/u;
const withoutSmile = (text: string): string => {
  const words = text.replace(SMILE, '');
  return words.includes('(') ? words : words.replace(/\s{0,9}[:;]?-?\){1,50}$/, '');
};

/** «ну ладно, сегодня мы выдали…»: words that change nothing in the order that follows. */
const LEAD_IN = russian`^(?:(?:прошу|просим|просьба|ну|так|ладно|ок|хорошо|слушай|давай|теперь|срочно|сегодня|сейчас|только что|уже|еще|я|мы)[,.!]? ){1,5}`;

export function readRequest(message: string, known: KnownNames): UserRequest {
  const text = message.trim();
  const addressed = withoutSmile(stripPersonaAddress(text)).replace(PLEASE, ' ').trim();
  const order = addressed.replace(LEAD_IN, '');
  const unnamed = withoutNames(addressed, known);
  return {
    text,
    addressed,
    order,
    unnamed: { addressed: unnamed, order: unnamed.slice(addressed.length - order.length) },
  };
}
