/*
 * Draws a labelled input for the e-mail or the full name. `name` is at once the label's target,
 * the input's id and the key of the text in the form, since bindField derives all the wiring from
 * it.
 */
import { FieldLabel } from '../../ui/controls/FieldLabel.tsx';
import { TextInput } from '../../ui/controls/TextInput.tsx';
import { bindField } from './bindField.ts';
import type { SignInForm } from './useSignInForm.ts';

interface SignInFieldProps {
  form: SignInForm;
  name: 'email' | 'fullName';
  label: string;
  placeholder: string;
  autoComplete: string;
  type?: 'text' | 'email';
}

export function SignInField({ form, name, label, ...input }: SignInFieldProps) {
  return (
    <div>
      <FieldLabel htmlFor={name}>{label}</FieldLabel>
      <TextInput {...input} {...bindField(form, name)} />
    </div>
  );
}
