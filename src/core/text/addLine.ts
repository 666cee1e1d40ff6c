/** A text with what was added to it. Whoever adds a note means to keep the others, and a second try adds nothing. */
export function addLine(present: string | null | undefined, added: string): string {
  const text = (present ?? '').trim();
  if (!text) return added;
  return text.endsWith(added.trim()) ? text : `${text}\n${added}`;
}
