/*
 * Builds a chat request body and posts it over HTTP to the orchestrator function of a running test
 * server, under a person's own session or the anonymous key, so that a caller can check the
 * status, the raw text and the parsed answer together.
 */
import type { TestServer } from '../../../../server/testing/testServer.ts';
import { CLIENT_CAPABILITIES } from '../../../../src/assistant/engine/actions/actionTypes.ts';
import type {
  OrchestratorResponse,
  ProposedAction,
} from '../../../../src/assistant/engine/orchestrator/requestTypes.ts';
import type { Person } from '../../../tests/people.ts';

export type Answer = OrchestratorResponse & { proposed_actions: ProposedAction[] };

/** A request of the main chat, as the application sends it. */
export const chatRequest = <More extends object>(more: More) => ({
  context_type: 'main',
  action_mode: 'create',
  history: [],
  attachments: [],
  client_timezone: 'Europe/Moscow',
  client_capabilities: CLIENT_CAPABILITIES,
  ...more,
});

/** What the assistant answers a person: parsed, or the text of a refusal. */
export async function ask(
  server: TestServer,
  person: Person | null,
  body: unknown,
): Promise<{ status: number; answer: Answer; text: string }> {
  // A null person skips the sign-in lookup; without a session token the header below falls back to
  // the anonymous key.
  const session = await person?.client.auth.getSession();
  // A string body goes out untouched, so a caller can send text that isn't valid JSON.
  const response = await fetch(`${server.url}/functions/v1/orchestrator`, {
    method: 'POST',
    headers: { Authorization: `Bearer ${session?.data.session?.access_token ?? server.anonKey}` },
    body: typeof body === 'string' ? body : JSON.stringify(body),
  });
  // A response body can be read only once, so the JSON is parsed from this text.
  const text = await response.text();
  // Outside 200–299 nothing is parsed, and `answer` is null.
  return { status: response.status, text, answer: response.ok ? JSON.parse(text) : null };
}
