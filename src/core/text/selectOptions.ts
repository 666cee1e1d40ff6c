export interface SelectOption {
  value: string;
  label: string;
}

/** The options of a select in the order of the codes; a code without a label shows itself. */
export const toSelectOptions = (codes: readonly string[], labels: Record<string, string>): SelectOption[] =>
  codes.map((code) => ({ value: code, label: Object.hasOwn(labels, code) ? labels[code] : code }));
