/*
 * Opens a sheet where a personal code is typed and sent as an invitation to the given space. The
 * button, the sheet and the typed code are all held here, while the parent supplies onInvited to
 * refresh its own data. A refusal is turned into text by describeInviteRefusal and shown under the
 * field.
 */
import UserPlus from 'lucide-react/icons/user-plus';
import { useState } from 'react';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { inviteTeamMember } from '../../core/workspace/membership.ts';
import { Button } from '../../ui/controls/Button.tsx';
import { ErrorLine } from '../../ui/controls/ErrorLine.tsx';
import { useFormAction } from '../../ui/controls/useFormAction.ts';
import { FormButtons } from '../../ui/dialogs/FormButtons.tsx';
import { SheetDialog } from '../../ui/dialogs/SheetDialog.tsx';
import { useToast } from '../../ui/toast/useToast.ts';
import { CodeInput } from './CodeInput.tsx';
import { describeInviteRefusal } from './refusalTexts.ts';

/** The button that invites somebody by their personal code, with its sheet. */
export function InviteSheet({ workspaceId, onInvited }: { workspaceId: string; onInvited: () => Promise<void> }) {
  const { tx } = useLanguage();
  const toast = useToast();
  const { isBusy, error, submit } = useFormAction(describeInviteRefusal);
  const [isOpen, setIsOpen] = useState(false);
  const [code, setCode] = useState('');
  // Spaces alone do not count as a code. The trimming is for this test; inviteTeamMember gets the
  // text as typed.
  const canSubmit = Boolean(code.trim());
  // While an invitation is being sent, closing does nothing, so the sheet stays to show the
  // outcome.
  const close = () => isBusy || setIsOpen(false);

  // Clearing and closing come after both awaits. If either one throws, the sheet stays open with
  // the code still in the field, ready to be corrected.
  const invite = () =>
    submit(async () => {
      await inviteTeamMember(code, workspaceId);
      await onInvited();
      setCode('');
      setIsOpen(false);
      toast.success(tx('Приглашение отправлено. После принятия участник появится в пространстве.'));
    });

  return (
    <>
      <Button onClick={() => setIsOpen(true)}>
        <UserPlus size={18} aria-hidden />
        {tx('Пригласить участника')}
      </Button>
      <SheetDialog
        open={isOpen}
        title={tx('Пригласить по коду')}
        onClose={close}
        onSubmit={invite}
        canSubmit={canSubmit}
        footer={
          <FormButtons
            label={tx('Пригласить')}
            busy={isBusy}
            canSubmit={canSubmit}
            onSubmit={invite}
            onCancel={close}
          />
        }
      >
        <div className="flex flex-col gap-2">
          <CodeInput placeholder={tx('ID человека из его профиля')} value={code} onChange={setCode} />
          <ErrorLine text={error} />
        </div>
      </SheetDialog>
    </>
  );
}
