/*
 * Takes the code of another person and shows the user's own one to copy. The typed text is held by
 * the parent and parsed anew at each render; that one result enables the button, decides whether
 * Enter brings up an error, and is what goes on to the next step.
 */
import Copy from 'lucide-react/icons/copy';
import type { SubmitEvent } from 'react';
import { useAuth } from '../../../core/auth/authContext.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { Button } from '../../../ui/controls/Button.tsx';
import { copyText } from '../../../ui/controls/copyText.ts';
import { Field } from '../../../ui/controls/Field.tsx';
import { IconButton } from '../../../ui/controls/IconButton.tsx';
import { TextInput } from '../../../ui/controls/TextInput.tsx';
import { useToast } from '../../../ui/toast/useToast.ts';
import { parseInviteCode } from '../../data/inviteCode.ts';

interface InviteCodeFormProps {
  code: string;
  /**
   * Gets the text of the field after each edit, in capitals and perhaps still incomplete.
   */
  onCode: (typed: string) => void;
  /**
   * Gets the parser's result, never the raw text, and is not called while there is none.
   */
  onContinue: (code: string) => void;
}

/** For people who share no space with the user: their code, and the user's own one to pass on. */
export function InviteCodeForm({ code, onCode, onContinue }: InviteCodeFormProps) {
  const toast = useToast();
  // Undefined without a profile; the row with the user's own code is then left out.
  const ownCode = useAuth().profile?.invite_code;
  const parsed = parseInviteCode(code);

  const submit = (event: SubmitEvent) => {
    event.preventDefault();
    // The check also narrows the type, and keeps a submit that comes some other way than the
    // button from going on without a code.
    if (parsed) onContinue(parsed);
  };
  // Both handlers go to a single then, so the error toast answers a failed copy alone and not
  // something thrown while the success is being shown.
  const copyOwnInviteCode = (text: string) =>
    copyText(text).then(
      () => toast.success(tx('Код скопирован'), undefined, undefined, 'tap'),
      () => toast.error(tx('Не удалось скопировать код')),
    );

  return (
    <form onSubmit={submit}>
      <Field label={tx('Код собеседника')}>
        {(id) => (
          <div className="flex gap-2">
            <TextInput
              id={id}
              autoComplete="off"
              value={code}
              onChange={(typed) => onCode(typed.toUpperCase())}
              // A disabled button submits nothing, and Enter would seem dead.
              onKeyDown={({ key }) => key === 'Enter' && !parsed && toast.error(tx('Введите код из 6–8 символов'))}
              placeholder={tx('6–8 символов')}
            />
            <Button type="submit" disabled={!parsed}>
              {tx('Продолжить')}
            </Button>
          </div>
        )}
      </Field>
      {ownCode && (
        <p className="-mb-2 flex items-center text-muted text-small">
          {tx('Мой код')} <span className="ml-2 select-all font-mono font-semibold text-body text-text">{ownCode}</span>
          <IconButton
            hint
            label={tx('Скопировать мой код')}
            onClick={() => copyOwnInviteCode(ownCode)}
            className="text-accent-text"
          >
            <Copy size={16} aria-hidden />
          </IconButton>
        </p>
      )}
    </form>
  );
}
