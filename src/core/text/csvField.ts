const FORMULA_START = /^\s*[=+@-]/;

/** A text that a spreadsheet would read as a formula gets a quote in front and stays a text. */
function guardFormula(text: string): string {
  return FORMULA_START.test(text) ? `'${text}` : text;
}

export function quoteCsvField(text: string): string {
  return `"${guardFormula(text).replaceAll('"', '""')}"`;
}
