/*
 * Creates the user's shared space for a chosen purpose, which supplies the texts and the default
 * name. After creation the workspace list is refreshed; OwnSpaceCard shows this form while it has
 * no space, so the form gives way to the space's own tools once one arrives. That is why the typed
 * name is not cleared here.
 */
import { type SubmitEvent, useState } from 'react';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { useWorkspace } from '../../core/workspace/workspaceContext.ts';
import { Button } from '../../ui/controls/Button.tsx';
import { ErrorLine } from '../../ui/controls/ErrorLine.tsx';
import { FieldLabel } from '../../ui/controls/FieldLabel.tsx';
import { InlineLoader } from '../../ui/controls/Loader.tsx';
import { TextInput } from '../../ui/controls/TextInput.tsx';
import { useFormAction } from '../../ui/controls/useFormAction.ts';
import { useToast } from '../../ui/toast/useToast.ts';
import { configureSharedSpace } from './spaceActions.ts';
import { PURPOSE_TEXTS, type SpacePurpose } from './spacePurposes.ts';

export function NewSpaceForm({ purpose }: { purpose: SpacePurpose }) {
  const { tx } = useLanguage();
  const toast = useToast();
  const { refresh } = useWorkspace();
  const { isBusy, error, submit } = useFormAction();
  const [name, setName] = useState('');
  const texts = PURPOSE_TEXTS[purpose];

  function create(event: SubmitEvent) {
    // Keeps the browser from submitting the form and reloading the page.
    event.preventDefault();
    void submit(async () => {
      // The name is optional: "  " becomes the translated default, the same text as the
      // placeholder, while " Дом " is saved as "Дом".
      await configureSharedSpace(purpose, name.trim() || tx(texts.defaultName));
      // Awaited before the success message, so the list has been read again by the time the user
      // is told.
      await refresh();
      toast.success(tx('Пространство создано'));
    });
  }

  return (
    <form onSubmit={create} className="flex flex-col gap-2">
      <div>
        <FieldLabel htmlFor="shared-space-name">{tx('Название пространства')}</FieldLabel>
        <TextInput
          id="shared-space-name"
          maxLength={80}
          placeholder={tx(texts.defaultName)}
          disabled={isBusy}
          value={name}
          onChange={setName}
        />
      </div>
      <Button type="submit" aria-label={tx(texts.create)} disabled={isBusy}>
        {isBusy ? <InlineLoader size={18} /> : tx(texts.create)}
      </Button>
      <ErrorLine text={error} />
    </form>
  );
}
