/*
 * Asks for a person's name and, if they like, a company name, and stores both before the wizard
 * moves on. Submitting checks the name, then hands useFormAction a job that writes the values
 * through saveOnboardingName, refreshes the workspace if a company was given, patches the profile
 * in the auth context and calls onSaved last. The steps run in that order, and a rejection in one
 * of them skips the rest, so onSaved means that the values were stored.
 */
import { type SubmitEvent, useState } from 'react';
import { useAuth } from '../../core/auth/authContext.ts';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { useWorkspace } from '../../core/workspace/workspaceContext.ts';
import { ErrorLine } from '../../ui/controls/ErrorLine.tsx';
import { Field } from '../../ui/controls/Field.tsx';
import { InlineLoader } from '../../ui/controls/Loader.tsx';
import { TextInput } from '../../ui/controls/TextInput.tsx';
import { useFormAction } from '../../ui/controls/useFormAction.ts';
import { hapticConfirm } from '../../ui/motion/haptics.ts';
import { ForwardButton } from '../ForwardButton.tsx';
import { OnboardingCard } from '../OnboardingCard.tsx';
import { saveOnboardingName } from './saveOnboardingName.ts';

export function NameForm({ onSaved, onClose }: { onSaved: () => void; onClose?: () => void }) {
  const { t } = useLanguage();
  const { user, applyProfilePatch } = useAuth();
  const { currentWorkspaceId, refresh } = useWorkspace();
  const { isBusy, error, setError, submit } = useFormAction();
  const [name, setName] = useState('');
  const [company, setCompany] = useState('');

  function save(event: SubmitEvent) {
    event.preventDefault();
    // A name made of spaces alone trims to nothing and is refused here, before submit is called or
    // any request goes out.
    if (!name.trim()) return setError(t('onboarding.nameRequired'));
    void submit(async () => {
      await saveOnboardingName({
        userId: user?.id,
        workspaceId: currentWorkspaceId,
        name: name.trim(),
        company: company.trim(),
      });
      // The company is what renames the workspace, so the workspace data is refreshed only when
      // one was given. Without it saveOnboardingName stops after the profile row.
      if (company.trim()) await refresh();
      // Comes after the save, so the shared profile does not show a name that was refused. When
      // the name was stored but the company was not, saveOnboardingName throws and this is not
      // reached; submitting again repeats the name update with the same value.
      applyProfilePatch({ full_name: name.trim() });
      hapticConfirm();
      onSaved();
    });
  }

  return (
    <OnboardingCard title={t('onboarding.nameTitle')} text={t('onboarding.nameSubtitle')} onClose={onClose}>
      <form onSubmit={save} className="flex flex-col gap-3">
        <Field label={`${t('onboarding.nameLabel')} *`}>
          {(id) => (
            <TextInput
              id={id}
              autoFocus
              autoComplete="name"
              placeholder={t('onboarding.namePlaceholder')}
              value={name}
              onChange={setName}
            />
          )}
        </Field>
        <ErrorLine text={error} />
        <Field label={t('onboarding.companyLabel')}>
          {(id) => (
            <TextInput
              id={id}
              maxLength={80}
              placeholder={t('onboarding.companyPlaceholder')}
              value={company}
              onChange={setCompany}
            />
          )}
        </Field>
        <ForwardButton type="submit" disabled={isBusy}>
          {isBusy && <InlineLoader size={18} />}
          {t('onboarding.continue')}
        </ForwardButton>
      </form>
    </OnboardingCard>
  );
}
