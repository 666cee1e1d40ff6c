import { useEffect, useState } from 'react';
import { describeError } from '../../core/errors/describeError.ts';
import { useAction } from './useAction.ts';

/** The action of a form whose failure stands under its fields, with what was typed still in them. */
export function useFormAction(describe: (failure: unknown) => string = describeError) {
  const { isBusy, run } = useAction();
  const [error, setError] = useState('');
  useEffect(() => {
    if (!error) return;
    // What is typed after a failure answers it.
    const forget = () => setError('');
    document.addEventListener('input', forget, { once: true });
    return () => document.removeEventListener('input', forget);
  }, [error]);
  const submit = (work: () => Promise<unknown>) => {
    setError('');
    return run((failure) => setError(describe(failure)), work);
  };
  return { isBusy, error, setError, submit };
}
