import { APP_VERSION_LABEL } from '../../core/appIdentity.ts';
import { supabase } from '../../core/backend/client.ts';
import { readSettings } from '../../core/backend/settings.ts';
import { blobToDataUrl } from '../../core/files/downloadBlob.ts';
import type { SupportTopic } from './supportTopics.ts';

/** What the person has filled in. */
export interface SupportTicket {
  /** Stays the same when an unchanged form is sent again, so that the ticket is stored once. */
  id: string;
  topic: SupportTopic;
  contact: string;
  message: string;
  workspaceId: string | null;
  withDiagnostics: boolean;
  files: File[];
}

const SUPPORT_UNAVAILABLE_TEXT = 'Поддержка временно недоступна. Обращение сохранено в форме — попробуйте позже.';
const UNREADABLE_FILE = 'Не удалось прочитать файл. Прикрепите его заново.';
const SIGNED_OUT = 'Войдите в аккаунт, чтобы написать в поддержку.';
const PATIENCE_MS = 35_000;

/** Gives the ticket's number, or a Russian text that tells why there is none. */
export async function sendSupportTicket(
  ticket: SupportTicket,
  userId: string,
): Promise<{ ticketId: string } | { error: string }> {
  const attachments = await readFiles(ticket.files).catch(() => null);
  if (!attachments) return { error: UNREADABLE_FILE };
  try {
    const { data, error } = await supabase.auth.getSession();
    // Without a network an old session can't be renewed; the person is signed in all the same.
    if (error) return { error: SUPPORT_UNAVAILABLE_TEXT };
    if (data.session?.user.id !== userId) return { error: SIGNED_OUT };
    return await post({ ...describeTicket(ticket), attachments }, data.session.access_token);
  } catch {
    return { error: SUPPORT_UNAVAILABLE_TEXT };
  }
}

function describeTicket({ id, topic, contact, message, workspaceId, withDiagnostics }: SupportTicket) {
  const diagnostics = withDiagnostics ? { version: APP_VERSION_LABEL, platform: navigator.userAgent } : null;
  return { id, topic, contact: contact.trim(), message: message.trim(), workspaceId, diagnostics };
}

async function post(body: object, accessToken: string): Promise<{ ticketId: string } | { error: string }> {
  const { backendUrl, anonKey } = readSettings();
  const response = await fetch(`${backendUrl}/functions/v1/support-ticket`, {
    method: 'POST',
    headers: { Authorization: `Bearer ${accessToken}`, apikey: anonKey, 'Content-Type': 'application/json' },
    body: JSON.stringify(body),
    signal: AbortSignal.timeout(PATIENCE_MS),
  });
  const reply = await response.json().catch(() => null);
  if (response.ok && reply?.ok === true && typeof reply.ticketId === 'string') return { ticketId: reply.ticketId };
  return { error: (typeof reply?.error === 'string' && reply.error) || SUPPORT_UNAVAILABLE_TEXT };
}

function readFiles(files: File[]) {
  return Promise.all(
    files.map(async (file) => ({ name: file.name, content: (await blobToDataUrl(file)).split(',')[1] })),
  );
}
