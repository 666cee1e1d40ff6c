import type { TaskStep } from '../../../src/assistant/engine/actions/meant/stepsNamed.ts';
import { mergeLines } from './mergedLines.ts';
import { asOne, type Line, readLines } from './textLines.ts';
import type { TextOrder } from './textOrder.ts';

const linesOf = (steps: readonly TaskStep[]) => readLines(steps.map(({ text }) => text).join('\n'), asOne);
const textOf = ({ mark, parts }: Line): string => mark + parts.map(({ text, end }) => text + end).join('');

/** The steps with the new ones, each in the place of the one that it is about, or where it belongs; null where nobody can tell. */
export function withNewSteps(
  steps: readonly TaskStep[],
  fresh: readonly TaskStep[],
  order: TextOrder,
): TaskStep[] | null {
  const text = linesOf(steps);
  if (fresh.length === 0 || text.lines.length !== steps.length || steps.length === 0) return [...steps, ...fresh];
  const before = new Map(text.lines.map((line, at) => [line, { step: steps[at], text: textOf(line) }]));
  if (!mergeLines(text, linesOf(fresh), order)) return null;
  return text.lines.map((line) => {
    const written = textOf(line).trim();
    const old = before.get(line);
    if (old?.text === textOf(line)) return old.step;
    const one = fresh.find((step) => step.text.trim() === written) ?? { text: written };
    return old?.step.done ? { ...one, done: true } : one;
  });
}
