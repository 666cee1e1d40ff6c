/*
 * Turns refusals of the backend into wording for the user. Each exported function goes through its
 * own table of message fragments from top to bottom and translates the label of the first match.
 * The fragments are compared case-sensitively with the backend's text, so a change of wording
 * there silently ends the match.
 */
import { describeError } from '../../core/errors/describeError.ts';
import { tx } from '../../core/i18n/translate.ts';

/** By fragments of the backend's message; the first hit wins. */
type Refusals = { fragments: string[]; label: string }[];

/**
 * Order decides where fragments overlap: a message with "уже состоит в 3 командах" fits both the
 * second and the third entry, and gets the label about the limit because that one stands first.
 */
const INVITE_REFUSALS: Refusals = [
  { fragments: ['уже в вашей команде'], label: 'Этот пользователь уже в вашем пространстве' },
  { fragments: ['3 командах', 'лимит'], label: 'Пользователь уже состоит в 3 общих пространствах (лимит)' },
  { fragments: ['уже состоит', 'already'], label: 'Этот пользователь уже состоит в пространстве' },
  { fragments: ['ожидает', 'pending'], label: 'Этот пользователь уже имеет ожидающее приглашение' },
  {
    fragments: ['не найден', 'not found'],
    label: 'Пользователь с таким кодом не найден. Попросите коллегу скопировать свой код из личного кабинета.',
  },
  { fragments: ['себя'], label: 'Нельзя пригласить себя' },
  { fragments: ['запретил приглашения в команды'], label: 'Этот человек запретил приглашения в общие пространства' },
];

const FULL = 'Вы уже состоите в 3 общих пространствах (лимит)';

const APPLY_REFUSALS: Refusals = [
  { fragments: ['не найден'], label: 'Пространство с таким кодом не найдено' },
  { fragments: ['свою команду'], label: 'Нельзя подать заявку в своё пространство' },
  { fragments: ['уже'], label: 'Вы уже в этом пространстве или заявка уже отправлена' },
  { fragments: ['3 командах'], label: FULL },
  { fragments: ['не принимает'], label: 'Это пространство сейчас не принимает заявки' },
];

const ACCEPT_REFUSALS: Refusals = [{ fragments: ['3 командах', 'лимит'], label: FULL }];

export const describeInviteRefusal = (failure: unknown) => describe(INVITE_REFUSALS, failure, tx('Ошибка приглашения'));
export const describeApplyRefusal = (failure: unknown) =>
  describe(APPLY_REFUSALS, failure, tx('Не удалось подать заявку'));
/**
 * No text for an empty message is given here, so whatever the table does not know goes to
 * `describeError`.
 */
export const describeAcceptRefusal = (failure: unknown) => describe(ACCEPT_REFUSALS, failure);

/**
 * A message that fits no entry is left to `describeError`. The fallback `withoutMessage` serves
 * just failures with no message at all, including null, which is read as an empty object.
 */
function describe(refusals: Refusals, failure: unknown, withoutMessage?: string): string {
  const { message = '' } = (failure ?? {}) as { message?: string };
  const known = refusals.find(({ fragments }) => fragments.some((fragment) => message.includes(fragment)));
  if (known) return tx(known.label);
  return (!message && withoutMessage) || describeError(failure);
}
