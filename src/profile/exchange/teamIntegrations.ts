/*
 * Calls the server function that manages lasting exchange connections, with the action and
 * workspace in the body. An error text from the server takes precedence over the general
 * connection message.
 */
import { FunctionsHttpError } from '@supabase/supabase-js';
import { supabase } from '../../core/backend/client.ts';
import type { ExchangeEntity } from './csv/csvFields.ts';
import type { ExchangeDirection, ExchangeProvider } from './exchangeVocabulary.ts';

export interface ExchangeConnection {
  id: string;
  provider: ExchangeProvider;
  source: string;
  entity: ExchangeEntity;
  direction: ExchangeDirection;
  status: string;
  last_run: string;
  enabled: boolean;
  pending: boolean;
  report: { error: string; imported?: number; exported?: number; conflicts?: string[]; remaining?: number };
}

export type ConnectionAction = 'pause' | 'resume' | 'sync';

export async function callTeamIntegrations(
  workspaceId: string,
  action: 'list' | 'verify' | 'save' | ConnectionAction,
  extra: object = {},
): Promise<{ connections?: ExchangeConnection[] }> {
  const { data, error } = await supabase.functions.invoke('team-integrations', {
    body: { action, workspaceId, ...extra },
  });
  // For an HTTP error the client leaves the response unread in `context`, so the server's own
  // explanation is read from there. A body that isn't JSON becomes null and ends in the general
  // message below.
  const answer = error instanceof FunctionsHttpError ? await error.context.json().catch(() => null) : data;
  if (answer?.error) throw new Error(answer.error);
  if (error) throw new Error('Не удалось связаться с сервером интеграций.');
  return answer ?? {};
}
