import { russian } from './russianPattern.ts';

/**
 * Only what can mean nothing else: «анализ» and «попкорн» are ordinary work, and a shop sells «Помада Nude 04», «Гель для
 * интимной гигиены», «Корм для киски» and wine with the mark 18+.
 */
const PICTURE = '(?:фото|фотк|видео|картинк|контент|фильм|ролик|сцен|переписк)[а-яё]{0,4}';
const ADULT_WORDS = [
  russian`\<(?:porn|erotic|nudes\>|naked|fetish|bdsm|sex\>)|nsfw`,
  russian`\<${PICTURE} (?:для взрослых|18\+)|\<18\+ ${PICTURE}|\<интимн[а-яё]{2,3} ${PICTURE}`,
  russian`\<(?:секс(?!т)|эроти|порно|бдсм|фетиш|мастурб|дроч|минет\>|оралк|в чулках)`,
  russian`\<(?:нагот(?:а|ы|у|е|ой)|нюд(?:с|сы)|сися|жоп(?:а|у|ы)|анал(?:ом|ьн(?:ый|ая|ое|ого|ую))?\>)`,
  russian`\<(?:сиськ|трах(?:а[елт]|н|\>))|хуй|пизд`,
  // A bare wire is goods.
  russian`\<гол(?:ая|ый|ые) (?:девушк|девочк|женщин|мужчин|парн|фото|тел)`,
  // So is a member of a crew, a family or a board.
  russian`\<член(?:а|у|и|е)?(?:[\s,.!?]|$)(?! ?(?:команд|семь|бригад|коллектив|экипаж|правлен|совет|комисси|клуб|союз|сро|жюри|групп|кооператив))`,
];

/** Whether a text holds adult or obscene words; such texts stay out of notes, documents and the team's chat. */
export const hasAdultContent = (text: string | null | undefined): boolean =>
  Boolean(text) && ADULT_WORDS.some((words) => words.test(String(text)));
