import { useState } from 'react';
import { describeError } from '../../core/errors/describeError.ts';
import { useAction } from './useAction.ts';
import { useAnsweredByTyping } from './useAnsweredByTyping.ts';

/** The action of a form whose failure stands under its fields, with what was typed still in them. */
export function useFormAction(describe: (failure: unknown) => string = describeError) {
  const { isBusy, run } = useAction();
  const [error, setError] = useState('');
  useAnsweredByTyping(error !== '', () => setError(''));
  const submit = (work: () => Promise<unknown>) => {
    setError('');
    return run((failure) => setError(describe(failure)), work);
  };
  return { isBusy, error, setError, submit };
}
