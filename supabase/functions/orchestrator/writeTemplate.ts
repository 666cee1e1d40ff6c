/*
 * Asks the model for a template and returns it as the text of a reply. An answer that cannot be
 * used is sent back once with a request to mend it; if the second is no better, a `ServiceFailure`
 * is thrown.
 */
import { type ModelService, ServiceFailure } from '../_shared/modelServices.ts';
import { askModel, type ModelMessage } from './askModel.ts';
import type { AssistantRequest } from './readRequest.ts';
import { type Reply, say } from './reply.ts';

const TIME_LIMIT = 95_000;

/** The client would take a field of these names for the whole answer. */
const REPLY_FIELDS = ['user_message', 'userMessage', 'reply'];

/** The template of a trade, as one JSON object of the form that the message asks for. */
export async function writeTemplate(service: ModelService, { message }: AssistantRequest): Promise<Reply> {
  // Both attempts share this signal, so the second has only what the first left of the 95 seconds.
  const signal = AbortSignal.timeout(TIME_LIMIT);
  const messages: ModelMessage[] = [
    { role: 'system', content: 'Ответь одним объектом JSON, без пояснений.' },
    { role: 'user', content: message },
  ];
  const { text } = await askModel(service, messages, [], signal);
  const template = readTemplate(text);
  if (template) return say(template);

  const again = 'Нужен один объект JSON с непустыми title, categories и sampleItems.';
  const second = await askModel(
    service,
    [...messages, { role: 'assistant', content: text || '{}' }, { role: 'user', content: again }],
    [],
    signal,
  );
  const mended = readTemplate(second.text);
  if (!mended) throw new ServiceFailure('the answer is no template');
  return say(mended);
}

/**
 * Whatever stands before the first brace and after the last is cut off. Without braces the slice
 * is empty, parsing throws, and the result is null, as it is for an empty title or list.
 */
function readTemplate(text: string): string | null {
  try {
    const template = JSON.parse(text.slice(text.indexOf('{'), text.lastIndexOf('}') + 1));
    for (const field of REPLY_FIELDS) delete template[field];
    const { title, categories, sampleItems } = template;
    return title && categories?.length > 0 && sampleItems?.length > 0 ? JSON.stringify(template) : null;
  } catch {
    return null;
  }
}
