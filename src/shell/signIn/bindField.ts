import type { SignInFields } from './findMistake.ts';
import type { SignInForm } from './useSignInForm.ts';

/** Ties an input to its text in the form and to the error about it. */
export function bindField(form: SignInForm, name: keyof SignInFields) {
  const isWrong = form.notice.field === name;
  return {
    id: name,
    name,
    value: form.fields[name],
    onChange: (text: string) => form.change({ [name]: text }),
    'aria-invalid': isWrong || undefined,
    'aria-describedby': isWrong ? SIGN_IN_ERROR_ID : undefined,
  };
}

export const SIGN_IN_ERROR_ID = 'sign-in-error';
