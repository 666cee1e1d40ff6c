/*
 * Holds the draft of a new direct chat and shows one of two steps for it in a sheet. While
 * isWriting is false, that is the people of the space with the code form as footer; continuing
 * with a code brings up the first message. Code and text live here and not in the steps, so they
 * survive going back and forth.
 */
import { useState } from 'react';
import { useLanguage } from '../../../core/i18n/useLanguage.ts';
import { SheetDialog } from '../../../ui/dialogs/SheetDialog.tsx';
import { parseInviteCode } from '../../data/inviteCode.ts';
import { FirstMessageStep } from './FirstMessageStep.tsx';
import { InviteCodeForm } from './InviteCodeForm.tsx';
import { PeopleStep } from './PeopleStep.tsx';

interface ChatPeopleModalProps {
  open: boolean;
  onClose: () => void;
  /** With a valid code the dialog begins with the first message. */
  initialCode?: string;
}

/** Starts a direct chat: with somebody of the current space, or with anybody by a code and a first message. */
export function ChatPeopleModal({ open, onClose, initialCode }: ChatPeopleModalProps) {
  const { tx } = useLanguage();
  const [draft, setDraft] = useState({ open: false, code: '', message: '', isWriting: false });
  // Setting state while rendering makes React render again before it shows anything, so no old
  // draft flashes up. The comparison holds once per flip of open, which means that closing resets
  // the draft as well, and that a new initialCode is ignored while the dialog stays open.
  if (open !== draft.open) {
    const code = parseInviteCode(initialCode) ?? '';
    // Without a usable code this gives '' and the step with the people.
    setDraft({ open, code, message: '', isWriting: code !== '' });
  }
  // Merges into the latest draft, so that a patch leaves the other fields as they are.
  const change = (patch: Partial<typeof draft>) => setDraft((now) => ({ ...now, ...patch }));

  return (
    <SheetDialog
      open={open}
      onClose={onClose}
      title={tx(draft.isWriting ? 'Первое сообщение' : 'Новый чат')}
      sheetClassName="max-h-[75dvh]"
      footer={
        !draft.isWriting && (
          <InviteCodeForm
            code={draft.code}
            onCode={(code) => change({ code })}
            onContinue={(code) => change({ code, isWriting: true })}
          />
        )
      }
    >
      {draft.isWriting ? (
        <FirstMessageStep
          code={draft.code}
          message={draft.message}
          onMessage={(message) => change({ message })}
          onBack={() => change({ isWriting: false })}
          onSent={onClose}
        />
      ) : (
        <PeopleStep onLeave={onClose} />
      )}
    </SheetDialog>
  );
}
