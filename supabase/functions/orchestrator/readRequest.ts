import type { HistoryEntry, RequestAttachment } from '../../../src/assistant/engine/orchestrator/requestTypes.ts';
import { UUID_PATTERN } from '../../../src/core/records/ids.ts';
import { withoutRuns } from '../../../src/core/text/withoutRuns.ts';
import { splitStickers } from '../../../src/ui/stickers/stickerMarker.ts';
import { Refusal } from '../_shared/answers.ts';
import { type SignedInCaller, workFor } from '../_shared/backend.ts';
import { isModestJson } from '../_shared/jsonBounds.ts';
import { readBody } from '../_shared/readBody.ts';
import { withoutSlang } from './slang.ts';
import { storable } from './storable.ts';

/** Who asks: the main chat, the chat beside a task, the job that describes stock items, the maker of templates. */
type Purpose = 'chat' | 'card' | 'descriptions' | 'template';

export interface AssistantRequest {
  purpose: Purpose;
  /** The request is answered once, however often it is sent. */
  requestId: string | null;
  userMessageId: string | null;
  workspaceId: unknown;
  /** What the user typed, as the thread keeps it. */
  typed: string;
  /** The words in it, as rules search them, without stickers and files; empty for a voice note that nobody understood. */
  text: string;
  /** The user's words with the texts of files. */
  message: string;
  /** The title of the last file that the assistant gave. */
  deliveredFile: string | null;
  history: HistoryEntry[];
  /** With pictures and recordings as data. */
  attachments: RequestAttachment[];
  /** Those of them whose texts the message repeats. */
  repeated: ReadonlySet<RequestAttachment>;
  /** As the thread keeps them. */
  storedAttachments: RequestAttachment[];
  /** Talk only: nothing is changed. */
  discuss: boolean;
  /** The task that the card's chat belongs to. */
  taskId: string | null;
  /** When and where it was said: the request may have waited for a network since. */
  saidAt: Date;
  timeZone: string;
  /** Units of the books' currency for a rouble; null when an older page doesn't say it. */
  bookRate: number | null;
  capabilities: string[];
}

const SIZE_LIMIT = 40 * 1024 * 1024;
/** In letters, whichever fields bring them. The thread keeps no longer text, and reading one would hold up everybody else. */
const TEXT_LIMIT = 200_000;
const FILES_LIMIT = 40;
/** In letters. The thread keeps where the files are, or a picture that could not be uploaded, and is read with them. */
const STORED_FILES_LIMIT = 5_000_000;
const NAME_LIMIT = 300;
export const HISTORY_LIMIT = 40;
const ENTRY_LIMIT = 32_000;
const TOO_LARGE = 'Сообщение с файлами слишком большое.';
const TOO_LONG = 'Текст слишком длинный. Сократите его или приложите файлом.';
const FILE_TEXT = '[Текст файла «';
const BEFORE_FILE_TEXT = '»]:\n';
/** Clients tell it before the user's own words, which it would read as a part of. Its end is looked for first, and once. */
const DELIVERED_FILE =
  /^(?=[^\n]*(?:\n\n|$))Факт: в этом чате уже лежит файл «([^\n]*?)» \(карточка выше\)[^\n]*(?:\n\n|$)/;

export async function readRequest(request: Request, caller: SignedInCaller): Promise<AssistantRequest> {
  const body = await readBody(request, SIZE_LIMIT);
  if (!body) throw new Refusal(413, TOO_LARGE);
  return workFor(caller, () => readFields(parse(body)));
}

function parse(body: Buffer): Record<string, unknown> {
  try {
    const json = body.toString();
    const fields = isModestJson(json) ? JSON.parse(json, storable) : null;
    if (typeof fields === 'object' && fields !== null) return fields;
  } catch {
    // Refused below, like everything else that is no request.
  }
  throw new Refusal(400, 'Запрос повреждён.');
}

