/*
 * Checks an unknown request body and turns it into a TicketForm, or throws one and the same
 * refusal at the first thing that does not fit. The attachments are read and decoded first, then
 * the id and topic are checked, then the texts. Whoever receives the form can rely on trimmed,
 * non-empty texts and on at most six non-empty files.
 */
import { isUuid } from '../../../src/core/records/ids.ts';
import { SUPPORT_TOPICS } from '../../../src/profile/support/supportTopics.ts';
import { Refusal } from '../_shared/answers.ts';

export interface TicketForm {
  id: string;
  topic: string;
  contact: string;
  message: string;
  workspaceId: string | null;
  diagnostics: { version: string; platform: string } | null;
  files: { name: string; content: Buffer }[];
}

const FILES_LIMIT = 6;
const BYTES_LIMIT = 10 * 1024 * 1024;

/** The form as it was sent, or a refusal that tells the person what to look at. */
export function readTicket(body: unknown): TicketForm {
  const form = record(body);
  const attachments = form.attachments ?? [];
  if (!Array.isArray(attachments) || attachments.length > FILES_LIMIT) throw badForm();
  const files = attachments.map((attachment) => {
    const { name, content } = record(attachment);
    // Base64 grows by a third: 10 MB become about 14 million characters, well below the 20,971,520
    // allowed here. Longer text is refused before it is decoded.
    return { name: text(name, 150), content: Buffer.from(text(content, BYTES_LIMIT * 2), 'base64') };
  });
  const bytes = files.reduce((sum, file) => sum + file.content.length, 0);
  // Decoding skips characters that are not base64, so a text that was not empty can still yield no
  // bytes.
  if (bytes > BYTES_LIMIT || files.some((file) => file.content.length === 0)) throw badForm();
  if (!isUuid(form.id) || !SUPPORT_TOPICS.some(({ value }) => value === form.topic)) throw badForm();
  return {
    id: form.id,
    topic: String(form.topic),
    contact: text(form.contact, 200),
    message: text(form.message, 5000),
    workspaceId: isUuid(form.workspaceId) ? form.workspaceId : null,
    diagnostics: form.diagnostics ? readDiagnostics(record(form.diagnostics)) : null,
    files,
  };
}

function readDiagnostics({ version, platform }: Record<string, unknown>) {
  // Missing values become empty, and long ones are cut instead of refused.
  return { version: String(version ?? '').slice(0, 200), platform: String(platform ?? '').slice(0, 500) };
}

function record(value: unknown): Record<string, unknown> {
  if (typeof value !== 'object' || value === null) throw badForm();
  return value as Record<string, unknown>;
}

/**
 * Anything but a string counts as empty and is refused. The length is measured after trimming, and
 * a zero character is refused because Postgres text cannot hold it.
 */
function text(value: unknown, longest: number): string {
  // A text that was cut in the middle of an emoji can't be stored as it is.
  const trimmed = typeof value === 'string' ? value.trim().replace(/\p{Surrogate}/gu, '�') : '';
  if (trimmed === '' || trimmed.length > longest || trimmed.includes('\0')) throw badForm();
  return trimmed;
}

function badForm(): Refusal {
  return new Refusal(400, 'Проверьте обращение: заполните вопрос и контакт.');
}
