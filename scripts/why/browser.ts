import 'fake-indexeddb/auto';

/** As much of a browser as the assistant's shortcuts ask for. Its server knows the procedures in `answers`, no more. */
export const browser = {
  isOnline: true,
  answers: new Map<string, (asked: Record<string, string>) => unknown>(),
};

const stored = new Map<string, string>();

async function answerRequest(address: string | URL, { body }: RequestInit = {}): Promise<Response> {
  const procedure = new URL(address).pathname.split('/').at(-1) ?? '';
  const answer = browser.answers.get(procedure)?.(JSON.parse(String(body)));
  return Response.json(answer ?? []);
}

const values = {
  window: new EventTarget(),
  localStorage: {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, value: string) => void stored.set(key, value),
    removeItem: (key: string) => void stored.delete(key),
  },
  navigator: {
    language: 'ru',
    get onLine() {
      return browser.isOnline;
    },
  },
  fetch: answerRequest,
};
for (const [name, value] of Object.entries(values)) Object.defineProperty(globalThis, name, { value });
