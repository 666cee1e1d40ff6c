import { readBody } from './readBody.ts';

/** A service that speaks the protocol of OpenAI's, from the settings `<USE>_API_URL`, `<USE>_API_KEY`, `<USE>_MODEL`. */
export interface ModelService {
  address: string;
  key: string;
  model: string;
}

/** Undefined when nothing is set up for this use. */
export function modelService(use: 'ASSISTANT' | 'SPEECH' | 'IMAGE'): ModelService | undefined {
  const setting = (name: string) => (process.env[name] ?? '').trim();
  // Speech and pictures may share the assistant's address. A key goes to its own address only.
  const owner = setting(`${use}_API_URL`) ? use : 'ASSISTANT';
  const address = setting(`${owner}_API_URL`).replace(/\/+$/, '');
  const model = setting(`${use}_MODEL`);
  return address && model ? { address, key: setting(`${owner}_API_KEY`), model } : undefined;
}

/** The service refused, broke off or talked nonsense. Its own words are not repeated: they may quote the request. */
export class ServiceFailure extends Error {
  constructor(
    message: string,
    readonly status = 0,
  ) {
    super(message);
  }
}

const LONGEST_ANSWER = 2 * 1024 * 1024;

/** Asks the service and gives its answer as parsed JSON, of whatever form. */
export async function askService(
  { address, key }: ModelService,
  path: string,
  body: FormData | object,
  signal: AbortSignal,
  limit = LONGEST_ANSWER,
): Promise<unknown> {
  const isForm = body instanceof FormData;
  const headers = {
    ...(key && { Authorization: `Bearer ${key}` }),
    ...(!isForm && { 'Content-Type': 'application/json' }),
  };
  try {
    const response = await fetch(`${address}${path}`, {
      method: 'POST',
      headers,
      body: isForm ? body : JSON.stringify(body),
      redirect: 'error',
      signal,
    });
    const answer = await readBody(response, limit);
    if (!response.ok) throw new ServiceFailure(`the service answered ${response.status}`, response.status);
    if (!answer) throw new ServiceFailure('the answer is too long');
    return JSON.parse(new TextDecoder().decode(answer));
  } catch (failure) {
    if (failure instanceof ServiceFailure) throw failure;
    throw new ServiceFailure(`the service gave no answer (${(failure as Error).name})`);
  }
}
