/*
 * Shows an assignment cue as a coloured line of text whose tone picks the classes, and nothing
 * without a cue.
 */
import type { AssignmentCue } from './assignees/assignmentCue.ts';

const TONES = {
  action: 'bg-accent/12 text-accent-text',
  wait: 'bg-warning/12 text-warning',
  ok: 'bg-sunken text-muted',
};

export function AssignmentCueNote({ cue }: { cue: AssignmentCue | null }) {
  if (!cue) return null;
  return <p className={`rounded-control px-3 py-2.5 font-medium text-small ${TONES[cue.tone]}`}>{cue.text}</p>;
}
