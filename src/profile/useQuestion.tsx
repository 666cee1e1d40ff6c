import { useState } from 'react';
import { useAction } from '../ui/controls/useAction.ts';
import { ConfirmDialog } from '../ui/dialogs/ConfirmDialog.tsx';

export interface Question {
  title: string;
  description: string;
  confirmLabel: string;
  danger?: boolean;
  /** The title of the toast that tells a failure. */
  failureTitle: string;
  work: () => Promise<unknown>;
}

export type Ask = (question: Question) => void;

/** The one confirmation of a section: `ask` opens it, and it stays until the confirmed work has ended. */
export function useQuestion() {
  const action = useAction();
  // Kept after closing: the dialog shows its texts while it leaves.
  const [question, setQuestion] = useState<Question>();
  const [isOpen, setIsOpen] = useState(false);

  const ask: Ask = (asked) => {
    setQuestion(asked);
    setIsOpen(true);
  };

  const dialog = question && (
    <ConfirmDialog
      {...question}
      open={isOpen}
      onClose={() => action.isBusy || setIsOpen(false)}
      onConfirm={() => action.run(question.failureTitle, question.work).then(() => setIsOpen(false))}
    />
  );
  return { ask, dialog };
}
