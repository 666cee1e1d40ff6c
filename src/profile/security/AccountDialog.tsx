/*
 * Asks for the current password and sends one of three account changes: a new password, a new
 * email or deletion. The request picks both the texts and the backend call. A refusal stays in the
 * dialog as an error line, while success closes it and tells the person what comes next.
 */
import { useState } from 'react';
import { useAuth } from '../../core/auth/authContext.ts';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { ErrorLine } from '../../ui/controls/ErrorLine.tsx';
import { Field } from '../../ui/controls/Field.tsx';
import { PasswordField } from '../../ui/controls/PasswordField.tsx';
import { TextInput } from '../../ui/controls/TextInput.tsx';
import { useFormAction } from '../../ui/controls/useFormAction.ts';
import { FormButtons } from '../../ui/dialogs/FormButtons.tsx';
import { SheetDialog } from '../../ui/dialogs/SheetDialog.tsx';
import { useToast } from '../../ui/toast/useToast.ts';
import { ACCOUNT_FORM_TEXTS, type AccountRequest, findAccountMistake } from './accountForms.ts';

interface AccountDialogProps {
  request: AccountRequest;
  open: boolean;
  onClose: () => void;
}

/** A change of the account, which the current password has to allow. */
export function AccountDialog({ request, open, onClose }: AccountDialogProps) {
  const { tx } = useLanguage();
  const toast = useToast();
  const { user, requestPasswordChange, changeEmail, deleteAccount } = useAuth();
  const [typedEmail, setEmail] = useState('');
  const [password, setPassword] = useState('');
  const { isBusy, error, setError, submit } = useFormAction();
  const texts = ACCOUNT_FORM_TEXTS[request];

  // Empties the fields before handing over to the parent, so a typed password doesn't wait in
  // state for the next opening.
  function close() {
    setEmail('');
    setPassword('');
    setError('');
    onClose();
  }

  const send = () =>
    submit(async () => {
      // The trimmed, lower-cased address is both what gets checked and what gets sent: " Ann@Mail
      // " becomes "ann@mail".
      const email = typedEmail.trim().toLowerCase();
      // Each entry can be called with the password alone; the email one wraps its call to add the
      // address.
      const requests = {
        password: requestPasswordChange,
        email: () => changeEmail(email, password),
        deletion: deleteAccount,
      };
      // `??` asks the backend only when the local check finds no mistake.
      const refusal =
        findAccountMistake(request, { email, password }, user?.email) ?? (await requests[request](password)).error;
      // Returning here keeps the dialog open with what was typed, ready for correction.
      if (refusal) return setError(tx(refusal));
      close();
      toast.info(tx(texts.done), tx(texts.next));
    });

  return (
    <SheetDialog
      open={open}
      title={tx(texts.title)}
      onClose={() => isBusy || close()}
      onSubmit={send}
      footer={
        <FormButtons
          label={tx(texts.send)}
          danger={request === 'deletion'}
          busy={isBusy}
          onSubmit={send}
          onCancel={close}
        />
      }
    >
      <fieldset disabled={isBusy} className="flex min-w-0 flex-col gap-3">
        <p className="text-muted">{tx(texts.text)}</p>
        {request === 'email' && (
          <Field label={tx('Новая почта')}>
            {(id) => (
              <TextInput
                id={id}
                type="email"
                autoComplete="email"
                placeholder={tx('Новый адрес')}
                value={typedEmail}
                onChange={setEmail}
              />
            )}
          </Field>
        )}
        <PasswordField
          id={`current-password-${request}`}
          label={tx('Текущий пароль')}
          autoComplete="current-password"
          value={password}
          onChange={setPassword}
        />
        <ErrorLine text={error} />
      </fieldset>
    </SheetDialog>
  );
}
