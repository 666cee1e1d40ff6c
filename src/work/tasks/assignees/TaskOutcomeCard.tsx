/*
 * Renders the end of a task as a coloured label, followed by its title, its description and, if
 * there is one, the text of the outcome. It only displays what it is given; outcome.key picks the
 * colours and outcome.label the words.
 */
import { tx } from '../../../core/i18n/translate.ts';
import { DescriptionText } from '../../../ui/text/DescriptionText.tsx';
import { OUTCOME_TONE_CLASSES } from '../taskOptions.ts';
import type { ClosedOutcome } from './assignmentCue.ts';

interface TaskOutcomeCardProps {
  title: string;
  description: string;
  outcome: ClosedOutcome;
  outcomeText: string;
}

/** A closed task: how it ended, and what it was. */
export function TaskOutcomeCard({ title, description, outcome, outcomeText }: TaskOutcomeCardProps) {
  // Trimmed first, so that a text of nothing but spaces or line breaks leaves out the whole box.
  // Line breaks inside the text are kept when it is shown.
  const text = outcomeText.trim();
  return (
    <div className="flex flex-col items-start gap-3">
      <span className={`rounded-chip px-3 py-1 font-semibold text-small ${OUTCOME_TONE_CLASSES[outcome.key]}`}>
        {tx(outcome.label)}
      </span>
      <h3 className="font-bold text-heading tracking-tight wrap-anywhere">{title}</h3>
      <DescriptionText value={description} className="w-full rounded-card border border-border bg-card p-3.5" />
      {text && (
        <div className="w-full rounded-card bg-sunken p-3.5">
          <p className="text-caption text-muted">{tx(outcome.label)}</p>
          <p className="mt-1 whitespace-pre-line wrap-anywhere">{text}</p>
        </div>
      )}
    </div>
  );
}