function readFields(fields: Record<string, unknown>): AssistantRequest {
  const sent = withoutSlang(text(fields.message));
  const [fact, deliveredFile = null] = sent.match(DELIVERED_FILE) ?? [''];
  const message = sent.slice(fact.length);
  const typed = typeof fields.original_message === 'string' ? fields.original_message : message.split(FILE_TEXT, 1)[0];
  const attachments = filesOf(fields.attachments);
  if (Math.max(message.length, typed.length) > TEXT_LIMIT) throw new Refusal(413, TOO_LONG);
  const repeated = repeatedIn(message, attachments);
  const others = attachments.reduce((sum, file) => sum + (repeated.has(file) ? 0 : (file.text?.length ?? 0)), 0);
  if (message.length + others > TEXT_LIMIT) throw new Refusal(413, TOO_LONG);
  const storedAttachments = filesOf(fields.original_attachments);
  const stored = storedAttachments.reduce((sum, { url, text = '' }) => sum + url.length + text.length, 0);
  if (stored > STORED_FILES_LIMIT) throw new Refusal(413, TOO_LARGE);
  const context = (fields.context ?? {}) as Record<string, unknown>;
  const request: AssistantRequest = {
    purpose: purposeOf(fields, message),
    requestId: id(fields.request_id),
    userMessageId: id(fields.user_message_id),
    workspaceId: fields.workspace_id,
    typed,
    text: withoutRuns(splitStickers(typed).text),
    message,
    deliveredFile,
    history: list(fields.history).slice(-HISTORY_LIMIT).map(historyEntry),
    attachments,
    repeated,
    storedAttachments,
    discuss: fields.action_mode === 'discuss',
    taskId: id(context.entity_id),
    saidAt: pastMoment(fields.said_at),
    timeZone: knownTimeZone(fields.client_timezone),
    bookRate: typeof fields.book_rate === 'number' && fields.book_rate > 0 ? fields.book_rate : null,
    capabilities: list(fields.client_capabilities).map(text),
  };
  if (!message.trim() && attachments.length === 0) throw new Refusal(400, 'Сообщение пустое.');
  return request;
}

function filesOf(value: unknown): RequestAttachment[] {
  const files = list(value);
  if (files.length > FILES_LIMIT) throw new Refusal(413, 'К сообщению можно приложить до 40 файлов.');
  return files.map(attachment);
}

/** Pages write what they could read of the files behind the user's words, one file after the other. */
function repeatedIn(message: string, files: readonly RequestAttachment[]): Set<RequestAttachment> {
  let at = message.indexOf(FILE_TEXT);
  const isNext = ({ text }: RequestAttachment): boolean => {
    const start = message.indexOf(BEFORE_FILE_TEXT, at) + BEFORE_FILE_TEXT.length;
    if (!text || at < 0 || !message.startsWith(text, start)) return false;
    at = message.indexOf(FILE_TEXT, start + text.length);
    return true;
  };
  return new Set(files.filter(isNext));
}

function purposeOf(fields: Record<string, unknown>, message: string): Purpose {
  if (fields.force_mode === 'action') return 'template';
  if (fields.context_type === 'card') return 'card';
  return !fields.request_id && message.startsWith('[план ') ? 'descriptions' : 'chat';
}

const text = (value: unknown): string => (typeof value === 'string' ? value : '');
const list = (value: unknown): Record<string, unknown>[] => (Array.isArray(value) ? value.filter(Boolean) : []);

function id(value: unknown): string | null {
  if (value === undefined || value === null) return null;
  if (typeof value === 'string' && UUID_PATTERN.test(value)) return value.toLowerCase();
  throw new Refusal(400, 'Запрос повреждён.');
}

const historyEntry = ({ role, content }: Record<string, unknown>): HistoryEntry => ({
  role: role === 'assistant' ? 'assistant' : 'user',
  content: withoutRuns(text(content).slice(0, ENTRY_LIMIT)),
});

const attachment = (file: Record<string, unknown>): RequestAttachment => ({
  url: text(file.url) || text(file.dataUrl),
  name: text(file.name).slice(0, NAME_LIMIT),
  type: text(file.type).slice(0, NAME_LIMIT),
  ...(typeof file.size === 'number' && { size: file.size }),
  ...(typeof file.text === 'string' && { text: file.text }),
});

/** Older pages don't tell the moment, and a wrong clock may name one that is still to come: then it is the present one. */
function pastMoment(told: unknown): Date {
  const moment = new Date(text(told));
  return moment.getTime() < Date.now() ? moment : new Date();
}

function knownTimeZone(name: unknown): string {
  try {
    return new Intl.DateTimeFormat('en', { timeZone: text(name) }).resolvedOptions().timeZone;
  } catch {
    return 'Europe/Moscow';
  }
}
