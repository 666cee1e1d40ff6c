import { parseLooseJson } from '../../../src/assistant/engine/orchestrator/looseJson.ts';
import { findTool, type ModelTool } from '../../../src/assistant/engine/orchestrator/modelTools.ts';
import { unwrapReplyJson } from '../../../src/assistant/engine/orchestrator/replyText.ts';
import { type ModelCall, takeWrittenCalls } from '../../../src/assistant/engine/orchestrator/writtenCalls.ts';
import { askService, type ModelService, ServiceFailure } from '../_shared/modelServices.ts';

export type MessagePart = { type: 'text'; text: string } | { type: 'image_url'; image_url: { url: string } };

export interface ModelMessage {
  role: 'system' | 'user' | 'assistant' | 'tool';
  content: string | MessagePart[];
  tool_calls?: { id: string; type: 'function'; function: { name: string; arguments: string } }[];
  /** The call that a tool's message answers. */
  tool_call_id?: string;
}

export interface ModelAnswer {
  text: string;
  calls: ModelCall[];
}

/** One answer of the language model. Services differ in everything but these few fields. */
export async function askModel(
  service: ModelService,
  messages: readonly ModelMessage[],
  tools: readonly ModelTool[],
  signal: AbortSignal,
): Promise<ModelAnswer> {
  const offer = tools.length > 0 ? { tools, tool_choice: 'auto' } : {};
  const order = { model: service.model, messages, ...offer };
  // A model that says nothing has not answered: it is asked once more.
  for (const _ of [1, 2]) {
    const answer = readAnswer(await askService(service, '/chat/completions', order, signal), tools);
    if (answer.text || answer.calls.length > 0) return answer;
  }
  throw new ServiceFailure('the answer is empty');
}

interface Choice {
  message?: {
    content?: unknown;
    tool_calls?: { function?: { name?: unknown; arguments?: unknown } }[] | null;
  };
}

function readAnswer(answer: unknown, tools: readonly ModelTool[]): ModelAnswer {
  const [choice] = (answer as { choices?: Choice[] } | null)?.choices ?? [];
  const { content, tool_calls } = choice?.message ?? {};
  const called = (Array.isArray(tool_calls) ? tool_calls : []).map((call) => ({
    type: String(call?.function?.name ?? ''),
    given:
      typeof call?.function?.arguments === 'string'
        ? parseLooseJson(call.function.arguments)
        : call?.function?.arguments,
  }));
  const written = readContent(textOf(content), tools);
  return { text: written.text, calls: called.length > 0 ? called : written.calls };
}

/** Models without tool calls write the actions into their text, often with a few words around them. */
function readContent(content: string, tools: readonly ModelTool[]): ModelAnswer {
  const { text, calls } = takeWrittenCalls(content, (name) => findTool(name, tools) !== undefined);
  const said = unwrapReplyJson(text);
  return { text: said.startsWith('{') && calls.length > 0 ? '' : said, calls };
}

function textOf(content: unknown): string {
  const parts = Array.isArray(content) ? content : [{ text: content }];
  const text = parts.map((part) => (typeof part?.text === 'string' ? part.text : '')).join('');
  // Some models think aloud before they answer.
  return (text.split('</think>').pop() ?? '').trim();
}
