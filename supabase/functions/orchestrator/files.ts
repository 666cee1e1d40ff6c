import { Buffer } from 'node:buffer';
import type { RequestAttachment } from '../../../src/assistant/engine/orchestrator/requestTypes.ts';
import type { SignedInCaller } from '../_shared/backend.ts';
import { countUse } from '../_shared/countUse.ts';
import { modelService } from '../_shared/modelServices.ts';
import { readBody } from '../_shared/readBody.ts';
import { transcribe } from '../_shared/transcribe.ts';
import type { AssistantRequest } from './readRequest.ts';
import type { Conversation } from './reply.ts';

export interface ReadFiles {
  /** Data URLs. */
  pictures: string[];
  /** What else the files say, as text for the model. */
  notes: string[];
}

/** The files of a message in the forms that a language model takes. */
export async function readFiles({ asked, caller }: Conversation): Promise<ReadFiles> {
  const pictures = await readPictures(asked.attachments.filter(({ type }) => type.startsWith('image/')));
  const others = asked.attachments.filter((file) => !pictures.has(file));
  const notes = await Promise.all(others.map((file) => noteOn(file, asked, caller)));
  // Several links may lead to one.
  return { pictures: [...new Set(pictures.values())], notes: notes.filter(Boolean) };
}

/** In letters of a data URL. Pages make their pictures smaller before they send them. */
const PICTURE_LIMIT = 3_670_016;
/** Of all pictures of a request: 40 photos as pages make them. */
const PICTURES_LIMIT = 16_000_000;

/** What finds no room any more is told to the model like a file that cannot be read. */
async function readPictures(files: readonly RequestAttachment[]): Promise<Map<RequestAttachment, string>> {
  const pictures = new Map<RequestAttachment, string>();
  const known = new Set<string>();
  let room = PICTURES_LIMIT;
  for (const file of files) {
    const picture = await pictureOf(file);
    const size = known.has(picture) ? 0 : picture.length;
    if (!picture || size > room) continue;
    room -= size;
    pictures.set(file, picture);
    known.add(picture);
  }
  return pictures;
}

const PICTURE = /^data:image\/(?:png|jpeg|webp|gif);base64,/;

async function pictureOf({ url, type }: RequestAttachment): Promise<string> {
  if (PICTURE.test(url)) return url.length <= PICTURE_LIMIT ? url : '';
  const file = await fileAt(url, (PICTURE_LIMIT * 3) / 4);
  const data = file && `data:${type};base64,${Buffer.from(await file.arrayBuffer()).toString('base64')}`;
  return data && PICTURE.test(data) ? data : '';
}

async function noteOn(
  file: RequestAttachment,
  { repeated, text }: AssistantRequest,
  caller: SignedInCaller,
): Promise<string> {
  if (file.text) return repeated.has(file) ? '' : `[Текст файла «${file.name}»]:\n${file.text}`;
  if (!file.type.startsWith('audio/')) return `[Приложен файл «${file.name}», прочитать его не удалось.]`;
  // The words of a recording that was understood on the device already stand in the message.
  if (text) return '';
  const words = await wordsOf(file, caller);
  return words ? `[Голосовое сообщение]: ${words}` : '[Приложена запись голоса, разобрать её не удалось.]';
}

async function wordsOf({ url, type }: RequestAttachment, caller: SignedInCaller): Promise<string> {
  const service = modelService('SPEECH');
  const recording = service && (await fileAt(url));
  if (!service || !recording || !(await countUse(caller, 'SPEECH'))) return '';
  return transcribe(service, new Blob([recording], { type })).catch(() => '');
}

const FILE_LIMIT = 20 * 1024 * 1024;
const FETCH_LIMIT = 20_000;
const SIGNED = '/storage/v1/object/sign/chat-attachments/';
const DATA = /^data:[^,]*;base64,/;

/** Reads data URLs and signed links into the chats' own storage; no other address is ever called. */
async function fileAt(address: string, limit = FILE_LIMIT): Promise<Blob | null> {
  // Not by `fetch`, which takes seconds and a gigabyte for some of the longest, and holds up everybody meanwhile.
  const [head] = address.match(DATA) ?? [];
  if (head) return new Blob([Buffer.from(address.slice(head.length), 'base64')]);
  try {
    const url = new URL(address);
    if (!url.pathname.startsWith(SIGNED)) return null;
    // The host comes from the settings: the link's own may be anybody's.
    const own = new URL(url.pathname + url.search, process.env.SUPABASE_URL);
    const response = await fetch(own, { redirect: 'error', signal: AbortSignal.timeout(FETCH_LIMIT) });
    const body = response.ok ? await readBody(response, limit) : undefined;
    return body ? new Blob([body as BlobPart]) : null;
  } catch {
    return null;
  }
}
