/*
 * Lets the user switch a labelled password input between hidden and readable text, with an eye
 * button laid over its right end. The other props pass straight through to TextInput.
 */
import Eye from 'lucide-react/icons/eye';
import EyeOff from 'lucide-react/icons/eye-off';
import { type ComponentProps, useState } from 'react';
import { t } from '../../core/i18n/translate.ts';
import { FieldLabel } from './FieldLabel.tsx';
import { IconButton } from './IconButton.tsx';
import { TextInput } from './TextInput.tsx';

/**
 * The type is left out because the switch sets it, and className because the input needs its right
 * padding to keep text clear of the button.
 */
interface PasswordFieldProps extends Omit<ComponentProps<typeof TextInput>, 'type' | 'className'> {
  /**
   * Required, since the label points to the input by it.
   */
  id: string;
  label: string;
  /** Tells password managers whether to fill in the old one or to offer a new one. */
  autoComplete: 'current-password' | 'new-password';
}

export function PasswordField({ label, ...input }: PasswordFieldProps) {
  const [isShown, setIsShown] = useState(false);
  // The icon shows what a click will do, not the present state.
  const Icon = isShown ? EyeOff : Eye;
  return (
    <div>
      <FieldLabel htmlFor={input.id}>{label}</FieldLabel>
      <div className="relative">
        <TextInput {...input} type={isShown ? 'text' : 'password'} className="pr-12" />
        <IconButton
          label={t(isShown ? 'auth.hidePassword' : 'auth.showPassword')}
          disabled={input.disabled}
          onClick={() => setIsShown(!isShown)}
          className="absolute top-0.5 right-0.5"
        >
          <Icon size={20} aria-hidden />
        </IconButton>
      </div>
    </div>
  );
}
