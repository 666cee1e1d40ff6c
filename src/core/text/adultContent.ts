import { russian } from './russianPattern.ts';

/** Bound to whole words and their beginnings: «анализ», «канал», «страховка» and «попкорн» are ordinary work. */
const ADULT_WORDS = [
  russian`18\+|nsfw|\<(?:porn|erotic|nudes?\>|naked|lingerie|fetish|bdsm|xxx\>|sex\>)`,
  russian`\<(?:секс(?!т)|эроти|порно|интимн|бдсм|фетиш|сперм|мастурб|дроч|минет\>|оралк|чулочк|в чулках)`,
  russian`\<(?:нагот(?:а|ы|у|е|ой)|нюд(?:с|сы)?|сися|киск(?:а|и|у)|жоп(?:а|у|ы)|попк(?:а|и|у)|конча|анал(?:ом|ьн\w{1,3})?)\>`,
  russian`\<(?:сиськ|трах(?:а|н|\>))|хуй|пизд`,
  // A bare wire is goods.
  russian`\<гол(?:ая|ый|ые) (?:девушк|девочк|женщин|мужчин|парн|фото|тел)`,
  // So is a member of a crew, a family or a board.
  russian`\<член(?:а|у|и|е)?(?:[\s,.!?]|$)(?! ?(?:команд|семь|бригад|коллектив|экипаж|правлен|совет|комисси|клуб|союз|сро|жюри|групп|кооператив))`,
];

/** Whether a text holds adult or obscene words; such texts stay out of notes, documents and the team's chat. */
export const hasAdultContent = (text: string | null | undefined): boolean =>
  Boolean(text) && ADULT_WORDS.some((words) => words.test(String(text)));
