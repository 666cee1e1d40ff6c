interface Request {
  messages: { content: unknown }[];
}

/** What a language model can read in one request: whoever plays it knows the records by the numbers there. */
export function readRequest(body: string): { numbered(fields: Record<string, unknown>): unknown } {
  const { messages = [] } = JSON.parse(body) as Partial<Request>;
  const lines = messages.flatMap(({ content }) => textOf(content).split('\n'));
  const numberOf = (name: string): string =>
    lines.map((line) => /^(\p{L}\d{1,5}) (.*)$/u.exec(line)).find((found) => found?.[2].startsWith(name))?.[1] ?? name;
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
