import { isModestJson } from '../jsonBounds.ts';
import { NoPublicAddress, outsideFetch, type Reach } from '../outsideFetch.ts';

const MAX_RECORDS = 500;
/** In letters. 500 records with the longest texts that we take are a tenth of it. */
const MOST_RECEIVED = 64_000_000;
/** A run needs a minute for what it sends. One that goes on for ever would hold up those of others. */
const LONGEST_RUN = 180_000;

export type Fields = Record<string, unknown>;

/** What a connection needs to talk to its system, with address and token in the clear. */
export interface Access {
  provider: '1c' | 'bitrix24';
  entity: 'tasks' | 'assets';
  endpoint: string;
  token: string;
  group_id: number | null;
  responsible_id: number | null;
}

/** One of their records, with our names and codes in `data`. */
export interface Item {
  id: string;
  version: string;
  originId?: string | null;
  data: Fields;
}

/** An entry of the outbox. It is sent unchanged until the other side has taken or refused it. */
export interface Write {
  key: string;
  body: { id: string | null; originId: string; expectedVersion: string | null; data: Fields; changed: string[] };
}

export interface OtherSystem {
  verify(): Promise<void>;
  list(): Promise<Item[]>;
  /**
   * Gives the record as this write has left it. `isRepeat`: an earlier run may have sent it without hearing the answer.
   */
  write(write: Write, isRepeat: boolean): Promise<Item>;
}

/**
 * - `refused`: repeating won't help. A write leaves the outbox, and the others go on.
 * - `passing`: this request may work next time.
 * - `stop`: no further request of this run makes sense.
 */
type FailureKind = 'refused' | 'passing' | 'stop';

/** Its message is shown to the owner, so it never holds an address or a token. */
export class ExchangeFailure extends Error {
  constructor(
    readonly kind: FailureKind,
    message: string,
  ) {
    super(message);
  }
}

export const changedMeanwhile = () =>
  new ExchangeFailure('refused', 'изменена с обеих сторон. Приведите данные к одному виду в обеих системах.');

export const unreadableAnswer = () =>
  new ExchangeFailure('passing', 'Ответ внешней системы не удалось прочитать. Если это повторится, проверьте адрес.');

export const tooManyRequests = () => new ExchangeFailure('stop', 'Внешняя система просит подождать с запросами.');

export function checkSize(items: Item[]): void {
  if (items.length > MAX_RECORDS) {
    throw new ExchangeFailure('stop', 'Во внешней системе больше 500 таких записей, обмен рассчитан на 500.');
  }
}

export function failureOfStatus(status: number): ExchangeFailure {
  if (status === 401 || status === 403) {
    return new ExchangeFailure('stop', 'Нет доступа к внешней системе. Проверьте адрес и токен.');
  }
  if (status === 409) return changedMeanwhile();
  if (status === 429) return tooManyRequests();
  if (status >= 500 || status === 408) return new ExchangeFailure('passing', 'Внешняя система временно недоступна.');
  if (status >= 400) return new ExchangeFailure('refused', `Внешняя система отклонила запрос (код ${status}).`);
  return new ExchangeFailure('stop', 'Внешняя система перенаправляет запрос. Укажите её окончательный адрес.');
}

type Post = (method: string, body: unknown) => Promise<{ status: number; json?: unknown }>;

/** For one run: what it receives stays in memory until its end. */
export function connectionTo(access: Access, reach?: Reach): Post {
  let received = 0;
  const end = Date.now() + LONGEST_RUN;
  return async (method, body) => {
    if (Date.now() > end) throw new ExchangeFailure('stop', 'Внешняя система временно недоступна.');
    const { status, text } = await post(access, method, body, reach);
    received += text.length;
    if (received > MOST_RECEIVED) throw new ExchangeFailure('stop', 'Внешняя система присылает слишком много данных.');
    return { status, json: readAnswer(text) };
  };
}

/** Both systems name the method at the end of the address. */
async function post({ endpoint, token }: Access, method: string, body: unknown, reach?: Reach) {
  const url = new URL(endpoint);
  url.pathname = url.pathname.replace(/\/?$/, `/${method}`);
  const headers = {
    'Content-Type': 'application/json; charset=utf-8',
    ...(token && { Authorization: `Bearer ${token}` }),
  };
  const answer = await outsideFetch(url.href, { method: 'POST', headers, body: JSON.stringify(body) }, reach).catch(
    (failure: Error & { code?: string }) => {
      throw new ExchangeFailure('passing', reasonOf(failure));
    },
  );
  // 1C likes to begin with a byte-order mark.
  return { status: answer.status, text: answer.body.toString().replace(/^\uFEFF/, '') };
}

/** Undefined when it is no JSON of a modest size. */
function readAnswer(text: string): unknown {
  try {
    // Postgres stores neither NUL nor half a surrogate pair.
    return isModestJson(text) ? JSON.parse(text, (_key, value) => storable(value)) : undefined;
  } catch {
    return undefined;
  }
}

function reasonOf(failure: Error & { code?: string }): string {
  if (failure instanceof NoPublicAddress) {
    return 'Адрес внешней системы не найден в интернете. Нужен её публичный адрес HTTPS.';
  }
  if (/CERT|VERIFY/.test(failure.code ?? '')) return 'Сертификат внешней системы не прошёл проверку.';
  return 'Связь с внешней системой прервалась, или она не отвечает. Попробуйте позже.';
}

const storable = (value: unknown) => (typeof value === 'string' ? value.replace(/[\0\p{Cs}]/gu, '') : value);
