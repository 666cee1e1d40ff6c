/**
 * Parses a request body and returns a function that swaps texts beginning with «@», at any depth
 * of the given fields, for the numbers those records carry in the messages.
 */
interface Request {
  messages: { content: unknown }[];
}

/** What a language model can read in one request: whoever plays it knows the records by the numbers there. */
export function readRequest(body: string): { numbered(fields: Record<string, unknown>): unknown } {
  const { messages = [] } = JSON.parse(body) as Partial<Request>;
  const lines = messages.flatMap(({ content }) => textOf(content).split('\n'));
  const records = lines.flatMap((line) => {
    const [, number, told] = /^(\p{L}\d{1,5}) (.*)$/u.exec(line) ?? [];
    // The added colon lets a line that ends right after the name pass the exact search too.
    return number ? { number, told: `${told}:` } : [];
  });
  // The name with its colon is tried first, so that «Клей» isn't taken for an earlier «Клей
  // белый»; an unknown name comes back as it is, without «@».
  const numberOf = (name: string): string =>
    [`${name}:`, name].flatMap((start) => records.find(({ told }) => told.startsWith(start)) ?? [])[0]?.number ?? name;
  return {
    numbered: (fields) =>
      JSON.parse(JSON.stringify(fields), (_key, value) =>
        typeof value === 'string' && value.startsWith('@') ? numberOf(value.slice(1)) : value,
      ),
  };
}

const textOf = (content: unknown): string =>
  typeof content === 'string'
    ? content
    : Array.isArray(content)
      ? content.map((part) => part?.text ?? '').join('\n')
      : '';
