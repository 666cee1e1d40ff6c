import { normalizeText } from '../../../core/text/normalizeText.ts';
import { firstMatch, russian, says } from '../../../core/text/russianPattern.ts';
import { isTaskCreationRequest } from '../../../reports/requests/taskRequest.ts';
import { PERSONA_NAMES } from '../personaNames.ts';
import { act, ask, type IntentResult, PASS, type ParserStep } from './intentTypes.ts';
import { ordersNothing } from './ordersNothing.ts';

const LANGUAGE = russian`^(?:${PERSONA_NAMES}[,!\s]{1,9})?(?:пожалуйста[,\s]{1,9})?(?:переключи|смени|измени|поменяй|установи|включи) (?:(?:язык|интерфейс)(?: приложения)? )?(?:на )?(?<language>английский|русский|english|russian)(?: (?:язык|интерфейс))?[.!\s]{0,9}$`;

const CODE = '(?<code>[a-z0-9]{4,12})(?![a-z0-9_])';
const INVITE_CODES = [
  russian`(?:добав|приглас|приня)[а-яё]{0,6}.{0,28}?\<(?:команд|код)\S{0,12} ${CODE}`,
  russian`\<код приглашен[а-яё]{0,3}[:\s]{1,9}${CODE}`,
  russian`\<код[:\s]{1,9}${CODE}[.!]?$`,
];
const OTHER_SUBJECT = russian`задач|касс|склад`;

const BY_MAIL = russian`(?:приглас|добав).{0,24}(?:в команд|сотрудник|коллег|по email|по почт|почт[уе])`;
const ROLES = russian`(?:смен|поменя|измен).{0,20}(?:\<рол(?:ь|и|ей|ям|ями)\>|доступ|\<прав(?:а|о|ами)?\>)`;
const CHAT_MEMORY = russian`память чат|запоминай чат|включи.{0,24}память|история чат|чаты? в памят`;
const CHAT_LIST = russian`(?:какие|список) (?:у меня )?чат`;

/** What stands behind «открой», «покажи» or «зайди в», with the screen and the reply; the first that fits counts. */
const SCREENS = [
  ['(?:командн[а-яё]{0,3} )?чат', 'team_chat', 'Открываю чаты.'],
  ['(?:личн[а-яё]{0,3} чат|директ|диалог)', 'direct_chat', 'Открываю личные чаты.'],
  ['(?:профил|настройк|аккаунт)', 'profile', 'Открываю профиль.'],
  ['команд', 'profile', 'Открываю профиль — команда там.'],
  ['(?:задач|дела)', 'tasks', 'Открываю дела.'],
  ['(?:склад|ресурс)', 'resources', 'Открываю склад.'],
  ['(?:касс|финанс|деньг|бюджет)', 'finance', 'Открываю кассу.'],
  ['документ', 'documents', 'Открываю документы.'],
  ['(?:аналитик|отчет)', 'analytics', 'Открываю аналитику.'],
].map(([screen, view, say]) => ({ view, say, wording: russian`\<(?:открой|покажи|зайди(?: в)?) ${screen}` }));

const REMEMBER = russian`^запомни`;

/** A question may open a screen, but only an order invites somebody. A task or a fact may speak of any of this. */
export const commandApp: ParserStep = ({ text, order }, { workspaceId }) => {
  if (isTaskCreationRequest(text) || says(order, REMEMBER)) return PASS;
  const result = parseAppCommand(text, workspaceId);
  const writes = result?.actions.some(({ type }) => type !== 'OPEN_APP_VIEW');
  return !result || (writes && ordersNothing(order)) ? PASS : result;
};

/** Commands to the application itself, and the answers to what is often asked about teams and chats. */
function parseAppCommand(text: string, workspaceId: string): IntentResult | null {
  const request = normalizeText(text);
  const context = { workspaceId };

  const language = request.match(LANGUAGE)?.groups?.language;
  if (language) {
    return /английский|english/.test(language)
      ? act('Переключаю язык на English.', text, context, ['UPDATE_PROFILE_DRAFT', { language: 'en' }])
      : act('Переключаю язык на русский.', text, context, ['UPDATE_PROFILE_DRAFT', { language: 'ru' }]);
  }
  const code = firstMatch(text, INVITE_CODES)?.groups?.code;
  if (code && !says(request, OTHER_SUBJECT)) {
    const invite_code = code.toUpperCase();
    return act('Проверяю код приглашения.', text, context, ['CREATE_TEAM_INVITE', { invite_code }]);
  }
  if (says(request, BY_MAIL) && !says(request, OTHER_SUBJECT)) {
    return ask('В команду принимаю по коду из личного кабинета коллеги, не по почте. Пришли код.');
  }
  if (says(request, ROLES)) {
    return act('Роли и доступ — в профиле команды. Открываю.', text, context, ['OPEN_APP_VIEW', { view: 'profile' }]);
  }
  if (says(request, CHAT_MEMORY)) {
    return ask(
      'В командном и личном чате пишу, если обращаешься ко мне. Историю этих чатов сюда не тащу — они закрытые. Раздел «Память» убран.',
    );
  }
  if (says(request, CHAT_LIST)) {
    return act('Чаты команды и личные — в Чатах. Открываю.', text, context, ['OPEN_APP_VIEW', { view: 'team_chat' }]);
  }
  const screen = SCREENS.find(({ wording }) => says(text, wording));
  return screen ? act(screen.say, text, context, ['OPEN_APP_VIEW', { view: screen.view }]) : null;
}
