/*
 * Answers orders meant for the application itself: switching the language, joining by an invite
 * code, opening a screen, and frequent questions with a fixed reply. `commandApp` first lets task
 * requests and facts to remember go by, then has `readCommand` try language, code and the table of
 * replies in that order. What comes back is either let through or dropped in favour of `PASS`, so
 * that later steps can read the message. The drop concerns results that would change something
 * while the message orders nothing.
 */
import { readCode } from '../../../core/people/codes.ts';
import { firstMatch, russian, says } from '../../../core/text/russianPattern.ts';
import { isTaskCreationRequest } from '../../../reports/requests/taskRequest.ts';
import {
  act,
  ask,
  type IntentContext,
  type IntentResult,
  PASS,
  type ParserStep,
  type UserRequest,
} from './intentTypes.ts';
import { ordersNothing } from './ordersNothing.ts';

/**
 * Anchored at both ends, so the whole order has to be about the language: «переключи на
 * английский» fits, but a longer sentence that merely mentions English does not.
 */
const LANGUAGE = russian`^(?:переключи|смени|измени|поменяй|установи|включи) (?:(?:язык|интерфейс)(?: приложения)? )?(?:на )?(?<language>английский|русский|english|russian)(?: (?:язык|интерфейс))?[.!\s]{0,9}$`;

/** It may be shown in two halves, and behind «ID ·». */
const CODE = '(?:id[\\s·:#]{1,5})?(?<code>[a-z0-9]{4}[ -][a-z0-9]{4}|[a-z0-9]{4,12})(?![a-z0-9_])';
/**
 * From loose to strict: a verb of adding or inviting with «команд» or «код» close behind, then
 * «код приглашения», then a bare «код» whose value must end the order. The last has no other hint
 * that an invite is meant, hence the anchor.
 */
const INVITE_CODES = [
  russian`(?:добав|приглас|приня)[а-яё]{0,6}.{0,28}?\<(?:команд|код)\S{0,12} ${CODE}`,
  russian`\<код приглашен[а-яё]{0,3}[:\s]{1,9}${CODE}`,
  russian`\<код[:\s]{1,9}${CODE}[.!]?$`,
];
/**
 * Kept as pattern source because it serves twice: as a lookahead in the first reply and as the
 * check on a found code. Adding a word here changes both.
 */
const OTHER_SUBJECT = 'задач|касс|склад';

/**
 * `String.raw` keeps the backslash of `\<`, which an ordinary string would lose before the text
 * gets into the patterns below.
 */
const SHOW = String.raw`\<(?:открой|покажи|зайди(?: в)?)`;

/** What is often asked for, with the reply and the screen that it opens; the first that fits counts. */
const REPLIES: readonly (readonly [asked: RegExp, say: string, view?: string])[] = [
  [
    russian`^(?!.{0,400}(?:${OTHER_SUBJECT})).{0,400}(?:приглас|добав).{0,24}(?:в команд|сотрудник|коллег|по email|по почт|почт[уе])`,
    'В команду принимаю по коду из личного кабинета коллеги, не по почте. Пришли код.',
  ],
  [
    russian`память чат|запоминай чат|включи.{0,24}память|история чат|чаты? в памят`,
    'В командном и личном чате пишу, если обращаешься ко мне. Историю этих чатов сюда не тащу — они закрытые. Раздел «Память» убран.',
  ],
  [
    russian`^(?:помоги )?состав[а-яё]{2,4} список документов`,
    'Такой список удобно вести задачей. Напишите, например: «создай задачу: собрать документы в поездку: паспорт, билеты, страховка».',
  ],
  [
    russian`(?:смен|поменя|измен).{0,20}(?:\<рол(?:ь|и|ей|ям|ями)\>|доступ|\<прав(?:а|о|ами)?\>)`,
    'Роли и доступ — в профиле команды. Открываю.',
    'profile',
  ],
  [russian`(?:какие|список) (?:у меня )?чат`, 'Чаты команды и личные — в Чатах. Открываю.', 'team_chat'],
  [russian`^(?:покажи|где) (?:мои|наши) вещи`, 'Открываю склад: там видно, что есть и где лежит.', 'resources'],
  [russian`${SHOW} (?:командн[а-яё]{0,3} )?чат`, 'Открываю чаты.', 'team_chat'],
  [russian`${SHOW} (?:личн[а-яё]{0,3} чат|директ|диалог)`, 'Открываю личные чаты.', 'direct_chat'],
  [russian`${SHOW} (?:профил|настройк|аккаунт)`, 'Открываю профиль.', 'profile'],
  [russian`${SHOW} команд`, 'Открываю профиль — команда там.', 'profile'],
  // «Покажи задачи Петра», «на завтра»
  [
    russian`${SHOW} (?:задач[а-яё]{0,2}|дела) (?!пожалуйста\>|команды\>)[а-яё\d]`,
    'Открываю список всех дел: нужные отберите в нём.',
    'tasks',
  ],
  [russian`${SHOW} (?:задач|дела)`, 'Открываю дела.', 'tasks'],
  [russian`${SHOW} (?:склад|ресурс)`, 'Открываю склад.', 'resources'],
  [russian`${SHOW} (?:касс|финанс|деньг|бюджет)`, 'Открываю кассу.', 'finance'],
  [russian`${SHOW} документ`, 'Открываю документы.', 'documents'],
  [russian`${SHOW} (?:аналитик|отчет)`, 'Открываю аналитику.', 'analytics'],
];

/**
 * «Запомни: код …» states a fact, and must not send an invite.
 */
const REMEMBER = russian`^запомни`;

/** A question may open a screen, but only an order invites somebody. A task or a fact may speak of any of this. */
export const commandApp: ParserStep = (request, context) => {
  const { text, order } = request;
  if (isTaskCreationRequest(text) || says(order, REMEMBER)) return PASS;
  const result = readCommand(request, context);
  // Opening a screen changes no records, so it is allowed for a question as well; a language
  // change or an invite counts as writing and needs a real order.
  const writes = result?.actions.some(({ type }) => type !== 'OPEN_APP_VIEW');
  return !result || (writes && ordersNothing(order)) ? PASS : result;
};

/** Commands to the application itself, and the answers to what is often asked about teams and chats. */
function readCommand({ text, order }: UserRequest, context: IntentContext): IntentResult | null {
  const named = order.match(LANGUAGE)?.groups?.language;
  if (named) {
    // Both spellings of English give `en`; the other two words that `LANGUAGE` accepts, «русский»
    // and «russian», fall to `ru`.
    const [language, name] = russian`английский|english`.test(named) ? ['en', 'English'] : ['ru', 'русский'];
    return act(`Переключаю язык на ${name}.`, text, context, ['UPDATE_PROFILE_DRAFT', { language }]);
  }
  const code = firstMatch(order, INVITE_CODES)?.groups?.code;
  // A code next to a task, an account or the stock belongs to those, so no invite is made; the
  // order may still fit one of the replies below.
  if (code && !says(order, russian`${OTHER_SUBJECT}`)) {
    return act('Проверяю код приглашения.', text, context, ['CREATE_TEAM_INVITE', { invite_code: readCode(code) }]);
  }
  // The defaults cover an order that fits no row: `say` is then empty and the result null. Since
  // the first hit wins, «покажи задачи Петра» has to stand above the plain «покажи задачи».
  const [, say = '', view] = REPLIES.find(([asked]) => says(order, asked)) ?? [];
  if (!say) return null;
  return view ? act(say, text, context, ['OPEN_APP_VIEW', { view }]) : ask(say);
}
